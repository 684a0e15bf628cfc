/** The fields of instances and layers that the debugger shows, with the methods that change them. */
import { toPlainNumber } from '@foundation/numbers';
import { getAtPath, getEntriesAtPath, type Path } from './dump';
import type { JsonEdit } from './JsonTree';

/**
 * Links both directions: key is the property read from the dump, and method is what gets called
 * when the shown value is edited.
 */
interface Field {
  key: string;
  method: string;
  /** Makes the method's argument of what was entered. Numbers by default. */
  toArgument?(value: unknown): unknown;
}
/** By label. */
type Fields = Record<string, Field>;
/**
 * The path ends with the method's name: setting the zoom of a layer "UI" to 2 gives _layers,
 * items, UI, setCameraZoom with the arguments [2].
 */
type OnCall = (path: Path, args: unknown[]) => void;

const angle: Field = { key: 'angle', method: 'setAngle' };
const position: Fields = {
  'X position': { key: 'x', method: 'setX' },
  'Y position': { key: 'y', method: 'setY' },
};
const display: Fields = {
  Layer: { key: 'layer', method: 'setLayer', toArgument: String },
  'Z order': { key: 'zOrder', method: 'setZOrder' },
  'Is hidden?': { key: 'hidden', method: 'hide', toArgument: Boolean },
};
const fieldsIn2D: Fields = { ...position, Angle: angle, ...display };
/**
 * The order of the entries is the order in which the values are listed.
 */
const fieldsIn3D: Fields = {
  ...position,
  ...display,
  'Z position': { key: '_z', method: 'setZ' },
  'Rotation around X axis': { key: '_rotationX', method: 'setRotationX' },
  'Rotation around Y axis': { key: '_rotationY', method: 'setRotationY' },
  'Rotation around Z axis (Angle)': angle,
};
const timeFields: Fields = { 'Time scale': { key: '_timeScale', method: 'setTimeScale' } };
/**
 * The hidden box reads _hidden but calls show, so its value is inverted: ticking it sends false.
 */
const layerFields: Fields = {
  'Camera rotation (in deg)': { key: '_cameraRotation', method: 'setCameraRotation' },
  'Camera zoom': { key: '_zoomFactor', method: 'setCameraZoom' },
  'Layer is hidden': { key: '_hidden', method: 'show', toArgument: (isHidden) => !isHidden },
  'Camera X position': { key: '_cameraX', method: 'setCameraX' },
  'Camera Y position': { key: '_cameraY', method: 'setCameraY' },
  ...timeFields,
};

/**
 * Replaces the keys of the dump by labels. A property missing from the data keeps its label, with
 * undefined as its value.
 */
const readFields = (data: unknown, fields: Fields) =>
  Object.fromEntries(Object.entries(fields).map(([label, { key }]) => [label, getAtPath(data, [key])]));

function callSetter(fields: Fields, owner: Path, { key, value }: JsonEdit, onCall: OnCall): boolean {
  // Edits carry the label, since that is the key in the displayed tree. A label with no setter,
  // such as "Actions waiting to be finished", is refused.
  const field = fields[key];
  if (!field) return false;
  // By default the value goes through text, so both the number 2 and the string "2" are parsed the
  // same way.
  const argument = field.toArgument
    ? field.toArgument(value)
    : Number.parseFloat(toPlainNumber(String(value)));
  // It would reach the game as null.
  if (typeof argument === 'number' && !Number.isFinite(argument)) return false;
  onCall([...owner, field.method], [argument]);
  return true;
}

/**
 * Only an undefined _z means 2D; an object at _z 0 still gets the 3D fields.
 */
const getObjectFields = (object: unknown) =>
  getAtPath(object, ['_z']) === undefined ? fieldsIn2D : fieldsIn3D;

export const runtimeObjectGeneralProperties = (object: unknown) =>
  readFields(object, getObjectFields(object));

/**
 * Needs the object to look the label up in the same set of fields that was displayed. The owner
 * path is empty, so the reported path is relative to the object.
 */
export const applyObjectEdit = (object: unknown, edit: JsonEdit, onCall: OnCall): boolean =>
  callSetter(getObjectFields(object), [], edit, onCall);

/**
 * applySceneEdit relies on this nesting: time fields at the root, and the fields of a layer under
 * Layers and its name.
 */
export const runtimeSceneProperties = (scene: unknown) => ({
  ...readFields(getAtPath(scene, ['_timeManager']), timeFields),
  Layers: Object.fromEntries(
    getEntriesAtPath(scene, ['_layers', 'items']).map(([name, layer]) => [
      name,
      readFields(layer, layerFields),
    ]),
  ),
  'Actions waiting to be finished': getEntriesAtPath(scene, ['_asyncTasksManager', 'tasksWithCallback'])
    .length,
});

export function applySceneEdit(edit: JsonEdit, onCall: OnCall): boolean {
  // The path is empty for the time scale, and Layers followed by the layer's name for a layer
  // field, so the second entry tells them apart.
  const [, layerName] = edit.path;
  return layerName === undefined
    ? callSetter(timeFields, ['_timeManager'], edit, onCall)
    : callSetter(layerFields, ['_layers', 'items', layerName], edit, onCall);
}

/**
 * Times are divided by 1000, so a _time of 1500 shows as 1.5 seconds. Names come from the timers
 * themselves, not from their keys.
 */
export const toDisplayedTimers = (timers: unknown) =>
  getEntriesAtPath(timers, ['items']).map(([, timer]) => ({
    'Timer name': getAtPath(timer, ['_name']),
    'Time (in seconds)': Number(getAtPath(timer, ['_time'])) / 1000,
    'Is paused': getAtPath(timer, ['_paused']),
  }));
