/** Validators for web service responses. Each returns the typed data, or throws an error that names the endpoint. */
interface Response<Data> {
  data: Data;
  endpointName: string;
}

/**
 * What each `propertyType` promises to the caller. `object` includes null because `typeof null` is
 * "object".
 */
type PropertyTypes = {
  string: string;
  number: number;
  boolean: boolean;
  object: object | null;
  array: unknown[];
};

/**
 * Returns the error instead of throwing it, so that the `throw` stands in the validators and
 * TypeScript narrows the data after it.
 */
const failure = (endpointName: string, expectation: string): Error =>
  new Error(`Invalid response from endpoint ${endpointName}, was expecting ${expectation}.`);

/**
 * Arrays count as objects here too.
 */
const isObject = (data: unknown): data is object => typeof data === 'object' && data !== null;

export function ensureIsObject<Data>({ data, endpointName }: Response<Data>): Data & object {
  if (!isObject(data)) throw failure(endpointName, 'an object');
  return data;
}

export function ensureIsNullOrObject<Data>({ data, endpointName }: Response<Data>): (Data & object) | null {
  if (data === null) return null;
  if (isObject(data)) return data;
  throw failure(endpointName, 'an object or null');
}

export function ensureObjectHasProperty<Data, Name extends string>({
  data,
  propertyName,
  endpointName,
}: Response<Data> & { propertyName: Name }): Data & Record<Name, unknown> {
  const object = ensureIsObject({ data, endpointName });
  // A field that is null passes: `{ code: null }` has a `code`, while `{}` and `{ code: undefined
  // }` fail.
  if ((object as Record<string, unknown>)[propertyName] === undefined)
    throw failure(endpointName, `an object with a ${propertyName} field`);
  return object as Data & Record<Name, unknown>;
}

export function ensureIsNullOrObjectHasProperty<Data, Name extends string>(
  response: Response<Data> & { propertyName: Name },
): (Data & Record<Name, unknown>) | null {
  // Null ends the expression and is returned. Any object is truthy, so it goes on to the check of
  // the property; undefined data has already thrown.
  return ensureIsNullOrObject(response) && ensureObjectHasProperty(response);
}

export function ensureObjectHasPropertyOfType<Data, Name extends string, Type extends keyof PropertyTypes>({
  propertyType,
  ...response
}: Response<Data> & { propertyName: Name; propertyType: Type }): Data & Record<Name, PropertyTypes[Type]> {
  const object = ensureObjectHasProperty(response);
  const value: unknown = object[response.propertyName];
  // `typeof []` is "object", so arrays need a test of their own. For the same reason, type
  // `object` accepts `[]` as well as null, and `number` accepts NaN.
  if (propertyType === 'array' ? !Array.isArray(value) : typeof value !== propertyType)
    throw failure(
      response.endpointName,
      `an object with a ${response.propertyName} field of type ${propertyType}`,
    );
  return object as Data & Record<Name, PropertyTypes[Type]>;
}

export function ensureIsArray<Data>({ data, endpointName }: Response<Data>): Data & unknown[] {
  // The elements aren't looked at: `[null]` passes, and so does an empty array.
  if (!Array.isArray(data)) throw failure(endpointName, 'an array');
  return data;
}

export function ensureIsArrayOrNull<Data>({ data, endpointName }: Response<Data>): (Data & unknown[]) | null {
  // Only null stands for absence; undefined fails like any other value that isn't an array.
  if (data === null) return null;
  if (Array.isArray(data)) return data;
  throw failure(endpointName, 'an array or null');
}

export function ensureIsString<Data>({ data, endpointName }: Response<Data>): Data & string {
  // An empty string passes, since only the type counts.
  if (typeof data !== 'string') throw failure(endpointName, 'a string');
  return data;
}
