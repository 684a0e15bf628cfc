type PlainObject = Record<string, unknown>;

/** Reads data from outside: never throws, and returns null for anything that isn't of the expected type. */
export class SafeExtractor {
  static extractObject(value: unknown): PlainObject | null {
    return typeof value === 'object' && value !== null && !Array.isArray(value)
      ? (value as PlainObject)
      : null;
  }

  static extractArray(value: unknown): unknown[] | null {
    return Array.isArray(value) ? value : null;
  }

  static extractNumberProperty(object: unknown, key: string): number | null {
    const value = propertyOf(object, key);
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
    const values = SafeExtractor.extractArrayProperty(object, key);
    return values?.filter((value) => typeof value === 'string') ?? null;
  }

  static parseCommaSeparatedTwoFiniteNumbers(text: unknown): [number, number] | null {
    const numbers = parseFiniteNumbers(text, 2);
    return numbers && [numbers[0]!, numbers[1]!];
  }

  static parseCommaSeparatedThreeFiniteNumbers(text: unknown): [number, number, number] | null {
    const numbers = parseFiniteNumbers(text, 3);
    return numbers && [numbers[0]!, numbers[1]!, numbers[2]!];
  }
}

const propertyOf = (object: unknown, key: string): unknown => SafeExtractor.extractObject(object)?.[key];

/** The first `count` numbers of a comma-separated text, or null when there are fewer. */
function parseFiniteNumbers(text: unknown, count: number): number[] | null {
  if (typeof text !== 'string') return null;
  const numbers = text
    .split(',', count)
    .filter((part) => part !== '')
    .map(Number)
    .filter(Number.isFinite);
  return numbers.length === count ? numbers : null;
}
