/*
 * Describes the numeric 3D camera settings of a layer as data: each entry names a setting, its
 * label, a check for new values and the error that goes with a refusal. The checks get the layer
 * as well as the value, because some limits depend on its camera type or on another of its
 * distances. The tables at the end map setting values to labels.
 */
import type { Layer } from '@core/library';
import type { newLayer } from '@core/tables/savedFormat';
import { type MessageDescriptor, msg } from '@foundation/i18n';

/**
 * Maps each key of `newLayer` to its own name if its value is a number and to `never` otherwise;
 * indexing by all keys then leaves the union of the numeric ones.
 */
type NumberSetting = {
  [Name in keyof typeof newLayer]: (typeof newLayer)[Name] extends number ? Name : never;
}[keyof typeof newLayer];

export interface LayerCameraField {
  setting: NumberSetting;
  label: MessageDescriptor;
  /**
   * Compares with what the layer holds at the time of the call. NaN fails every comparison, so
   * each check below refuses it.
   */
  accepts(layer: Layer, value: number): boolean;
  error: MessageDescriptor;
  isDisabled?(layer: Layer): boolean;
}

/** The numbers of a layer's 3D camera, with the values that they accept. The panel and the dialog show them all. */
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
    // An orthographic camera may have a near plane at 0 or behind it, but still before the far
    // plane.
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

export const defaultCameraBehaviorChoices = {
  'do-nothing': msg('Keep centered (best for game content)'),
  'top-left-anchored-if-never-moved': msg('Keep top-left corner fixed (best for content that can extend)'),
};

export const renderingTypeChoices = {
  '': msg('Display both 2D and 3D objects (default)'),
  '2d': msg('Force display only 2D objects'),
  '3d': msg('Force display only 3D objects'),
  '2d+3d': msg('Force display both 2D and 3D objects'),
};

export const cameraTypeChoices = {
  perspective: msg('Perspective camera'),
  orthographic: msg('Orthographic camera'),
};
