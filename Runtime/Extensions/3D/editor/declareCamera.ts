/*
 * Describes the camera's conditions, actions and expressions as a table of sections, and declares
 * them on the extension itself rather than on an object. Small helpers build the repetitive
 * entries: place words an entry about one axis and passes it to value, which adds the camera
 * parameters and the names of the getter and setter.
 */
import type { CoreLibrary } from '@core/initialize';
import type { PlatformExtension } from '@core/library';
import { declareSections } from '@core/tables/declareSections';
import { expression, layer, number, oneObject, type Parameters, yesNo } from '@core/tables/parameters';
import type { Section, Value } from '@core/tables/sections';
import type { Translate } from '../../JsExtension';
import { folder, icon, makeDirectionSection } from './sharedRows';

/**
 * Prefix of the runtime functions named in this table.
 */
const tools = 'vnrt.scene3d.camera';
/**
 * Spread into the entries so that they share one layer and one camera number, 0 by default.
 */
const camera: Parameters = { layer: layer(), camera: expression('Camera number (default : 0)', '0') };
const standsOnY = yesNo('Stand on Y instead of Z', 'false');

/**
 * The property gives both function names: 'Fov' leads to getFov and setFov under the prefix. It
 * can differ from the key of the entry, as with CameraFov.
 */
const value = (
  property: string,
  name: string,
  subject: string,
  label?: string,
  sentence?: string,
): Value => ({
  name,
  subject,
  sentence,
  value: { type: 'number', label },
  options: camera,
  isAdvanced: true,
  get: `${tools}.get${property}`,
  set: `${tools}.set${property}`,
});
/**
 * For 'Z' and 'position', the name is "Camera Z position" and the subject "the camera position on
 * Z axis". The sentence is the subject followed by the layer.
 */
const place = (name: string, axis: string, what: string, label?: string): Value => {
  const subject = `the camera ${what} on ${axis} axis`;
  return value(name, `Camera ${axis} ${what}`, subject, label, `${subject} (layer: {layer})`);
};
const degrees = 'Angle (in degrees)';

const sections: Section[] = [
  {
    icon,
    values: {
      CameraZ: place('CameraZ', 'Z', 'position'),
      CameraRotationX: place('CameraRotationX', 'X', 'rotation', degrees),
      CameraRotationY: place('CameraRotationY', 'Y', 'rotation', degrees),
    },
  },
  makeDirectionSection('camera', 'Camera basis', camera),
  {
    group: 'Layers and cameras',
    icon,
    actions: {
      TurnCameraTowardObject: {
        name: 'Look at an object',
        help: 'Change the camera rotation to look at an object. The camera top always face the screen.',
        sentence: 'Change the camera rotation of {layer} to look at {object}',
        parameters: { object: oneObject('Object'), ...camera, standsOnY },
        call: `${tools}.turnCameraTowardObject`,
      },
    },
  },
  {
    icon,
    actions: {
      TurnCameraTowardPosition: {
        name: 'Look at a position',
        help: 'Change the camera rotation to look at a position. The camera top always face the screen.',
        sentence: 'Change the camera rotation of {layer} to look at {x}; {y}; {z}',
        parameters: {
          x: number('X position'),
          y: number('Y position'),
          z: number('Z position'),
          ...camera,
          standsOnY,
        },
        call: `${tools}.turnCameraTowardPosition`,
      },
    },
  },
  {
    icon,
    values: {
      CameraNearPlane: value(
        'NearPlane',
        'Camera near plane',
        'the camera near plane distance',
        'Distance (> 0)',
      ),
      CameraFarPlane: value(
        'FarPlane',
        'Camera far plane',
        'the camera far plane distance',
        'Distance (> 0)',
      ),
      CameraFov: value(
        'Fov',
        'Camera field of view (fov)',
        'the camera field of view',
        'Field of view in degrees (between 0° and 180°)',
      ),
    },
  },
];

/**
 * The sections are built once, when the module loads; the translation happens with the call.
 */
export const declareCamera = (extension: PlatformExtension, vn: CoreLibrary, translate: Translate): void =>
  declareSections(extension, vn, translate, sections, { includeFiles: [`${folder}/Scene3DTools`] });
