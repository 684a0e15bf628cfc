import type { InitialInstance } from '@core/library';
import { makeTextFinder } from '@core/tables/textSearch';
import { roundToDecimals } from '@foundation/numbers';

/** What each column shows and is sorted by. */
export const instanceColumnValues = {
  name: (instance) => instance.objectName,
  x: (instance) => roundToDecimals(instance.x, 2),
  y: (instance) => roundToDecimals(instance.y, 2),
  zOrder: (instance) => instance.zOrder,
  angle: (instance) => roundToDecimals(instance.getAngle(), 2),
  layer: (instance) => instance.layer,
  hidden: (instance) => Number(instance.isHidden()),
  locked: (instance) => Number(instance.isLocked()),
} satisfies Record<string, (instance: InitialInstance) => string | number>;

export type InstanceColumn = keyof typeof instanceColumnValues;

export interface InstancesOrder {
  sortBy: InstanceColumn;
  sortDirection: 'ASC' | 'DESC';
}

/** The instances whose object name contains the text, in order. Equal ones keep the order of the scene. */
export function listInstances(
  instances: readonly InitialInstance[],
  searchText: string,
  { sortBy, sortDirection }: InstancesOrder,
): InitialInstance[] {
  const isFoundIn = makeTextFinder(searchText);
  const sign = sortDirection === 'ASC' ? 1 : -1;
  return instances
    .filter(({ objectName }) => isFoundIn(objectName))
    .map((instance) => {
      const value = instanceColumnValues[sortBy](instance);
      return { instance, key: typeof value === 'string' ? value.toLowerCase() : value };
    })
    .sort((a, b) => (a.key === b.key ? 0 : a.key > b.key ? sign : -sign))
    .map(({ instance }) => instance);
}

/** Free, then locked, then sealed, then free again. */
export function cycleLock(instance: InitialInstance): void {
  const wasSealed = instance.isSealed();
  instance.setSealed(!wasSealed && instance.isLocked());
  instance.setLocked(!wasSealed);
}
