import type { TableValues } from '@core/tables/propertyValues';
import type { InstanceData, ObjectData } from '@core/tables/savedFormat';
import { type RuntimeObject, type Variable, withOwnProperties } from '@runtime/engine';
import type { saveConfigurationProperties } from './properties';

export const defaultProfile = 'default';

const split = (list: string): string[] =>
  list
    .split(',')
    .map((name) => name.trim())
    .filter(Boolean);

/** An empty list means the default profile. */
export const readProfiles = (list: string): string[] =>
  split(list).length > 0 ? split(list) : [defaultProfile];

export const makeProfiles = (isInDefault: boolean, list: string): string[] => [
  ...(isInDefault ? [defaultProfile] : []),
  ...split(list),
];

export const overlap = (some: readonly string[], others: readonly string[]): boolean =>
  some.some((name) => others.includes(name));

/** Whether something with these profiles is loaded. */
export type IsLoaded = (profiles: readonly string[]) => boolean;

/**
 * A save of any profiles can be loaded with any others: what has a profile of both is loaded. What the save wasn't made
 * for stays as it is. Without a profile, all that the save holds is loaded.
 */
export function makeLoadFilter(saved: readonly string[], asked: readonly string[]): IsLoaded {
  const asksForAll = asked.includes(defaultProfile) && !saved.includes(defaultProfile);
  return (profiles) => overlap(profiles, saved) && (asksForAll || overlap(profiles, asked));
}

type Configuration = Partial<TableValues<typeof saveConfigurationProperties>>;
const isConfiguration = ({ type }: { type: string }) => type === 'SaveState::SaveConfiguration';
const readConfiguration = ({
  defaultProfilePersistence,
  persistedInProfiles = '',
}: Configuration): string[] => makeProfiles(defaultProfilePersistence !== 'DoNotSave', persistedInProfiles);

export function getObjectProfiles({ behaviors }: RuntimeObject): string[] {
  const found = behaviors.find(isConfiguration) as { properties: Configuration } | undefined;
  return readConfiguration(found?.properties ?? {});
}
/** Those that an object has once it is made. */
export function getPlacedProfiles({ behaviors }: ObjectData, instance: InstanceData): string[] {
  const found = behaviors?.find(isConfiguration);
  return readConfiguration((found && withOwnProperties(found, instance).content) ?? {});
}

/** What the actions have set. A variable without profiles of its own has those of its scene or of the game. */
export const configuration = {
  game: [defaultProfile],
  scenes: new Map<string, string[]>(),
  variables: new WeakMap<Variable, string[]>(),
};

/** The children, at any depth, that have profiles of their own, with the names that lead there. */
export function findConfigured(variable: Variable): [path: string[], child: Variable][] {
  if (variable.getType() !== 'structure') return [];
  return variable.getChildNames().flatMap((name) => {
    const child = variable.getChild(name);
    const inside = findConfigured(child).map(([path, each]): [string[], Variable] => [[name, ...path], each]);
    return configuration.variables.has(child) ? [[[name], child], ...inside] : inside;
  });
}
