/*
 * Compares the raw JSON asked for with the present state of an instance, tells what is wrong with
 * it, and writes it. `getChangedProperties` is the base of the checks and of both `changes…`
 * questions, so values that stay the same are not validated again. All of them read the live
 * instance, so they must run before `applyInstanceRawJsonChange`, after which they would compare
 * with values already written. Applying validates nothing itself: callers need an empty list from
 * `checkInstanceRawJsonChange` first.
 */
import type { InitialInstance, Project, vnObject } from '@core/library';
import {
  getInstanceRawJson,
  type InstanceRawJson,
  placementFields,
  placementSentence,
} from './InstanceRawJson';
import { checkTileMap, readTileMapDimensions, type TileMapAtlas } from './tileMapData';

export interface RawJsonChange {
  /** As the call wrote it. */
  id: string;
  instance: InitialInstance;
  object: vnObject;
  rawJson: InstanceRawJson;
  /** Only for tile maps. */
  atlas: TileMapAtlas | undefined;
}

type Property = { name: string; value: number | string };

const listKeys = ['numberProperties', 'stringProperties'] as const;

/**
 * A property is changed when no current one of the same list has both its name and its value, so
 * new names count as well. With a=1 at present, asking for a=2 and b=3 returns both. Names left
 * out of the request don't appear here: the check looks for these by itself.
 */
function getChangedProperties({ instance, rawJson }: RawJsonChange): Property[] {
  const current = getInstanceRawJson(instance);
  return listKeys.flatMap((key) =>
    (rawJson[key] as Property[]).filter(
      ({ name, value }) => !current[key].some((old) => old.name === name && old.value === value),
    ),
  );
}

/**
 * False without an atlas, and also when the `tilemap` text is the same as the current one. The
 * comparison is on text, so the same map with other spacing counts as a change.
 */
export const changesTiles = (change: RawJsonChange): boolean =>
  !!change.atlas && getChangedProperties(change).some(({ name }) => name === 'tilemap');

export const changesAnything = (change: RawJsonChange): boolean => {
  const current = getInstanceRawJson(change.instance);
  return (
    getChangedProperties(change).length > 0 ||
    (['flippedX', 'flippedY', 'flippedZ'] as const).some((key) => current[key] !== change.rawJson[key])
  );
};

/** Returns all that is wrong. Values that stay as they are pass, whatever they are. */
export function checkInstanceRawJsonChange(project: Project, change: RawJsonChange): string[] {
  const { id, instance, object, rawJson } = change;
  const current = getInstanceRawJson(instance);
  // Applying only writes the listed properties and deletes none, so a name left out would silently
  // stay. It is reported instead.
  const removals = listKeys.flatMap((key) =>
    (current[key] as Property[])
      .filter(({ name }) => !rawJson[key].some((each) => each.name === name))
      .map(({ name }) => `\`${key}\` "${name}" can't be removed.`),
  );
  // The checks give null when they find nothing, which the filter drops before each remaining
  // problem gets its instance and object.
  return [
    ...removals,
    ...getChangedProperties(change).map((each) => checkInstancePropertyValue(change, each)),
    checkFlips(project, change),
  ]
    .filter(Boolean)
    .map((problem) => `Instance "${id}" (object "${object.getName()}"): ${problem}`);
}

function checkInstancePropertyValue(
  { instance, object, atlas }: RawJsonChange,
  { name, value }: Property,
): string | null {
  const configuration = object.getConfiguration();
  const properties = configuration.getInitialInstanceProperties(instance);
  const exists = properties.has(name);
  // `!exists` comes first so that `get` is only called for a known name. Then two booleans are
  // compared: for a property of type "Number", the value 5 gives true and true, which passes,
  // while "5" gives true and false. Every type other than number is expected to come as a string.
  if (
    !exists ||
    (properties.get(name).getType().toLowerCase() === 'number') !== (typeof value === 'number')
  ) {
    const problem = `"${name}" is not a ${typeof value} property of this object (properties: ${properties.keys().toJSArray().join(', ') || 'none'}).`;
    if (placementFields.has(name)) return `${problem} ${placementSentence}.`;
    return exists
      ? problem
      : `${problem} Instance variables are set with \`add_or_edit_variable\` (\`variable_scope: "instance"\`).`;
  }
  // With 3 animations, 0, 1 and 2 pass, while -1, 1.5 and 3 are refused. The count of 0 is handled
  // apart, as the range in the message would end at -1.
  if (name === 'animation' && typeof value === 'number') {
    const count = configuration.getAnimationsCount();
    if (count === 0) return 'this object has no animations.';
    if (!Number.isInteger(value) || value < 0 || value >= count)
      return `the starting animation must be an animation index, from 0 to ${count - 1}.`;
  }
  return name === 'tilemap' && atlas ? checkTileMap(String(value), atlas) : null;
}

/**
 * Only turning a flip on can be refused. One that is already on may stay, and turning one off is
 * accepted for any object.
 */
function checkFlips(project: Project, { instance, object, rawJson }: RawJsonChange): string | null {
  const metadata = vn.MetadataProvider.getObjectMetadata(project.getCurrentPlatform(), object.getType());
  const isFlippable = metadata.hasDefaultBehavior('FlippableCapability::FlippableBehavior');
  if (
    !isFlippable &&
    ((rawJson.flippedX && !instance.isFlippedX()) || (rawJson.flippedY && !instance.isFlippedY()))
  )
    return 'this object has no flip (`flippedX`/`flippedY`).';
  // A Z flip needs both behaviors: a flippable 2D object and a 3D object that can't be flipped are
  // both refused.
  return rawJson.flippedZ &&
    !instance.isFlippedZ() &&
    !(isFlippable && metadata.hasDefaultBehavior('Scene3D::Base3DBehavior'))
    ? '`flippedZ` is only for flippable 3D objects.'
    : null;
}

export function applyInstanceRawJsonChange(change: RawJsonChange): void {
  const { instance, rawJson } = change;
  // Must be computed before the writes below, since `changesTiles` compares with the text that the
  // instance still has.
  const keepsTileSize = changesTiles(change) && instance.hasCustomSize();
  // Reads the property anew at each call: once before the writes for the old dimensions, once
  // after them for the new ones.
  const readDimensions = () =>
    keepsTileSize ? readTileMapDimensions(instance.getRawStringProperty('tilemap')) : null;
  const before = readDimensions();
  for (const { name, value } of rawJson.numberProperties) instance.setRawDoubleProperty(name, value);
  for (const { name, value } of rawJson.stringProperties) instance.setRawStringProperty(name, value);
  instance.setFlippedX(rawJson.flippedX);
  instance.setFlippedY(rawJson.flippedY);
  instance.setFlippedZ(rawJson.flippedZ);
  const after = readDimensions();
  // Scales the custom size with the map so that each tile keeps its displayed size. A map 320 wide
  // that goes from 10 to 15 columns becomes 320 * 15 / 10 = 480, still 32 per column. If either
  // text has no usable dimensions there is no ratio, and the custom size is switched off.
  if (before && after) {
    instance.setCustomWidth((instance.getCustomWidth() * after.dimX) / before.dimX);
    instance.setCustomHeight((instance.getCustomHeight() * after.dimY) / before.dimY);
  } else if (keepsTileSize) instance.setHasCustomSize(false);
}
