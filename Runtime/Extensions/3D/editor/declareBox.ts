/*
 * Declares the 3D box to the editor: the object with its property groups, default behaviors and
 * runtime scripts, then its conditions, actions and expressions. The object's data and property
 * callbacks come from makeBoxImplementation, and the metadata returned by the chain of calls is
 * what both groups of sections are attached to.
 */
import type { CoreLibrary } from '@core/initialize';
import type { PlatformExtension } from '@core/library';
import { declareSections } from '@core/tables/declareSections';
import { color } from '@core/tables/parameters';
import type { Translate } from '../../JsExtension';
import { faceChoices, facesHelp, makeBoxImplementation } from './boxProperties';
import { folder, icon, makeTurnSection, olderPlaceSections } from './sharedRows';

/**
 * Shared by the visibility and image entries. The selector gets its choices as JSON text made from
 * the same list that names the properties, so the two can't drift apart.
 */
const face = {
  type: 'stringWithSelector',
  label: 'Face',
  extraInfo: faceChoices,
  longDescription: facesHelp,
};

export function declareBox(extension: PlatformExtension, vn: CoreLibrary, translate: Translate): void {
  // The groups are named with the same words as the rows of the box's properties; a group renamed
  // on one side only would no longer match the other.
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

  // Names in braces refer to parameter keys, with object coming from the lead. The turn section is
  // a copy with isHidden set, which leaves the shared one unchanged.
  declareSections(
    object,
    vn,
    translate,
    [
      ...olderPlaceSections,
      {
        group: 'Face',
        icon,
        values: {
          FaceVisibility: {
            name: 'Face visibility',
            subject: 'a face should be visible',
            sentence: 'having its {face} face visible',
            parameters: { face },
            type: 'boolean',
            value: { type: 'boolean', label: 'Visible?' },
            get: 'isFaceVisible',
            set: 'setFaceVisibility',
          },
        },
      },
      { ...makeTurnSection('Rotation angle'), isHidden: true },
      {
        group: 'Face',
        icon,
        actions: {
          SetFaceResource: {
            name: 'Face image',
            help: 'Change the image of the face.',
            sentence: 'Change the image of {face} face of {object} to {image}',
            parameters: { face, image: { type: 'imageResource', label: 'Image' } },
            call: 'setFaceResourceName',
          },
        },
      },
    ],
    { lead: { object: { type: 'object', label: '3D cube', extraInfo: 'Cube3DObject' } } },
  );
  // The lead applies to a whole call, and this one labels its object "3D Cube" instead of "3D
  // cube", hence the separate call.
  declareSections(
    object,
    vn,
    translate,
    [
      {
        group: 'Effects',
        icon: 'res/actions/color24.png',
        smallIcon: 'res/actions/color.png',
        actions: {
          SetTint: {
            name: 'Tint color',
            help: 'Change the tint of the cube.',
            sentence: 'Change the tint of {object} to {tint}',
            parameters: { tint: color('Tint') },
            call: 'setColor',
          },
        },
      },
    ],
    { lead: { object: { type: 'object', label: '3D Cube', extraInfo: 'Cube3DObject' } } },
  );
}
