/*
 * Declares the behavior that gives 3D objects their Z position, depth, scale, flipping, rotation,
 * distances and directions in the events of the editor. The behavior is created first, then a list
 * of sections is attached to it, mixing rows shared with other declarations and rows written here.
 * The entries name methods of the behavior's runtime class, as a getter and setter for values or a
 * single call for distances.
 */
import type { CoreLibrary } from '@core/initialize';
import type { PlatformExtension } from '@core/library';
import { declareSections } from '@core/tables/declareSections';
import { number, oneObject } from '@core/tables/parameters';
import type { Translate } from '../../JsExtension';
import {
  flipZSection,
  folder,
  icon,
  makeDirectionSection,
  makeTurnSection,
  placeSections,
} from './sharedRows';

/** The 3D capability. It is a default behavior of 3D objects, and can't be added to others. */
export function declareCapability(extension: PlatformExtension, vn: CoreLibrary, translate: Translate): void {
  // Objects refer to this behavior by its name behind the extension's prefix, as the 3D box does
  // with Scene3D::Base3DBehavior, so the name must stay in step with them. It is declared with a
  // plain behavior and plain shared data, which get no property callbacks here.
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

  // The lead supplies the object and the behavior for all sections, so the entries list only their
  // further parameters. Distance3D, for example, adds just the other object. The behavior's
  // extraInfo has to repeat the name declared above. Values come with a getter and a setter, while
  // the entries under numbers have a call alone and can't be set.
  declareSections(
    behavior,
    vn,
    translate,
    [
      placeSections.z,
      {
        group: 'Position ❯ Center',
        icon,
        values: {
          CenterZ: {
            name: 'Center Z position',
            subject: 'the Z position of the center of rotation',
            sentence: 'the Z position of the center',
            get: 'getCenterZInScene',
            set: 'setCenterZInScene',
          },
        },
      },
      placeSections.depth,
      {
        group: 'Size',
        icon,
        values: {
          ScaleZ: {
            name: 'Scale on Z axis',
            subject: 'the scale on Z axis of an object (default scale is 1)',
            sentence: 'the scale on Z axis scale',
            value: { type: 'number', label: 'Scale (1 by default)' },
            isAdvanced: true,
            get: 'getScaleZ',
            set: 'setScaleZ',
          },
        },
      },
      flipZSection,
      placeSections.rotation,
      makeTurnSection(),
      {
        group: 'Position',
        icon,
        numbers: {
          DistanceToPosition3D: {
            name: 'Distance between an object and a position (3D)',
            help: 'Return the distance between the center of the object and a position, on the X, Y and Z axes. To ignore Z, use ‘Distance between an object and a position (2D)’.',
            parameters: {
              xPosition: number('X position'),
              yPosition: number('Y position'),
              zPosition: number('Z position'),
            },
            call: 'getDistanceToPosition3D',
          },
          Distance3D: {
            name: 'Distance between two objects (3D)',
            help: 'Return the distance between the centers of the object and another object, on the X, Y and Z axes (a 2D object is at a Z of 0). To ignore Z, use ‘Distance between two objects (2D)’.',
            parameters: { otherObject: oneObject('Other object') },
            call: 'getDistanceToObject3D',
          },
        },
      },
      makeDirectionSection('object', 'Object basis'),
    ],
    {
      lead: {
        object: { type: 'object', label: '3D object' },
        behavior: { type: 'behavior', label: 'Behavior', extraInfo: 'Base3DBehavior' },
      },
    },
  );
}
