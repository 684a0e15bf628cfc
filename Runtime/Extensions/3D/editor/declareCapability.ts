import type { CoreLibrary } from '@core/initialize';
import type { PlatformExtension } from '@core/library';
import { declareInstructions } from '@core/tables/instructionTable';
import type { Translate } from '../../JsExtension';
import { directionRows, flippedZRow, flipZRow, folder, icon, placeRows, turnRows } from './sharedRows';

/** The 3D capability. It is a default behavior of 3D objects, and can't be added to others. */
export function declareCapability(extension: PlatformExtension, vn: CoreLibrary, translate: Translate): void {
  const behavior = extension
    .addBehavior(
      'Base3DBehavior',
      translate('3D capability'),
      'Object3D',
      translate(
        'Common features for all 3D objects: position in 3D space (including the Z axis, in addition to X and Y), size (including depth, in addition to width and height), rotation (on X and Y axis, in addition to the Z axis), scale (including Z axis, in addition to X and Y), flipping (on Z axis, in addition to horizontal (Y)/vertical (X) flipping).',
      ),
      '',
      icon,
      'Base3DBehavior',
      new vn.Behavior(),
      new vn.BehaviorsSharedData(),
    )
    .setHidden()
    .setIncludeFile(`${folder}/Base3DBehavior`);

  const { z, depth, rotationX, rotationY } = placeRows;
  declareInstructions(behavior, vn, translate, {
    before: [
      { type: 'object', label: '3D object' },
      { type: 'behavior', label: 'Behavior', extraInfo: 'Base3DBehavior' },
    ],
    rows: [
      z,
      {
        kind: 'value',
        name: 'CenterZ',
        fullName: 'Center Z position',
        description: 'the Z position of the center of rotation',
        sentence: 'the Z position of the center',
        group: 'Position ❯ Center',
        icon,
        operand: { type: 'number' },
        call: 'setCenterZInScene',
        getter: 'getCenterZInScene',
      },
      depth,
      {
        kind: 'value',
        name: 'ScaleZ',
        fullName: 'Scale on Z axis',
        description: 'the scale on Z axis of an object (default scale is 1)',
        sentence: 'the scale on Z axis scale',
        group: 'Size',
        icon,
        operand: { type: 'number', label: 'Scale (1 by default)' },
        call: 'setScaleZ',
        getter: 'getScaleZ',
        level: 'advanced',
      },
      flipZRow('_PARAM2_'),
      flippedZRow,
      rotationX,
      rotationY,
      ...turnRows('_PARAM2_'),
      {
        kind: 'number',
        name: 'DistanceToPosition3D',
        fullName: 'Distance between an object and a position (3D)',
        description:
          'Return the distance between the center of the object and a position, on the X, Y and Z axes. To ignore Z, use ‘Distance between an object and a position (2D)’.',
        group: 'Position',
        icon,
        parameters: [
          { type: 'number', label: 'X position' },
          { type: 'number', label: 'Y position' },
          { type: 'number', label: 'Z position' },
        ],
        call: 'getDistanceToPosition3D',
      },
      {
        kind: 'number',
        name: 'Distance3D',
        fullName: 'Distance between two objects (3D)',
        description:
          'Return the distance between the centers of the object and another object, on the X, Y and Z axes (a 2D object is at a Z of 0). To ignore Z, use ‘Distance between two objects (2D)’.',
        group: 'Position',
        icon,
        parameters: [{ type: 'objectPtr', label: 'Other object' }],
        call: 'getDistanceToObject3D',
      },
      ...directionRows('object', 'Object basis'),
    ],
  });
}
