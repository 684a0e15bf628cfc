import type { CoreLibrary } from '@core/initialize';
import type { PlatformExtension } from '@core/library';
import { declareInstructions, type InstructionRow } from '@core/tables/instructionTable';
import type { Translate } from '../../JsExtension';
import { folder, olderPlaceRows, olderTurnRows } from './sharedRows';

const group = 'Animations and images';
const icon = 'res/actions/animation24.png';
const smallIcon = 'res/actions/animation.png';
const conditionIcons = {
  icon: 'res/conditions/animation24.png',
  smallIcon: 'res/conditions/animation.png',
};

/** The 3D capability and the animation capability offer the same now. */
const olderAnimationRows: readonly InstructionRow[] = [
  {
    kind: 'value',
    name: 'Animation',
    fullName: 'Animation (by number)',
    description: 'the number of the animation played by the object (the number from the animations list)',
    sentence: 'the number of the animation',
    group,
    icon,
    operand: { type: 'number' },
    call: 'setAnimationIndex',
    getter: 'getAnimationIndex',
    level: 'simple',
  },
  {
    kind: 'value',
    name: 'AnimationName',
    fullName: 'Animation (by name)',
    description: 'the animation played by the object',
    sentence: 'the animation',
    group,
    icon,
    operand: { type: 'string', parameterType: 'objectAnimationName', label: 'Animation name' },
    call: 'setAnimationName',
    getter: 'getAnimationName',
    level: 'advanced',
  },
  {
    kind: 'action',
    name: 'PauseAnimation',
    fullName: 'Pause the animation',
    description: 'Pause the animation of the object',
    sentence: 'Pause the animation of _PARAM0_',
    group,
    icon,
    smallIcon,
    call: 'pauseAnimation',
    level: 'simple',
  },
  {
    kind: 'action',
    name: 'ResumeAnimation',
    fullName: 'Resume the animation',
    description: 'Resume the animation of the object',
    sentence: 'Resume the animation of _PARAM0_',
    group,
    icon,
    smallIcon,
    call: 'resumeAnimation',
    level: 'simple',
  },
  {
    kind: 'value',
    name: 'AnimationSpeedScale',
    fullName: 'Animation speed scale',
    description: 'the animation speed scale (1 = the default speed, >1 = faster and <1 = slower)',
    sentence: 'the animation speed scale',
    group,
    icon,
    operand: { type: 'number', label: 'Speed scale' },
    call: 'setAnimationSpeedScale',
    getter: 'getAnimationSpeedScale',
    level: 'simple',
  },
  {
    kind: 'condition',
    name: 'IsAnimationPaused',
    fullName: 'Animation paused',
    description: 'Check if the animation of an object is paused.',
    sentence: 'The animation of _PARAM0_ is paused',
    group,
    ...conditionIcons,
    call: 'isAnimationPaused',
    level: 'simple',
  },
  {
    kind: 'condition',
    name: 'HasAnimationEnded',
    fullName: 'Animation finished',
    description: 'Check if the animation has been played to its end. A looping animation never ends.',
    sentence: 'The animation of _PARAM0_ is finished',
    group,
    ...conditionIcons,
    call: 'hasAnimationEnded',
    level: 'simple',
  },
];

export function declareModel(extension: PlatformExtension, vn: CoreLibrary, translate: Translate): void {
  const object = extension
    .addObject(
      'Model3DObject',
      translate('3D Model'),
      translate('An animated 3D model, useful for most elements of a 3D game.'),
      'JsPlatform/Extensions/3d_model.svg',
      new vn.Model3DObjectConfiguration(),
    )
    .setCategory('General')
    .setHelpPath('/objects/3d-model')
    .addDefaultBehavior('ResizableCapability::ResizableBehavior')
    .addDefaultBehavior('ScalableCapability::ScalableBehavior')
    .addDefaultBehavior('FlippableCapability::FlippableBehavior')
    .addDefaultBehavior('AnimatableCapability::AnimatableBehavior')
    .addDefaultBehavior('Scene3D::Base3DBehavior')
    .markAsRenderedIn3D()
    .setIncludeFile(`${folder}/A_RuntimeObject3D`)
    .addIncludeFile(`${folder}/A_RuntimeObject3DRenderer`)
    .addIncludeFile(`${folder}/Model3DRuntimeObject`)
    .addIncludeFile(`${folder}/Model3DRuntimeObject3DRenderer`);

  declareInstructions(object, vn, translate, {
    before: [{ type: 'object', label: '3D model', extraInfo: 'Model3DObject' }],
    rows: [
      ...olderPlaceRows,
      {
        kind: 'value',
        name: 'Height',
        fullName: 'Height',
        description: 'the height',
        sentence: 'the height',
        group: 'Size',
        icon: 'res/actions/scaleHeight24_black.png',
        operand: { type: 'number' },
        call: 'setHeight',
        getter: 'getHeight',
        isHidden: true,
      },
      ...olderTurnRows(),
      ...olderAnimationRows.map((row) => ({ ...row, isHidden: true })),
      {
        kind: 'scopedAction',
        name: 'SetCrossfadeDuration',
        fullName: 'Set crossfade duration',
        description: 'Set the crossfade duration when switching to a new animation.',
        sentence: 'Set crossfade duration of _PARAM0_ to _PARAM1_ seconds',
        group,
        ...conditionIcons,
        parameters: [{ type: 'number', label: 'Crossfade duration (in seconds)' }],
        call: 'setCrossfadeDuration',
      },
    ],
  });
}
