/*
 * Narrows unknown data to a wanted type without converting it: the text '1' is no number, and
 * gives null. The property readers all go through `propertyOf`, which yields undefined when the
 * container is not a record; their own type check then turns that into null. A caller therefore
 * can't tell a missing key from a value of the wrong type or a stored null.
 */
import { isRecord } from '@core/tables/isRecord';

type PlainObject = Record<string, unknown>;

/** Reads data from outside: never throws, and returns null for anything that isn't of the expected type. */
export class SafeExtractor {
  static extractObject(value: unknown): PlainObject | null {
    return isRecord(value) ? value : null;
  }

  static extractArray(value: unknown): unknown[] | null {
    return Array.isArray(value) ? value : null;
  }

  static extractNumberProperty(object: unknown, key: string): number | null {
    const value = propertyOf(object, key);
    // NaN and the infinities are of type number too, and pass.
    return typeof value === 'number' ? value : null;
  }

  static extractStringProperty(object: unknown, key: string): string | null {
    const value = propertyOf(object, key);
    return typeof value === 'string' ? value : null;
  }

  static extractBooleanProperty(object: unknown, key: string): boolean | null {
    const value = propertyOf(object, key);
    return typeof value === 'boolean' ? value : null;
  }

  static extractNumberOrStringOrBooleanProperty(
    object: unknown,
    key: string,
  ): number | string | boolean | null {
    const value = propertyOf(object, key);
    return typeof value === 'number' || typeof value === 'string' || typeof value === 'boolean'
      ? value
      : null;
  }

  static extractObjectProperty(object: unknown, key: string): PlainObject | null {
    return SafeExtractor.extractObject(propertyOf(object, key));
  }

  static extractArrayProperty(object: unknown, key: string): unknown[] | null {
    return SafeExtractor.extractArray(propertyOf(object, key));
  }

  /** Elements that aren't strings are left out. */
  static extractStringArrayProperty(object: unknown, key: string): string[] | null {
    // No list gives null, but a list without strings gives an empty array: [2] becomes [].
    const values = SafeExtractor.extractArrayProperty(object, key);
    return values?.filter((value) => typeof value === 'string') ?? null;
  }
}

/**
 * The methods above run only when called, and by then the module has set this constant, although
 * it stands below the class.
 */
const propertyOf = (object: unknown, key: string): unknown => SafeExtractor.extractObject(object)?.[key];
