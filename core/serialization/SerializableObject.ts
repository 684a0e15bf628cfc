import { BoundObject } from '../binding/BoundObject';
import { DamagedDataError, isRecord, type JsonRecord } from './json';
import type { SerializerElement } from './SerializerElement';

/**
 * The base of what projects are made of. A class says how it is stored in `save` and `load`, on plain data;
 * callers see the two methods on elements.
 *
 * What `save` returns belongs to whoever asked, and `load` keeps nothing of what it is given: data that stays
 * mutable on either side is copied with `copyJson`.
 */
export abstract class SerializableObject extends BoundObject {
  abstract save(): JsonRecord;
  /** Replaces the whole content in place. Damaged data throws before anything has changed. */
  abstract load(data: JsonRecord): void;

  serializeTo(element: SerializerElement): void {
    element.setPlain(this.save());
  }
  /** Where content lies inside a project, callers hand over the project first. */
  unserializeFrom(...given: [SerializerElement] | [project: BoundObject, SerializerElement]): void {
    this.load(plainRecord(given[given.length - 1] as SerializerElement));
  }
}

/** The record in an element; an element that nobody has filled counts as an empty one. */
export function plainRecord(element: SerializerElement): JsonRecord {
  const data = element.toPlain() ?? {};
  if (!isRecord(data)) throw new DamagedDataError('should be a record');
  return data;
}
