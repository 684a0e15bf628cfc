import { declareSections } from '@core/tables/declareSections';
import { declareBehavior, makeExtension } from '@core/tables/extensionTable';
import { expression } from '@core/tables/parameters';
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
  declareSections(
    extension,
    vn,
    translate,
    [
      {
        icon: largeIcon,
        tools: 'tween',
        context: 'none',
        numbers: {
          Ease: {
            name: 'Ease',
            help: 'Tween between 2 values according to an easing function.',
            parameters: {
              easing,
              from,
              to,
              weighting: { ...expression('Weighting'), longDescription: 'From 0 to 1.' },
            },
            call: 'ease',
          },
        },
      },
    ],
    { includeFiles: [managerFile] },
  );
  declareSections(extension, vn, translate, sceneInstructions, {
    includeFiles: [managerFile, 'Extensions/TweenBehavior/tweentools'],
  });
  declareBehavior(extension, vn, translate, {
    name: 'TweenBehavior',
    fullName: 'Tween',
    defaultName: 'Tween',
    description: 'Smoothly animate position, angle, scale and other properties of objects.',
    icon: largeIcon,
    includeFiles: [managerFile, 'Extensions/TweenBehavior/tweenruntimebehavior'],
    sections: objectInstructions,
  });
  return extension;
};

export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = () => [];
