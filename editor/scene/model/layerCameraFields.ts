import type { Layer } from '@core/library';
import { type MessageDescriptor, msg } from '@foundation/i18n';

export interface LayerCameraField {
  label: MessageDescriptor;
  get(layer: Layer): number;
  set(layer: Layer, value: number): void;
  accepts(layer: Layer, value: number): boolean;
  error: MessageDescriptor;
}

/** The numbers of a layer's 3D camera, with the values that they accept. */
export const layerCameraFields = {
  fieldOfView: {
    label: msg('Field of view (in degrees)'),
    get: (layer) => layer.getCamera3DFieldOfView(),
    set: (layer, value) => layer.setCamera3DFieldOfView(value),
    accepts: (_layer, value) => value > 0 && value <= 180,
    error: msg('The field of view cannot be lower than 0° or greater than 180°.'),
  },
  nearPlane: {
    label: msg('Near plane distance'),
    get: (layer) => layer.getCamera3DNearPlaneDistance(),
    set: (layer, value) => layer.setCamera3DNearPlaneDistance(value),
    accepts: (layer, value) =>
      (value > 0 || layer.getCameraType() === 'orthographic') && value < layer.getCamera3DFarPlaneDistance(),
    error: msg(
      'The near plane distance must be strictly greater than 0 and lower than the far plan distance.',
    ),
  },
  farPlane: {
    label: msg('Far plane distance'),
    get: (layer) => layer.getCamera3DFarPlaneDistance(),
    set: (layer, value) => layer.setCamera3DFarPlaneDistance(value),
    accepts: (layer, value) => value > layer.getCamera3DNearPlaneDistance(),
    error: msg('The far plane distance must be greater than the near plan distance.'),
  },
  maxDrawingDistance2D: {
    label: msg('Maximum 2D drawing distance'),
    get: (layer) => layer.getCamera2DPlaneMaxDrawingDistance(),
    set: (layer, value) => layer.setCamera2DPlaneMaxDrawingDistance(value),
    accepts: (_layer, value) => value > 0,
    error: msg('The maximum 2D drawing distance must be strictly greater than 0.'),
  },
} satisfies Record<string, LayerCameraField>;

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
