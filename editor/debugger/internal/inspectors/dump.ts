/** A dump is the state of a game as plain data, keyed by the names of its fields. Any part of it may be missing. */

/** The keys that lead to a value. */
export type Path = readonly string[];

export const isObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null;

export const getAtPath = (data: unknown, path: Path): unknown =>
  path.reduce(
    (parent, key) => (isObject(parent) && Object.hasOwn(parent, key) ? parent[key] : undefined),
    data,
  );

export function getEntriesAtPath(data: unknown, path: Path): [string, unknown][] {
  const found = getAtPath(data, path);
  return isObject(found) ? Object.entries(found) : [];
}

/** The game sends the instances of a crowded scene in pieces, ahead of the dump. */
export interface DumpedInstances {
  sceneIndex: number;
  objectName: string;
  instances: unknown[];
}

export function mergeDumpedInstances(dump: unknown, pieces: DumpedInstances[]): void {
  for (const { sceneIndex, objectName, instances } of pieces) {
    const list = getAtPath(dump, [
      '_sceneStack',
      '_stack',
      String(sceneIndex),
      '_instances',
      'items',
      objectName,
    ]);
    if (Array.isArray(list)) list.push(...instances);
  }
}
