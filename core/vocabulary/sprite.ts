/*
 * Describes the sprite object: its animation frames, its points, its tint and a set of hidden
 * older instructions. General abilities such as resizing, opacity and animation are not spelled
 * out here but listed by name as behaviors. The older instructions are built by two helpers, which
 * fix the help text and mark the result as hidden, and they fill the last section of the exported
 * constant.
 */
import { SpriteObject } from '../model/objects/sprites/SpriteObject';
import type { Action, Condition, Operand } from '../tables/sections';
import type { ExtensionDeclaration } from './declarations';
import { setTint } from './entries';

const animationIcon = 'res/actions/animation24.png';
/**
 * Shared by the older condition and the older action, so that both treat the name as an
 * objectAnimationName and not as free text.
 */
const animationName: Operand = { type: 'objectAnimationName', label: 'Animation name' };

/** Kept for events that were made before all animated objects shared their instructions. */
const olderCondition = (name: string, sentence: string, compares: Operand, call: string): Condition => ({
  name,
  help: 'Compare the animation of an object.',
  sentence,
  compares,
  call,
  isHidden: true,
});
/**
 * The counterpart of olderCondition for changes, hidden for the same reason. It takes the setter
 * before the getter and stores them as call and get: ChangeAnimation ends up with the call
 * 'setAnimationIndex' and the get 'getAnimationIndex'. Both are plain strings, so swapping them
 * would still compile, and the action would then call the method that reads.
 */
const olderAction = (name: string, sentence: string, changes: Operand, set: string, get: string): Action => ({
  name,
  help: 'Change the animation of an object.',
  sentence,
  changes,
  call: set,
  get,
  isHidden: true,
});

/**
 * Two sections carry the group name 'Animations and images'. The first holds the frame entries;
 * the second is unscoped and holds just the hidden older ones, so new entries belong in the first.
 * Frames count from 0, while getAnimationFrameCount returns how many there are: an animation with
 * 4 images has the frames 0 to 3, so the last one is the count minus 1. PointX and PointY return
 * positions on the scene, not inside the picture.
 */
export const sprite: ExtensionDeclaration = {
  name: 'Sprite',
  fullName: 'Sprite',
  help: 'Animated pictures: characters, items, backgrounds and most else in a 2D game.',
  category: 'General',
  icon: 'JsPlatform/Extensions/sprite.svg',
  helpPath: '/objects/sprite',
  objects: {
    Sprite: {
      name: 'Sprite',
      help: 'An animated picture, for characters, items and most other things on the scene.',
      icon: 'JsPlatform/Extensions/sprite.svg',
      helpPath: '/objects/sprite',
      assetStoreTag: 'sprite',
      openFullEditorLabel: 'Edit animations',
      behaviors: [
        'ResizableCapability::ResizableBehavior',
        'ScalableCapability::ScalableBehavior',
        'FlippableCapability::FlippableBehavior',
        'OpacityCapability::OpacityBehavior',
        'AnimatableCapability::AnimatableBehavior',
        'EffectCapability::EffectBehavior',
      ],
      // Makes a new SpriteObject on each call, so that sprites need not share one configuration.
      configuration: () => new SpriteObject(),
      sections: [
        {
          group: 'Animations and images',
          icon: animationIcon,
          values: {
            AnimationFrame: {
              name: 'Animation frame',
              subject: 'the image that the animation shows (the first one is 0)',
              sentence: 'the animation frame',
              value: { type: 'number', label: 'Frame number' },
              get: 'getAnimationFrame',
              set: 'setAnimationFrame',
            },
          },
          numbers: {
            AnimationFrameCount: {
              name: 'Number of frames',
              help: 'Return how many images the current animation has.',
              call: 'getAnimationFrameCount',
            },
          },
        },
        {
          group: 'Points',
          icon: 'res/actions/position_black.svg',
          numbers: {
            PointX: {
              name: 'X position of a point',
              help: 'Return the X position of a point of the object, on the scene.',
              parameters: { point: { type: 'objectPointName', label: 'Name of the point' } },
              call: 'getPointX',
            },
            PointY: {
              name: 'Y position of a point',
              help: 'Return the Y position of a point of the object, on the scene.',
              parameters: { point: { type: 'objectPointName', label: 'Name of the point' } },
              call: 'getPointY',
            },
          },
        },
        {
          group: 'Effects',
          icon: 'res/actions/color24.png',
          actions: {
            SetColor: setTint,
          },
        },
        {
          group: 'Animations and images',
          icon: animationIcon,
          isUnscoped: true,
          conditions: {
            Animation: olderCondition(
              'Animation (by number)',
              'the number of the animation',
              { type: 'number' },
              'getAnimationIndex',
            ),
            AnimationName: olderCondition(
              'Animation (by name)',
              'the animation',
              animationName,
              'getAnimationName',
            ),
          },
          actions: {
            ChangeAnimation: olderAction(
              'Animation (by number)',
              'the number of the animation',
              { type: 'number' },
              'setAnimationIndex',
              'getAnimationIndex',
            ),
            ChangeAnimationName: olderAction(
              'Animation (by name)',
              'the animation',
              animationName,
              'setAnimationName',
              'getAnimationName',
            ),
          },
        },
      ],
    },
  },
};
