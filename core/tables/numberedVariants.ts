/** They also play the variants of the sounds that they name, which games must therefore include. */
export const behaviorsWithSoundVariants: readonly string[] = [
  'FirstPerson::FirstPersonController',
  'Weapons::Weapon',
  'EnemyAI::Enemy',
];

/** A name, then those that differ from it only by their number (`step_1.wav`, `step_2.wav`), in their order. */
export function findNumberedVariants(name: string, allNames: readonly string[]): string[] {
  const getStem = (other: string) => other.replace(/\.[a-z]\w*$/i, '').replace(/(?<!\d)\d+$/, '#');
  const stem = getStem(name);
  if (!stem.endsWith('#')) return [name];
  const others = allNames.filter((other) => other !== name && getStem(other) === stem);
  return [name, ...others.sort((a, b) => a.localeCompare(b, 'en', { numeric: true }))];
}
