import { declareBehavior, makeExtension } from '@core/tables/extensionTable';
import { expression } from '@core/tables/parameters';
import type { Section } from '@core/tables/sections';
import type { JsExtension } from '../JsExtension';
import { parallaxProperties } from './internal/properties';

const icon = 'res/actions/camera24.png';
const place = { group: 'Parallax background', icon };

const instructions: Section[] = [
  {
    ...place,
    actions: {
      SetDepth: {
        name: 'Parallax depth',
        help: 'Change how much the object moves with the camera.',
        sentence: 'Set the depth of {object} to {depth} (vertical: {verticalDepth})',
        parameters: {
          depth: expression('Depth (0 = stays on screen, 1 = moves with the level)'),
          verticalDepth: expression('Vertical depth'),
        },
        call: 'setDepth',
      },
      SetAutoScroll: {
        name: 'Auto-scroll speed',
        help: 'Make the object scroll by itself (clouds, title screens).',
        sentence: 'Set the auto-scroll of {object} to {speedX};{speedY} px/s',
        parameters: {
          speedX: expression('Speed X (pixels per second)'),
          speedY: expression('Speed Y (pixels per second)'),
        },
        call: 'setAutoScroll',
      },
      SetImageScale: {
        name: 'Image scale',
        help: 'Draw the repeating image of a Tiled Sprite bigger or smaller.',
        sentence: 'Set the image scale of {object} to {scale}',
        parameters: { scale: expression('Scale (1 = original size)') },
        call: 'setImageScale',
      },
      SetBasePosition: {
        name: 'Parallax position',
        help: 'Move the object: the position is where it is seen from the default camera (as in the scene editor). Use it instead of "Change the position", which is overwritten every frame.',
        sentence: 'Set the parallax position of {object} to {x};{y}',
        parameters: { x: expression('X'), y: expression('Y') },
        call: 'setBasePosition',
      },
    },
    numbers: {
      DepthX: { name: 'Parallax depth', help: 'Parallax depth', call: 'getDepthX' },
      DepthY: { name: 'Parallax vertical depth', help: 'Parallax vertical depth', call: 'getDepthY' },
      AutoScrollX: { name: 'Auto-scroll speed X', help: 'Auto-scroll speed X', call: 'getAutoScrollX' },
      AutoScrollY: { name: 'Auto-scroll speed Y', help: 'Auto-scroll speed Y', call: 'getAutoScrollY' },
    },
  },
];

export const createExtension: JsExtension['createExtension'] = (translate, vn) => {
  const extension = makeExtension(vn, translate, {
    name: 'Parallax',
    fullName: 'Parallax background',
    description:
      'Backgrounds with depth: far mountains move slowly, near trees move faster, the sky stays still. Put a Tiled Sprite (or any object) on the scene, add the "Parallax" behavior and choose its depth. Repeating images fill the whole screen wherever the camera goes, and can scroll by themselves (clouds, title screens).',
    shortDescription: 'Depth layers for backgrounds, repeating images, auto-scroll.',
    author: 'Game Engine',
    license: 'MIT',
    category: 'Visual effect',
    dimension: '2D',
    groupIcon: icon,
  });
  declareBehavior(extension, vn, translate, {
    name: 'Parallax',
    fullName: 'Parallax',
    description:
      'Moves the object slower than the level when the camera moves, for backgrounds with depth. Tiled Sprites can repeat to always fill the screen and scroll by themselves.',
    icon,
    includeFiles: ['Extensions/Parallax/parallaxruntimebehavior'],
    properties: parallaxProperties,
    sections: instructions,
  });
  return extension;
};

export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = () => [];
