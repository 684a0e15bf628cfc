import { declareBehavior, makeExtension } from '@core/tables/extensionTable';
import type { InstructionRow } from '@core/tables/instructionTable';
import type { JsExtension } from '../JsExtension';
import { parallaxProperties } from './internal/properties';

const icon = 'res/actions/camera24.png';
const place = { group: 'Parallax background', icon };

const instructions: InstructionRow[] = [
  {
    kind: 'scopedAction',
    name: 'SetDepth',
    fullName: 'Parallax depth',
    description: 'Change how much the object moves with the camera.',
    sentence: 'Set the depth of _PARAM0_ to _PARAM2_ (vertical: _PARAM3_)',
    ...place,
    parameters: [
      { type: 'expression', label: 'Depth (0 = stays on screen, 1 = moves with the level)' },
      { type: 'expression', label: 'Vertical depth' },
    ],
    call: 'setDepth',
  },
  {
    kind: 'scopedAction',
    name: 'SetAutoScroll',
    fullName: 'Auto-scroll speed',
    description: 'Make the object scroll by itself (clouds, title screens).',
    sentence: 'Set the auto-scroll of _PARAM0_ to _PARAM2_;_PARAM3_ px/s',
    ...place,
    parameters: [
      { type: 'expression', label: 'Speed X (pixels per second)' },
      { type: 'expression', label: 'Speed Y (pixels per second)' },
    ],
    call: 'setAutoScroll',
  },
  {
    kind: 'scopedAction',
    name: 'SetImageScale',
    fullName: 'Image scale',
    description: 'Draw the repeating image of a Tiled Sprite bigger or smaller.',
    sentence: 'Set the image scale of _PARAM0_ to _PARAM2_',
    ...place,
    parameters: [{ type: 'expression', label: 'Scale (1 = original size)' }],
    call: 'setImageScale',
  },
  {
    kind: 'scopedAction',
    name: 'SetBasePosition',
    fullName: 'Parallax position',
    description:
      'Move the object: the position is where it is seen from the default camera (as in the scene editor). Use it instead of "Change the position", which is overwritten every frame.',
    sentence: 'Set the parallax position of _PARAM0_ to _PARAM2_;_PARAM3_',
    ...place,
    parameters: [
      { type: 'expression', label: 'X' },
      { type: 'expression', label: 'Y' },
    ],
    call: 'setBasePosition',
  },
  {
    kind: 'number',
    name: 'DepthX',
    fullName: 'Parallax depth',
    description: 'Parallax depth',
    ...place,
    call: 'getDepthX',
  },
  {
    kind: 'number',
    name: 'DepthY',
    fullName: 'Parallax vertical depth',
    description: 'Parallax vertical depth',
    ...place,
    call: 'getDepthY',
  },
  {
    kind: 'number',
    name: 'AutoScrollX',
    fullName: 'Auto-scroll speed X',
    description: 'Auto-scroll speed X',
    ...place,
    call: 'getAutoScrollX',
  },
  {
    kind: 'number',
    name: 'AutoScrollY',
    fullName: 'Auto-scroll speed Y',
    description: 'Auto-scroll speed Y',
    ...place,
    call: 'getAutoScrollY',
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
    instructions,
  });
  return extension;
};

export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = () => [];
