import type { CoreLibrary } from '@core/initialize';
import type { PlatformExtension } from '@core/library';
import { declareInstructions } from '@core/tables/instructionTable';
import type { Translate } from '../../JsExtension';
import { faceChoices, makeBoxImplementation } from './boxProperties';
import { folder, icon, olderPlaceRows, olderTurnRows } from './sharedRows';

const face = { type: 'stringWithSelector', label: 'Face', extraInfo: faceChoices };

export function declareBox(extension: PlatformExtension, vn: CoreLibrary, translate: Translate): void {
  const object = extension
    .addObject(
      'Cube3DObject',
      translate('3D Box'),
      translate('A box with images for each face'),
      'JsPlatform/Extensions/3d_box.svg',
      makeBoxImplementation(vn, translate),
    )
    .setCategory('General')
    .setAssetStoreTag('3d cubes')
    .setHelpPath('/objects/3d-box')
    .addPropertyGroup(translate('Default size'))
    .addPropertyGroup(translate('Textures'))
    .addPropertyGroup(translate('Lighting'))
    .addPropertyGroup(translate('Face visibility'))
    .addPropertyGroup(translate('Face orientation'))
    .addDefaultBehavior('ResizableCapability::ResizableBehavior')
    .addDefaultBehavior('ScalableCapability::ScalableBehavior')
    .addDefaultBehavior('FlippableCapability::FlippableBehavior')
    .addDefaultBehavior('Scene3D::Base3DBehavior')
    .markAsRenderedIn3D()
    .setIncludeFile(`${folder}/A_RuntimeObject3D`)
    .addIncludeFile(`${folder}/A_RuntimeObject3DRenderer`)
    .addIncludeFile(`${folder}/Cube3DRuntimeObject`)
    .addIncludeFile(`${folder}/Cube3DRuntimeObjectRenderer`);

  declareInstructions(object, vn, translate, {
    before: [{ type: 'object', label: '3D cube', extraInfo: 'Cube3DObject' }],
    rows: [
      ...olderPlaceRows,
      {
        kind: 'value',
        name: 'FaceVisibility',
        fullName: 'Face visibility',
        description: 'a face should be visible',
        sentence: 'having its _PARAM1_ face visible',
        group: 'Face',
        icon,
        parameters: [face],
        operand: { type: 'boolean', label: 'Visible?' },
        call: 'setFaceVisibility',
        getter: 'isFaceVisible',
      },
      ...olderTurnRows('Rotation angle'),
      {
        kind: 'scopedAction',
        name: 'SetFaceResource',
        fullName: 'Face image',
        description: 'Change the image of the face.',
        sentence: 'Change the image of _PARAM1_ face of _PARAM0_ to _PARAM2_',
        group: 'Face',
        icon,
        parameters: [face, { type: 'imageResource', label: 'Image' }],
        call: 'setFaceResourceName',
      },
    ],
  });
  declareInstructions(object, vn, translate, {
    before: [{ type: 'object', label: '3D Cube', extraInfo: 'Cube3DObject' }],
    rows: [
      {
        kind: 'scopedAction',
        name: 'SetTint',
        fullName: 'Tint color',
        description: 'Change the tint of the cube.',
        sentence: 'Change the tint of _PARAM0_ to _PARAM1_',
        group: 'Effects',
        icon: 'res/actions/color24.png',
        smallIcon: 'res/actions/color.png',
        parameters: [{ type: 'color', label: 'Tint' }],
        call: 'setColor',
      },
    ],
  });
}
