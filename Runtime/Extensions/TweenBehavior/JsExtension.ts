import { declareBehavior, makeExtension } from '@core/tables/extensionTable';
import { declareInstructions } from '@core/tables/instructionTable';
import type { JsExtension } from '../JsExtension';
import { objectInstructions } from './editor/objectInstructions';
import { sceneInstructions } from './editor/sceneInstructions';
import { easing, from, largeIcon, to } from './editor/sharedRows';

const managerFile = 'Extensions/TweenBehavior/TweenManager';

export const createExtension: JsExtension['createExtension'] = (translate, vn) => {
  const extension = makeExtension(vn, translate, {
    name: 'Tween',
    fullName: 'Tweening',
    description:
      'Smoothly animate object properties over time — such as position, rotation scale, opacity, and more — as well as variables. Ideal for creating fluid transitions and UI animations. While you can use tweens to move objects, other behaviors (like platform, physics, ellipse movement...) or forces are often better suited for dynamic movement. Tween is best used for animating UI elements, static objects that need to move from one point to another, or other values like variables.',
    shortDescription:
      'Smoothly animate position, scale, rotation, opacity, color, variables over time. Easing functions.',
    author: 'The Kelvaro team',
    license: 'Open source (MIT License)',
    category: 'Visual effect',
    helpPath: '/behaviors/tween',
    tags: 'tween, interpolation, smooth',
    groupIcon: largeIcon,
  });
  declareInstructions(extension, vn, translate, {
    includeFile: managerFile,
    rows: [
      {
        kind: 'number',
        name: 'Ease',
        fullName: 'Ease',
        description: 'Tween between 2 values according to an easing function.',
        icon: largeIcon,
        parameters: [
          easing,
          from,
          to,
          { type: 'expression', label: 'Weighting', longDescription: 'From 0 to 1.' },
        ],
        call: 'vnrt.evtTools.tween.ease',
      },
    ],
  });
  declareInstructions(extension, vn, translate, {
    before: [{ type: 'currentScene' }],
    includeFile: [managerFile, 'Extensions/TweenBehavior/tweentools'],
    rows: sceneInstructions,
  });
  declareBehavior(extension, vn, translate, {
    name: 'TweenBehavior',
    fullName: 'Tween',
    defaultName: 'Tween',
    description: 'Smoothly animate position, angle, scale and other properties of objects.',
    icon: largeIcon,
    includeFiles: [managerFile, 'Extensions/TweenBehavior/tweenruntimebehavior'],
    instructions: objectInstructions,
  });
  return extension;
};

export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = () => [];
