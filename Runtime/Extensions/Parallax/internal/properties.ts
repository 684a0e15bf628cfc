import type { PropertyRow } from '@core/tables/propertyTable';

export const parallaxProperties = [
  {
    name: 'depthX',
    type: 'number',
    value: 0.5,
    label: 'Depth (0 = stays on screen like the sky, 1 = moves with the level)',
    description: '0.1 for far mountains, 0.3 for hills, 0.6 for near trees.',
  },
  {
    name: 'depthY',
    type: 'number',
    value: 0.5,
    label: 'Vertical depth (0 = stays on screen, 1 = moves with the level)',
  },
  {
    name: 'repeatX',
    type: 'boolean',
    value: true,
    label: 'Repeat horizontally to fill the screen (Tiled Sprite)',
  },
  {
    name: 'repeatY',
    type: 'boolean',
    value: false,
    label: 'Repeat vertically to fill the screen (Tiled Sprite)',
  },
  {
    name: 'autoScrollX',
    type: 'number',
    value: 0,
    label: 'Auto-scroll speed X (pixels per second, e.g. -20 for clouds)',
    group: 'Auto-scroll',
  },
  {
    name: 'autoScrollY',
    type: 'number',
    value: 0,
    label: 'Auto-scroll speed Y (pixels per second)',
    group: 'Auto-scroll',
  },
  {
    name: 'wrap',
    type: 'boolean',
    value: true,
    label: 'Come back on the other side when leaving the screen (objects that do not repeat)',
    group: 'Auto-scroll',
  },
  {
    name: 'imageScale',
    type: 'number',
    value: 1,
    label: 'Image scale (Tiled Sprite, seen in the game preview)',
    description: 'Draws the repeating image bigger, e.g. 2 for small pixel-art backgrounds.',
    advanced: true,
  },
] as const satisfies PropertyRow[];
