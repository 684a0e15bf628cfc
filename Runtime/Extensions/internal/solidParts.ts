import type { Polygon } from '@runtime/engine';

/** Implemented by objects that are solid only in parts, such as a tile map. */
export interface HasSolidParts {
  /**
   * Convex polygons, in pixels from the top-left corner of the object before it is turned. It is another array once they
   * have changed. Null if the object has no such parts at all: all of it is solid then.
   */
  getSolidParts(): readonly Polygon[] | null;
}

export const hasSolidParts = (object: object): object is HasSolidParts => 'getSolidParts' in object;
