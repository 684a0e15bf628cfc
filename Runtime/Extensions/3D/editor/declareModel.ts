import type { CoreLibrary } from '@core/initialize';
import type { PlatformExtension } from '@core/library';
import { declareSections } from '@core/tables/declareSections';
import { number } from '@core/tables/parameters';
import type { Section } from '@core/tables/sections';
import type { Translate } from '../../JsExtension';
import { folder, hide, makeTurnSection, olderPlaceSections } from './sharedRows';

const group = 'Animations and images';
const icon = 'res/actions/animation24.png';
const smallIcon = 'res/actions/animation.png';
const conditionIcons = {
  icon: 'res/conditions/animation24.png',
  smallIcon: 'res/conditions/animation.png',
};

/** The 3D capability and the animation capability offer the same now. */
const olderAnimationSections: readonly Section[] = hide([
  {
    group,
    icon,
    values: {
      Animation: {
        name: 'Animation (by number)',
        subject: 'the number of the animation played by the object (the number from the animations list)',
        sentence: 'the number of the animation',
        isSimple: true,
        get: 'getAnimationIndex',
        set: 'setAnimationIndex',
      },
      AnimationName: {
        name: 'Animation (by name)',
        subject: 'the animation played by the object',
        sentence: 'the animation',
        type: 'string',
        value: { type: 'objectAnimationName', label: 'Animation name' },
        isAdvanced: true,
        get: 'getAnimationName',
        set: 'setAnimationName',
      },
    },
  },
  {
    group,
    icon,
    smallIcon,
    isUnscoped: true,
    actions: {
      PauseAnimation: {
        name: 'Pause the animation',
        help: 'Pause the animation of the object',
        sentence: 'Pause the animation of {object}',
        isSimple: true,
        call: 'pauseAnimation',
      },
      ResumeAnimation: {
        name: 'Resume the animation',
        help: 'Resume the animation of the object',
        sentence: 'Resume the animation of {object}',
        isSimple: true,
        call: 'resumeAnimation',
      },
    },
  },
  {
    group,
    icon,
    values: {
      AnimationSpeedScale: {
        name: 'Animation speed scale',
        subject: 'the animation speed scale (1 = the default speed, >1 = faster and <1 = slower)',
        sentence: 'the animation speed scale',
        value: { type: 'number', label: 'Speed scale' },
        isSimple: true,
        get: 'getAnimationSpeedScale',
        set: 'setAnimationSpeedScale',
      },
    },
  },
  {
    group,
    ...conditionIcons,
    isUnscoped: true,
    conditions: {
      IsAnimationPaused: {
        name: 'Animation paused',
        help: 'Check if the animation of an object is paused.',
        sentence: 'The animation of {object} is paused',
        isSimple: true,
        call: 'isAnimationPaused',
      },
      HasAnimationEnded: {
        name: 'Animation finished',
        help: 'Check if the animation has been played to its end. A looping animation never ends.',
        sentence: 'The animation of {object} is finished',
        isSimple: true,
        call: 'hasAnimationEnded',
      },
    },
  },
]);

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

  declareSections(
    object,
    vn,
    translate,
    [
      ...olderPlaceSections,
      {
        group: 'Size',
        icon: 'res/actions/scaleHeight24_black.png',
        values: {
          Height: {
            name: 'Height',
            subject: 'the height',
            isHidden: true,
            get: 'getHeight',
            set: 'setHeight',
          },
        },
      },
      { ...makeTurnSection(), isHidden: true },
      ...olderAnimationSections,
      {
        group,
        ...conditionIcons,
        actions: {
          SetCrossfadeDuration: {
            name: 'Set crossfade duration',
            help: 'Set the crossfade duration when switching to a new animation.',
            sentence: 'Set crossfade duration of {object} to {crossfadeDuration} seconds',
            parameters: { crossfadeDuration: number('Crossfade duration (in seconds)') },
            call: 'setCrossfadeDuration',
          },
        },
      },
    ],
    { lead: { object: { type: 'object', label: '3D model', extraInfo: 'Model3DObject' } } },
  );
}
