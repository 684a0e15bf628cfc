/*
 * Describes the editable settings of a layer as typed fields and picks those that apply to a given
 * layer. The field tables are constant; `getLayerFields` reads the layer's kind and rendering type
 * to choose among them, so its result can be outdated once either changes. Number fields carry
 * their own check, which may read other settings of the layer. A color is the exception to one
 * field for one setting: `getLayerColor` and `setLayerColor` translate between its text and three
 * stored numbers.
 */
import type { Layer } from '@core/library';
import type { newLayer } from '@core/tables/savedFormat';
import { clampRgbComponent, rgbColorToRgbString, rgbStringToRgbColor } from '@foundation/colors';
import { type MessageDescriptor, msg } from '@foundation/i18n';

/**
 * The names of the settings whose value in `newLayer` has the given type. A field that pairs, say,
 * `type: 'flag'` with a numeric setting then fails to compile.
 */
type SettingOf<Value> = {
  [Name in keyof typeof newLayer]: (typeof newLayer)[Name] extends Value ? Name : never;
}[keyof typeof newLayer];

interface LabelledField {
  label: MessageDescriptor;
}

export interface LayerNumberField extends LabelledField {
  type: 'number';
  setting: SettingOf<number>;
  accepts(layer: Layer, value: number): boolean;
  error: MessageDescriptor;
  isDisabled?(layer: Layer): boolean;
}

export interface LayerChoiceField extends LabelledField {
  type: 'choice';
  setting: SettingOf<string>;
  /** The labels, by value. */
  choices: Record<string, MessageDescriptor>;
}

export interface LayerFlagField extends LabelledField {
  type: 'flag';
  setting: SettingOf<boolean>;
}

/** Stored as the settings `<setting>R`, `<setting>G` and `<setting>B`. */
export interface LayerColorField extends LabelledField {
  type: 'color';
  setting: 'ambientLightColor';
}

/**
 * Checking `type` narrows a field to its own shape, so `choices` or `accepts` can be read without
 * a cast.
 */
export type LayerField = LayerNumberField | LayerChoiceField | LayerFlagField | LayerColorField;

/**
 * The order matters: both color functions match these suffixes to red, green and blue by position.
 */
const colorParts = ['R', 'G', 'B'] as const;

/** As text, like color fields have it. */
export function getLayerColor(layer: Layer, { setting }: LayerColorField): string {
  // For `ambientLightColor` this reads `ambientLightColorR`, `ambientLightColorG` and
  // `ambientLightColorB`, in that order.
  const [r, g, b] = colorParts.map((part) => layer.getSetting(`${setting}${part}`));
  return rgbColorToRgbString({ r: r!, g: g!, b: b! });
}

export function setLayerColor(layer: Layer, { setting }: LayerColorField, text: string): void {
  // Text that yields no color leaves all three settings as they were.
  const color = rgbStringToRgbColor(text);
  if (!color) return;
  const values = [color.r, color.g, color.b].map(clampRgbComponent);
  // Each part is written separately, with the value at the same index: 0 is red, 1 green, 2 blue.
  for (const [index, part] of colorParts.entries()) layer.setSetting(`${setting}${part}`, values[index]!);
}

const positioningFields: readonly LayerField[] = [
  {
    type: 'choice',
    setting: 'defaultCameraBehavior',
    label: msg('Default camera behavior'),
    choices: {
      'do-nothing': msg('Keep centered (best for game content)'),
      'top-left-anchored-if-never-moved': msg(
        'Keep top-left corner fixed (best for content that can extend)',
      ),
    },
  },
];

const renderingFields: readonly LayerField[] = [
  {
    type: 'choice',
    setting: 'renderingType',
    label: msg('Rendering type'),
    choices: {
      '': msg('Display both 2D and 3D objects (default)'),
      '2d': msg('Force display only 2D objects'),
      '3d': msg('Force display only 3D objects'),
      '2d+3d': msg('Force display both 2D and 3D objects'),
    },
  },
];

const cameraFields: readonly LayerField[] = [
  {
    type: 'choice',
    setting: 'cameraType',
    label: msg('Camera type'),
    choices: {
      perspective: msg('Perspective camera'),
      orthographic: msg('Orthographic camera'),
    },
  },
  {
    type: 'number',
    setting: 'camera3DFieldOfView',
    label: msg('Field of view (in degrees)'),
    accepts: (_layer, value) => value > 0 && value <= 180,
    error: msg('The field of view cannot be lower than 0° or greater than 180°.'),
    isDisabled: (layer) => layer.getCameraType() === 'orthographic',
  },
  {
    type: 'number',
    setting: 'camera3DNearPlaneDistance',
    label: msg('Near plane distance'),
    // The far plane is the one already stored, so the order of changes counts. From near 1 and far
    // 100, going to near 200 and far 500 takes the far plane first, as 200 is refused while far is
    // still 100.
    accepts: (layer, value) =>
      (value > 0 || layer.getCameraType() === 'orthographic') && value < layer.getCamera3DFarPlaneDistance(),
    error: msg(
      'The near plane distance must be strictly greater than 0 and lower than the far plan distance.',
    ),
  },
  {
    type: 'number',
    setting: 'camera3DFarPlaneDistance',
    label: msg('Far plane distance'),
    // Strict like the check of the near plane, so neither field lets the two distances become
    // equal.
    accepts: (layer, value) => value > layer.getCamera3DNearPlaneDistance(),
    error: msg('The far plane distance must be greater than the near plan distance.'),
  },
  {
    type: 'number',
    setting: 'camera2DPlaneMaxDrawingDistance',
    label: msg('Maximum 2D drawing distance'),
    accepts: (_layer, value) => value > 0,
    error: msg('The maximum 2D drawing distance must be strictly greater than 0.'),
  },
];

const lightingFields: readonly LayerField[] = [
  { type: 'flag', setting: 'followBaseLayerCamera', label: msg('Automatically follow the base layer.') },
  { type: 'color', setting: 'ambientLightColor', label: msg('Ambient light color') },
];

/** The settings of a layer that the panel and the dialog show, in their order. */
export function getLayerFields(layer: Layer) {
  // A lighting layer gets only the positioning and lighting fields. Other layers get positioning
  // and rendering, plus the camera unless they are forced to 2D. Groups that don't apply are empty
  // lists, not missing keys, so callers can loop over all four.
  const isLit = layer.isLightingLayer();
  return {
    positioning: positioningFields,
    rendering: isLit ? [] : renderingFields,
    camera: isLit || layer.getRenderingType() === '2d' ? [] : cameraFields,
    lighting: isLit ? lightingFields : [],
  };
}
