import type { Layer } from '@core/library';
import type { newLayer } from '@core/tables/savedFormat';
import { clampRgbComponent, rgbColorToRgbString, rgbStringToRgbColor } from '@foundation/colors';
import { type MessageDescriptor, msg } from '@foundation/i18n';

interface LayerField<Value> {
  setting: {
    [Name in keyof typeof newLayer]: (typeof newLayer)[Name] extends Value ? Name : never;
  }[keyof typeof newLayer];
  label: MessageDescriptor;
}

export interface LayerCameraField extends LayerField<number> {
  accepts(layer: Layer, value: number): boolean;
  error: MessageDescriptor;
  isDisabled?(layer: Layer): boolean;
}

export interface LayerChoiceField extends LayerField<string> {
  /** The labels, by value. */
  choices: Record<string, MessageDescriptor>;
}

/* The settings of a layer, which the panel and the dialog show. */

export const layerCameraFields: readonly LayerCameraField[] = [
  {
    setting: 'camera3DFieldOfView',
    label: msg('Field of view (in degrees)'),
    accepts: (_layer, value) => value > 0 && value <= 180,
    error: msg('The field of view cannot be lower than 0° or greater than 180°.'),
    isDisabled: (layer) => layer.getCameraType() === 'orthographic',
  },
  {
    setting: 'camera3DNearPlaneDistance',
    label: msg('Near plane distance'),
    accepts: (layer, value) =>
      (value > 0 || layer.getCameraType() === 'orthographic') && value < layer.getCamera3DFarPlaneDistance(),
    error: msg(
      'The near plane distance must be strictly greater than 0 and lower than the far plan distance.',
    ),
  },
  {
    setting: 'camera3DFarPlaneDistance',
    label: msg('Far plane distance'),
    accepts: (layer, value) => value > layer.getCamera3DNearPlaneDistance(),
    error: msg('The far plane distance must be greater than the near plan distance.'),
  },
  {
    setting: 'camera2DPlaneMaxDrawingDistance',
    label: msg('Maximum 2D drawing distance'),
    accepts: (_layer, value) => value > 0,
    error: msg('The maximum 2D drawing distance must be strictly greater than 0.'),
  },
];

export const defaultCameraBehaviorField: LayerChoiceField = {
  setting: 'defaultCameraBehavior',
  label: msg('Default camera behavior'),
  choices: {
    'do-nothing': msg('Keep centered (best for game content)'),
    'top-left-anchored-if-never-moved': msg('Keep top-left corner fixed (best for content that can extend)'),
  },
};

export const renderingTypeField: LayerChoiceField = {
  setting: 'renderingType',
  label: msg('Rendering type'),
  choices: {
    '': msg('Display both 2D and 3D objects (default)'),
    '2d': msg('Force display only 2D objects'),
    '3d': msg('Force display only 3D objects'),
    '2d+3d': msg('Force display both 2D and 3D objects'),
  },
};

export const cameraTypeField: LayerChoiceField = {
  setting: 'cameraType',
  label: msg('Camera type'),
  choices: {
    perspective: msg('Perspective camera'),
    orthographic: msg('Orthographic camera'),
  },
};

export const followBaseLayerField: LayerField<boolean> = {
  setting: 'followBaseLayerCamera',
  label: msg('Automatically follow the base layer.'),
};

/** The color is text, as color fields have it. */
export const ambientLightField = {
  label: msg('Ambient light color'),
  getValue: (layer: Layer): string =>
    rgbColorToRgbString({
      r: layer.getAmbientLightColorRed(),
      g: layer.getAmbientLightColorGreen(),
      b: layer.getAmbientLightColorBlue(),
    }),
  setValue(layer: Layer, text: string): void {
    const color = rgbStringToRgbColor(text);
    if (!color) return;
    const [red, green, blue] = [color.r, color.g, color.b].map(clampRgbComponent);
    layer.setAmbientLightColor(red!, green!, blue!);
  },
};
