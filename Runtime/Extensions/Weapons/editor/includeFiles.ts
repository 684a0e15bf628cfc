export const weaponsToolsFiles = [
  'Extensions/FirstPerson/A_firstpersontools',
  'Extensions/Weapons/A_weaponstools',
];
