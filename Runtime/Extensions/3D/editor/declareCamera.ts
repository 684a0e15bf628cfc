import type { CoreLibrary } from '@core/initialize';
import type { PlatformExtension } from '@core/library';
import { declareInstructions, type InstructionRow } from '@core/tables/instructionTable';
import type { Translate } from '../../JsExtension';
import { directionRows, folder, icon } from './sharedRows';

const tools = 'vnrt.scene3d.camera';

const valueRow = (
  name: string,
  property: string,
  fullName: string,
  description: string,
  { sentence = description, label }: { sentence?: string; label?: string },
): InstructionRow => ({
  kind: 'value',
  name,
  fullName,
  description,
  sentence,
  icon,
  operand: { type: 'number', label },
  call: `${tools}.set${property}`,
  getter: `${tools}.get${property}`,
  level: 'advanced',
});
const degrees = 'Angle (in degrees)';

const values = {
  place: [
    valueRow('CameraZ', 'CameraZ', 'Camera Z position', 'the camera position on Z axis', {
      sentence: 'the camera position on Z axis (layer: _PARAM3_)',
    }),
    valueRow('CameraRotationX', 'CameraRotationX', 'Camera X rotation', 'the camera rotation on X axis', {
      sentence: 'the camera rotation on X axis (layer: _PARAM3_)',
      label: degrees,
    }),
    valueRow('CameraRotationY', 'CameraRotationY', 'Camera Y rotation', 'the camera rotation on Y axis', {
      sentence: 'the camera rotation on Y axis (layer: _PARAM3_)',
      label: degrees,
    }),
  ],
  lens: [
    valueRow('CameraNearPlane', 'NearPlane', 'Camera near plane', 'the camera near plane distance', {
      label: 'Distance (> 0)',
    }),
    valueRow('CameraFarPlane', 'FarPlane', 'Camera far plane', 'the camera far plane distance', {
      label: 'Distance (> 0)',
    }),
    valueRow('CameraFov', 'Fov', 'Camera field of view (fov)', 'the camera field of view', {
      label: 'Field of view in degrees (between 0° and 180°)',
    }),
  ],
};

const turnRows: readonly InstructionRow[] = [
  {
    kind: 'action',
    name: 'TurnCameraTowardObject',
    fullName: 'Look at an object',
    description: 'Change the camera rotation to look at an object. The camera top always face the screen.',
    sentence: 'Change the camera rotation of _PARAM2_ to look at _PARAM1_',
    group: 'Layers and cameras',
    icon,
    parameters: [{ type: 'objectPtr', label: 'Object' }],
    call: `${tools}.turnCameraTowardObject`,
  },
  {
    kind: 'action',
    name: 'TurnCameraTowardPosition',
    fullName: 'Look at a position',
    description: 'Change the camera rotation to look at a position. The camera top always face the screen.',
    sentence: 'Change the camera rotation of _PARAM4_ to look at _PARAM1_; _PARAM2_; _PARAM3_',
    icon,
    parameters: [
      { type: 'number', label: 'X position' },
      { type: 'number', label: 'Y position' },
      { type: 'number', label: 'Z position' },
    ],
    call: `${tools}.turnCameraTowardPosition`,
  },
];

export function declareCamera(extension: PlatformExtension, vn: CoreLibrary, translate: Translate): void {
  const before = [{ type: 'currentScene' }];
  const layerAndCamera = [
    { type: 'layer', label: 'Layer', default: '""' },
    { type: 'expression', label: 'Camera number (default : 0)', default: '0' },
  ];
  const standsOnY = { type: 'yesorno', label: 'Stand on Y instead of Z', default: 'false' };
  const declare = (rows: readonly InstructionRow[], after = layerAndCamera) =>
    declareInstructions(extension, vn, translate, {
      before,
      rows,
      after,
      includeFile: `${folder}/Scene3DTools`,
    });
  declare([...values.place, ...directionRows('camera', 'Camera basis')]);
  declare(turnRows, [...layerAndCamera, standsOnY]);
  declare(values.lens);
}
