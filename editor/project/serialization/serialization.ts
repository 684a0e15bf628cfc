/** Moves objects of the core library to and from plain records and JSON strings. */
import type { ExtensionDependencyCache, Project, Resource, SerializerElement, vnObject } from '@core/library';
import type { Json } from '@core/serialization/json';

export interface SerializationOptions {
  /** Canonical serialization of events: a preference, for projects under version control. */
  canonicalEventSerialization?: boolean;
}

/** An object with a method that writes it into an element. */
type Serializable<Method extends string> = { [Name in Method]: (element: SerializerElement) => void };

type Unserialize =
  ((element: SerializerElement) => void) | ((project: Project, element: SerializerElement) => void);

function withElement<Result>(use: (element: SerializerElement) => Result): Result {
  const element = new vn.SerializerElement();
  try {
    return use(element);
  } finally {
    element.delete();
  }
}

export function inSerializationMode<Result>(canonical: boolean, run: () => Result): Result {
  const previous = vn.Serializer.isCanonicalMode();
  vn.Serializer.setCanonicalMode(canonical || previous);
  try {
    return run();
  } finally {
    vn.Serializer.setCanonicalMode(previous);
  }
}

const serialize = <Method extends string, Result>(
  object: Serializable<Method>,
  methodName: Method,
  { canonicalEventSerialization = false }: SerializationOptions,
  read: (element: SerializerElement) => Result,
): Result =>
  withElement((element) => {
    inSerializationMode(canonicalEventSerialization, () => object[methodName](element));
    return read(element);
  });

/** A record, or a list for lists of events and instructions. */
export const serializeToJSObject = <Method extends string = 'serializeTo'>(
  object: Serializable<NoInfer<Method>>,
  methodName = 'serializeTo' as Method,
  options: SerializationOptions = {},
): Json => serialize(object, methodName, options, vn.Serializer.toJSObject);

export const serializeToJSON = <Method extends string = 'serializeTo'>(
  object: Serializable<NoInfer<Method>>,
  methodName = 'serializeTo' as Method,
  options: SerializationOptions = {},
): string => serialize(object, methodName, options, vn.Serializer.toJSON);

/** Loads an object from a record. Some objects need the project that they belong to. */
export function unserializeFromJSObject<Method extends string = 'unserializeFrom'>(
  object: { [Name in NoInfer<Method>]: Unserialize },
  record: unknown,
  methodName = 'unserializeFrom' as Method,
  project?: Project,
): void {
  const element = new vn.SerializerElement(record as Json);
  try {
    Reflect.apply(object[methodName], object, project ? [project, element] : [element]);
  } finally {
    element.delete();
  }
}

/** The record with which an object goes to the store. Adds the names of the resources that it uses to the list. */
export function serializeObjectToAsset(
  project: Project,
  object: vnObject,
  fullName: string,
  resourceNames: string[],
  cache: ExtensionDependencyCache,
): Json {
  const usedResources = new vn.VectorString();
  const record = withElement((element) => {
    vn.ObjectAssetSerializer.serializeTo(project, object, fullName, element, usedResources, cache);
    return vn.Serializer.toJSObject(element);
  });
  resourceNames.push(...usedResources.toJSArray());
  usedResources.delete();
  return record;
}

export function unserializeResourceFromJSObject(resource: Resource, record: unknown): void {
  const element = new vn.SerializerElement(record as Json);
  try {
    vn.ResourcesContainer.unserializeResourceFrom(resource, element);
  } finally {
    element.delete();
  }
}

/** Files end with a line feed. */
export const withTrailingNewline = (text: string): string => (text.endsWith('\n') ? text : `${text}\n`);
