/** The data of an instance that the placement tools don't cover. */
import type { InitialInstance } from '@core/library';
import { isRecord } from '@core/tables/isRecord';

/**
 * `checkInstanceRawJsonShape` requires all five keys and refuses others. A field added here must
 * also go into `keys`, or the check would call it unknown, and into `getInstanceRawJson`, which
 * builds the current state that changes are compared with.
 */
export interface InstanceRawJson {
  numberProperties: { name: string; value: number }[];
  stringProperties: { name: string; value: string }[];
  flippedX: boolean;
  flippedY: boolean;
  flippedZ: boolean;
}

/**
 * The `as const` keeps the literal names, so that `flipKeys` can be spread into `keys` and looped
 * over by the boolean check.
 */
const flipKeys = ['flippedX', 'flippedY', 'flippedZ'] as const;
const keys: readonly string[] = ['numberProperties', 'stringProperties', ...flipKeys];

/**
 * Names found here only make an error message longer: the key or property is already refused for
 * another reason, and `placementSentence` then says which tools set it.
 */
export const placementFields = new Set(
  'x y z angle rotation rotationX rotationY rotationZ width height depth scale scaleX scaleY scaleZ keepRatio customSize layer zOrder opacity hidden'.split(
    ' ',
  ),
);

export const placementSentence =
  'The position, size, angle, rotation, layer, Z order and visibility of instances are set with `put_2d_instances`/`put_3d_instances`, their opacity with `put_2d_instances`';

/**
 * A missing map gives an empty list, so both property lists are present even for an instance
 * without properties.
 */
const toList = <Value>(properties: Map<string, Value> | undefined) =>
  Array.from(properties ?? [], ([name, value]) => ({ name, value }));

export const getInstanceRawJson = (instance: InitialInstance): InstanceRawJson => ({
  numberProperties: toList(instance.numberProperties),
  stringProperties: toList(instance.stringProperties),
  flippedX: instance.isFlippedX(),
  flippedY: instance.isFlippedY(),
  flippedZ: instance.isFlippedZ(),
});

/** Returns why the value is no `InstanceRawJson`, or null. */
export function checkInstanceRawJsonShape(value: unknown): string | null {
  if (!isRecord(value)) return 'it must be a JSON object';
  // Missing and unknown keys are gathered before answering, so that one message tells both. With
  // `angle` written in place of `flippedZ`, it says "missing flippedZ", "unknown angle" and adds
  // `placementSentence`.
  const missing = keys.filter((key) => !Object.hasOwn(value, key));
  const unknown = Object.keys(value).filter((key) => !keys.includes(key));
  if (missing.length + unknown.length > 0)
    return [
      `it must have exactly the keys ${keys.join(', ')}`,
      missing.length > 0 && ` (missing ${missing.join(', ')})`,
      unknown.length > 0 && ` (unknown ${unknown.join(', ')})`,
      unknown.includes('animation') &&
        '. The starting animation is the `animation` number property, in `numberProperties`',
      unknown.some((key) => placementFields.has(key)) && `. ${placementSentence}`,
    ]
      .filter(Boolean)
      .join('');
  if (flipKeys.some((key) => typeof value[key] !== 'boolean'))
    return '`flippedX`, `flippedY` and `flippedZ` must be booleans';
  // `??` goes on to the strings only when the numbers gave null, so the first problem found is the
  // one returned.
  return (
    checkNameValueList(value['numberProperties'], 'number') ??
    checkNameValueList(value['stringProperties'], 'string')
  );
}

function checkNameValueList(list: unknown, type: 'number' | 'string'): string | null {
  // `Number.isFinite` converts nothing: the text "5" is no number here. An entry with a third key
  // is refused too.
  const isEntry = (entry: unknown) =>
    isRecord(entry) &&
    Object.keys(entry).length === 2 &&
    typeof entry['name'] === 'string' &&
    (type === 'number' ? Number.isFinite(entry['value']) : typeof entry['value'] === 'string');
  if (!Array.isArray(list) || !list.every(isEntry))
    return `\`${type}Properties\` must be a list of {name, value} with ${type} values`;
  // `findIndex` gives the first entry of that name, so a smaller index than its own marks a
  // repeat. For the names a, b, a, the entry at index 2 finds index 0 and "a" is reported.
  const repeated = list.find(({ name }, index) => list.findIndex((other) => other.name === name) < index);
  return repeated ? `\`${type}Properties\` has "${repeated.name}" twice` : null;
}
