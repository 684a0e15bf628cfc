/** The library and the scripts that build on it, then the named scripts of the extension. */
export const getNavigationFiles = (...names: string[]): string[] =>
  ['recast-navigation', 'A_recast-navigation-generators', ...names].map(
    (name) => `Extensions/NavMeshPathfinding/${name}`,
  );
