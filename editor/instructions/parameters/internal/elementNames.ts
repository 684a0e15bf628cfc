/** The names that parameters choose among. What doesn't exist gives an empty list, never an error. */
import type { EffectsContainer, vnObject } from '@core/library';
import { mapFor } from '@editor/project/mapFor';
import { getAllPointNames } from '@editor/project/objects/getAllPointNames';
import type { EventsScope } from '@editor/project/scope/EventsScope';
import type { ProjectScopedContainersAccessor as Accessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { getParametersForEventsWithoutObjects } from '../parameterLookups';

/**
 * A scene's layers win over those of an events-based object. With neither in the scope the result
 * is undefined, which the callers turn into an empty list.
 */
const getLayers = ({ layout, eventsBasedObject }: EventsScope) => (layout ?? eventsBasedObject)?.getLayers();

/** From the back to the front. The base layer has an empty name. */
export function getLayerNames(scope: EventsScope): string[] {
  const layers = getLayers(scope);
  // The index runs over the library's own order, which callers may reverse for display but which
  // is kept here.
  return layers ? mapFor(0, layers.getLayersCount(), (index) => layers.getLayerAt(index).getName()) : [];
}

export const getSceneNames = ({ project }: EventsScope): string[] =>
  mapFor(0, project.getLayoutsCount(), (index) => project.getLayoutAt(index).getName());

export const getExternalLayoutNames = ({ project }: EventsScope): string[] =>
  mapFor(0, project.getExternalLayoutsCount(), (index) => project.getExternalLayoutAt(index).getName());

/** `allowedTypes` lists primitive types, separated by commas. Empty allows all. */
export function getFunctionParameterNames(scope: EventsScope, allowedTypes: string): string[] {
  // The innermost owner comes first, because an extension can be in the scope together with the
  // behavior or object that the function belongs to. Looking in the extension first would search
  // the wrong container.
  const owner = scope.eventsBasedBehavior ?? scope.eventsBasedObject ?? scope.eventsFunctionsExtension;
  if (!owner || !scope.eventsFunction) return [];
  // The filter matters when `allowedTypes` is empty: splitting an empty text gives a list with one
  // empty type, which the filter turns into an empty list. "number,string" gives two types.
  return getParametersForEventsWithoutObjects(
    owner.getEventsFunctions(),
    scope.eventsFunction,
    allowedTypes.split(',').filter(Boolean),
  ).map((parameter) => parameter.getName());
}

/** The object of that name, or the existing members of the group of that name. */
export const getObjectsNamed = (accessor: Accessor, name: string | null): readonly vnObject[] =>
  name ? accessor.get().getObjectsContainersList().findObjects(name) : [];

/**
 * Removes duplicates and empty names. The default sort compares character codes, so capitals come
 * first: b, an empty name, A and b give A and b.
 */
const toSortedSet = (names: string[]) => [...new Set(names)].filter(Boolean).sort();

/**
 * These names keep the order that the container list gives them, unlike points and effects, which
 * are sorted here.
 */
export const getAnimationNames = (accessor: Accessor, objectName: string | null): string[] =>
  objectName
    ? accessor.get().getObjectsContainersList().getAnimationNamesOfObject(objectName).toJSArray()
    : [];

export function getPointNames(accessor: Accessor, objectName: string | null): string[] {
  const objects = getObjectsNamed(accessor, objectName);
  // Tested before the configurations are read as sprite ones below. One object of another type in
  // a group therefore empties the whole list. An unknown name gives no objects, passes this test
  // and still ends in an empty list.
  if (objects.some((object) => object.getType() !== 'Sprite')) return [];
  return toSortedSet(
    objects.flatMap((object) =>
      getAllPointNames(vn.asSpriteConfiguration(object.getConfiguration()).getAnimations()),
    ),
  );
}

export function getLayerEffects(scope: EventsScope, layerName: string): EffectsContainer[] {
  const layers = getLayers(scope);
  // The name is checked first, so that a layer is fetched only if it exists. The list has one
  // container or none, the same shape as for objects, so both kinds can go to the effect functions
  // below.
  return layers?.hasLayerNamed(layerName) ? [layers.getLayer(layerName).getEffects()] : [];
}

export const getObjectEffects = (accessor: Accessor, objectName: string | null): EffectsContainer[] =>
  getObjectsNamed(accessor, objectName).map((object) => object.getEffects());

/**
 * This is a union: an effect that a single object of a group has is listed too, although its
 * properties are then refused below.
 */
export const getEffectNames = (containers: EffectsContainer[]): string[] =>
  toSortedSet(
    containers.flatMap((effects) =>
      mapFor(0, effects.getEffectsCount(), (index) => effects.getEffectAt(index).getName()),
    ),
  );

/** Only when every container has an effect of that name, and all are of one type. */
export function getEffectPropertyNames(containers: EffectsContainer[], effectName: string | null): string[] {
  // A container without the effect counts as an empty type. Types A and A leave one entry, A and
  // empty leave two, and empty alone leaves one that is falsy. No containers at all leave `type`
  // undefined.
  const [type, ...otherTypes] = new Set(
    containers.map((effects) =>
      effectName && effects.hasEffectNamed(effectName) ? effects.getEffect(effectName).getEffectType() : '',
    ),
  );
  if (!type || otherTypes.length > 0) return [];
  const metadata = vn.MetadataProvider.getEffectMetadata(vn.JsPlatform.get(), type);
  return metadata.getProperties().keys().toJSArray().sort();
}
