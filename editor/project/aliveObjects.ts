import type { BoundObject } from '@core/library';

/**
 * For code that shows objects which another editor may have removed: returns the object if it is alive, else null. Any
 * other use of a dead object is a bug, and throws.
 */
export function getAliveObjectOrNull<Instance extends BoundObject>(
  object: Instance | null | undefined,
): Instance | null {
  if (!object) return null;
  try {
    vn.assertObjectAlive(object);
    return object;
  } catch (error) {
    if (!(error instanceof Error) || error.name !== 'UseAfterFreeError') throw error;
    console.warn('Detected a dead object being accessed - returning null instead.', error);
    return null;
  }
}

/** Whether the core library returned its null object. */
export const isNullPointer = (library: Pick<typeof vn, 'getPointer'>, object: BoundObject): boolean =>
  library.getPointer(object) === 0;
