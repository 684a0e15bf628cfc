import type { InstructionRow } from '@core/tables/instructionTable';

export const icon = 'JsPlatform/Extensions/tile_map.svg';

export const mapFile = { type: 'resource', extraInfo: 'tilemap', fallbackResourceKind: 'json' } as const;
export const tilesetRow = {
  name: 'tilesetJsonFile',
  type: 'resource',
  extraInfo: 'tileset',
  fallbackResourceKind: 'json',
  label: 'Tileset JSON file (optional)',
} as const;
export const classFilterRow = {
  name: 'collisionMaskTag',
  type: 'string',
  label: 'Class filter',
  description: 'Only the tiles with the given class (set in Tiled 1.9+) will have hitboxes created.',
} as const;

export const tilesetFileTexts = {
  condition: {
    name: 'TilesetJsonFile',
    fullName: 'Tileset JSON file',
    description: 'Check the tileset JSON file being used.',
    sentence: 'The tileset JSON file of _PARAM0_ is _PARAM1_',
    call: 'isTilesetJsonFile',
  },
  action: {
    name: 'SetTilesetJsonFile',
    fullName: 'Tileset JSON file',
    description:
      'Set the JSON file with the tileset data (sometimes that is embedded in the Tilemap, so not needed)',
    sentence: 'Set the tileset JSON file of _PARAM0_ to _PARAM1_',
    call: 'setTilesetJsonFile',
  },
};

/** For older games: the capabilities of the objects offer these now. */
export function olderSizeRows(actionKind: 'action' | 'scopedAction'): InstructionRow[] {
  const common = { group: 'Size', level: 'advanced', isHidden: true } as const;
  const scale = { type: 'number', label: 'Scale (1 by default)' } as const;
  const sides = [
    ['X', 'Width'],
    ['Y', 'Height'],
  ] as const;
  return [
    {
      ...common,
      kind: actionKind,
      name: 'Scale',
      fullName: 'Scale',
      description: 'Modify the scale of the specified object.',
      sentence: 'the scale',
      icon: 'res/actions/scale24_black.png',
      smallIcon: 'res/actions/scale_black.png',
      operand: scale,
      call: 'setScale',
      getter: 'getScale',
    },
    ...sides.map(
      ([axis, side]): InstructionRow => ({
        ...common,
        kind: 'value',
        name: `Scale${axis}`,
        fullName: `Scale on ${axis} axis`,
        description: `the ${side.toLowerCase()}'s scale of an object`,
        sentence: `the ${side.toLowerCase()}'s scale`,
        icon: `res/actions/scale${side}24_black.png`,
        operand: scale,
        call: `setScale${axis}`,
        getter: `getScale${axis}`,
      }),
    ),
    ...sides.map(
      ([, side]): InstructionRow => ({
        ...common,
        kind: actionKind,
        name: side,
        fullName: side,
        description: `Change the ${side.toLowerCase()} of an object.`,
        sentence: `the ${side.toLowerCase()}`,
        icon: `res/actions/scale${side}24_black.png`,
        smallIcon: `res/actions/scale${side}_black.png`,
        operand: { type: 'number' },
        call: `set${side}`,
        getter: `get${side}`,
      }),
    ),
  ];
}
