import type { ObjectsContainer, vnObject } from '@core/library';

/** A scene's object hides the global one of the same name. */
export function getObjectByName(
  globalObjectsContainer: ObjectsContainer | null | undefined,
  objectsContainer: ObjectsContainer | null | undefined,
  name: string,
): vnObject | null {
  const container = [objectsContainer, globalObjectsContainer].find((each) => each?.hasObjectNamed(name));
  return container?.getObject(name) ?? null;
}
