import { isRecord } from '../tables/isRecord';

/** Plain data, as it appears in project files. */
export type Json = string | number | boolean | null | undefined | Json[] | JsonRecord;
export interface JsonRecord {
  [key: string]: Json;
}

/** Project data that can't be read. The path says where: `layouts[3].objects[0].name`. */
export class DamagedDataError extends Error {
  override readonly name = 'DamagedDataError';
  constructor(
    readonly reason: string,
    readonly path = '',
  ) {
    super(path ? `${path}: ${reason}` : reason);
  }

  /** The same error, with the path of the enclosing record or list prepended. */
  within(parent: string): DamagedDataError {
    const separator = this.path === '' || this.path.startsWith('[') ? '' : '.';
    return new DamagedDataError(this.reason, parent + separator + this.path);
  }
}

function kindOf(value: Json): string {
  if (value === null) return 'null';
  if (Array.isArray(value)) return 'a list';
  return isRecord(value) ? 'a record' : `a ${typeof value}`;
}

const mistyped = (key: string, wanted: string, value: Json) =>
  new DamagedDataError(`should be ${wanted}, but is ${kindOf(value)}`, key);

/** JSON writes NaN as null, which elements turn into an empty record. Empty lists were written so, too. */
const isMissing = (value: Json): boolean =>
  value === undefined || value === null || (isRecord(value) && Object.keys(value).length === 0);

/*
 * Readers of one member. A missing member gets its default; numbers and booleans that were stored as text, as older
 * projects have them, are understood; anything else is an error.
 */

export function readString(data: JsonRecord, key: string, fallback = ''): string {
  const value = data[key];
  if (typeof value === 'string') return value;
  if (isMissing(value)) return fallback;
  if (typeof value === 'object') throw mistyped(key, 'a text', value);
  return String(value);
}

export function readNumber(data: JsonRecord, key: string, fallback = 0): number {
  const value = data[key];
  if (typeof value === 'number') return value;
  if (value === '' || isMissing(value)) return fallback;
  const number = typeof value === 'object' ? Number.NaN : Number(value);
  if (Number.isNaN(number)) throw mistyped(key, 'a number', value);
  return number;
}

export function readBoolean(data: JsonRecord, key: string, fallback = false): boolean {
  const value = data[key];
  if (typeof value === 'boolean') return value;
  if (isMissing(value)) return fallback;
  if (typeof value === 'object') throw mistyped(key, 'true or false', value);
  return value === 'true' || value === 1;
}

export function readRecord(data: JsonRecord, key: string): JsonRecord {
  const value = data[key];
  if (value === undefined || value === null) return {};
  if (!isRecord(value)) throw mistyped(key, 'a record', value);
  return value;
}

/** Reads a record whose keys are names: each member with the same reader. */
export function readMap<Value>(
  data: JsonRecord,
  key: string,
  readOne: (record: JsonRecord, name: string) => Value,
): Map<string, Value> {
  const record = readRecord(data, key);
  return readWithin(key, () => new Map(Object.keys(record).map((name) => [name, readOne(record, name)])));
}

/** Reads each record of a list, and adds the index to the error of one that is damaged. */
export function readList<Item>(data: JsonRecord, key: string, read: (item: JsonRecord) => Item): Item[] {
  return readWithin(key, () => readItems(data[key], read));
}

/**
 * More than anyone makes. An extension that was read could otherwise overflow the stack later, when its project is opened
 * again. What a project was opened with is allowed too, so that it can be copied.
 */
let mostLevels = 300;
let level = 0;
let isReadingProject = false;

/** Reads a whole project, for which there is no such limit: what was saved must open. */
export function readAllLevels(read: () => void): void {
  const former = mostLevels;
  isReadingProject = true;
  try {
    read();
  } catch (error) {
    mostLevels = former;
    throw error;
  } finally {
    isReadingProject = false;
  }
}

/** The same for data that is a list itself. */
export function readItems<Item>(data: Json, read: (item: JsonRecord) => Item): Item[] {
  const list = listOf(data);
  // Preallocated: a growing array reserves spare capacity, which adds up over a whole project.
  const items = new Array<Item>(list.length);
  let index = 0;
  level++;
  try {
    if (level > mostLevels) {
      // Without the path, which would be as long.
      if (!isReadingProject) throw new RangeError(`The data has more than ${mostLevels} levels.`);
      mostLevels = level;
    }
    for (; index < list.length; index++) {
      const item = list[index];
      if (!isRecord(item)) throw mistyped('', 'a record', item);
      items[index] = read(item);
    }
  } catch (error) {
    throw error instanceof DamagedDataError ? error.within(`[${index}]`) : error;
  } finally {
    level--;
  }
  return items;
}

/** Reads a list of strings, such as tags. */
export function readTexts(data: JsonRecord, key: string): string[] {
  const list = listOf(data[key], key);
  const damaged = list.findIndex(isNoText);
  if (damaged >= 0) throw mistyped(`${key}[${damaged}]`, 'a text', list[damaged]);
  return list.slice() as string[];
}
const isNoText = (value: Json) => typeof value !== 'string';

function listOf(value: Json, key = ''): Json[] {
  if (Array.isArray(value)) return value;
  if (isMissing(value)) return [];
  throw mistyped(key, 'a list', value);
}

/** Runs a reader, and adds the current path to its errors. */
export function readWithin<Result>(place: string, read: () => Result): Result {
  try {
    return read();
  } catch (error) {
    throw error instanceof DamagedDataError ? error.within(place) : error;
  }
}

/**
 * Reads what a class keeps in one record of simple values: the defaults say which members there are, and
 * of what type each is.
 */
export function readLike<Values extends SimpleValues>(data: JsonRecord, defaults: Values): Values {
  const values: SimpleValues = {};
  for (const [key, fallback] of Object.entries(defaults))
    values[key] =
      typeof fallback === 'string'
        ? readString(data, key, fallback)
        : typeof fallback === 'number'
          ? readNumber(data, key, fallback)
          : readBoolean(data, key, fallback);
  return values as Values;
}

export type SimpleValues = Record<string, string | number | boolean>;

/** Shallow-copies a record, then its children: much faster than member by member. */
export function copyJson<Value extends Json>(value: Value): Value {
  if (typeof value !== 'object' || value === null) return value;
  if (Array.isArray(value)) return value.map(copyJson) as Value;
  const copy: JsonRecord = { ...value };
  for (const key in copy) if (typeof copy[key] === 'object') copy[key] = copyJson(copy[key]);
  return copy as Value;
}
