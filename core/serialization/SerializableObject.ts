import { BoundObject } from '../binding/BoundObject';
import type { Project } from '../project/Project';
import { isRecord } from '../tables/isRecord';
import { DamagedDataError, type Json, type JsonRecord, readRecord, readWithin } from './json';
import type { SerializerElement } from './SerializerElement';

/** Where content is inside a project, callers pass the project first. */
type GivenData = [SerializerElement] | [project: Project | null, SerializerElement];

/**
 * The base of what projects are made of. A class implements its serialization in `save` and `load`, on plain data;
 * callers see the two methods on elements.
 *
 * What `save` returns belongs to the caller, and `load` keeps nothing of what it is given: data that stays
 * mutable on either side is copied with `copyJson`.
 */
export abstract class SerializableObject extends BoundObject {
  abstract save(): JsonRecord;
  /** Replaces the whole content in place; what is missing gets its default. */
  abstract load(data: JsonRecord, project?: Project): void;
  /** Loads a member of a record; errors include its key. */
  loadMember(data: JsonRecord, key: string, project?: Project): void {
    const member = readRecord(data, key);
    readWithin(key, () => this.load(member, project));
  }

  serializeTo(element: SerializerElement): void {
    element.setPlain(this.save());
  }
  unserializeFrom(...given: GivenData): void {
    const [data, project] = plainData(given);
    if (!isRecord(data)) throw new DamagedDataError('should be a record');
    this.loadSafely(data, project);
  }
  /** Damaged data throws before anything has changed: loading it into a new object detects it first. */
  protected loadSafely(data: JsonRecord, project?: Project): void {
    const trial = this.makeEmpty();
    try {
      trial.load(data, project);
    } finally {
      trial.destroy();
    }
    this.load(data, project);
  }
  /** A new object of the same class. Classes whose constructor takes arguments override it. */
  protected makeEmpty(): SerializableObject {
    return new (this.constructor as new () => SerializableObject)();
  }
}

/** Loads stored data into a new object. */
export function loaded<Item extends SerializableObject>(
  item: Item,
  data: JsonRecord,
  project?: Project,
): Item {
  item.load(data, project);
  return item;
}

/** The base of containers that are stored as a list. They read all items before they replace any. */
export abstract class SerializableList extends BoundObject {
  abstract save(): Json[];
  abstract load(data: Json, project?: Project): void;
  /** The same for a member that is a list. */
  loadMember(data: JsonRecord, key: string, project?: Project): void {
    readWithin(key, () => this.load(data[key], project));
  }

  serializeTo(element: SerializerElement): void {
    element.setPlain(this.save());
  }
  unserializeFrom(...given: GivenData): void {
    this.load(...plainData(given));
  }
}

/** The data of a caller's argument; an empty element counts as an empty record. */
function plainData(given: GivenData): [Json, Project | undefined] {
  const [project, element] = given.length === 1 ? [undefined, given[0]] : given;
  return [element.toPlain() ?? {}, project ?? undefined];
}

/** Serializes one of the long lists of an object. */
export type SaveList = (list: SerializableList) => Json;
