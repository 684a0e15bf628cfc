/*
 * Plain data for the event and property tables of tile map objects: the icon, the rows for their
 * files and class filter, the entries for a tileset file, and size sections for older games. The
 * strings under `get`, `set` and `call` must match the names of methods on the objects. Words in
 * braces within a sentence stand for the object or for a parameter by its key.
 */
import type { Parameters } from '@core/tables/parameters';
import type { Section } from '@core/tables/sections';

export const icon = 'JsPlatform/Extensions/tile_map.svg';

/**
 * `as const` keeps words such as 'resource' as literal types; without it they would widen to
 * `string`.
 */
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

/**
 * The default of `makeTilesetFileEntries`. Parameters passed in its place need the key `tileset`
 * too, since both sentences contain `{tileset}`.
 */
const tileset: Parameters = { tileset: { type: 'jsonResource', label: 'Tileset JSON file' } };
/** The condition and the action of the tileset's file. */
export const makeTilesetFileEntries = (parameters = tileset) => ({
  conditions: {
    TilesetJsonFile: {
      name: 'Tileset JSON file',
      help: 'Check the tileset JSON file being used.',
      sentence: 'The tileset JSON file of {object} is {tileset}',
      parameters,
      call: 'isTilesetJsonFile',
    },
  },
  actions: {
    SetTilesetJsonFile: {
      name: 'Tileset JSON file',
      help: 'Set the JSON file with the tileset data (sometimes that is embedded in the Tilemap, so not needed)',
      sentence: 'Set the tileset JSON file of {object} to {tileset}',
      parameters,
      call: 'setTilesetJsonFile',
    },
  },
});

const scale = { type: 'number', label: 'Scale (1 by default)' };
/**
 * The caller has to pair axis and side, as the types would accept 'X' with 'Height'. 'X' and
 * 'Width' give the key `ScaleX`, the method `getScaleX` and the icon `scaleWidth24_black.png`.
 */
const makeScaleSection = (axis: 'X' | 'Y', side: 'Width' | 'Height'): Section => ({
  group: 'Size',
  icon: `res/actions/scale${side}24_black.png`,
  isHidden: true,
  values: {
    [`Scale${axis}`]: {
      name: `Scale on ${axis} axis`,
      subject: `the ${side.toLowerCase()}'s scale of an object`,
      sentence: `the ${side.toLowerCase()}'s scale`,
      value: scale,
      isAdvanced: true,
      get: `getScale${axis}`,
      set: `setScale${axis}`,
    },
  },
});
/**
 * 'Width' gives the key `Width`, the methods `getWidth` and `setWidth`, and the sentence "the
 * width".
 */
const makeSizeSection = (side: 'Width' | 'Height'): Section => ({
  group: 'Size',
  icon: `res/actions/scale${side}24_black.png`,
  smallIcon: `res/actions/scale${side}_black.png`,
  isHidden: true,
  actions: {
    [side]: {
      name: side,
      help: `Change the ${side.toLowerCase()} of an object.`,
      sentence: `the ${side.toLowerCase()}`,
      changes: { type: 'number' },
      isAdvanced: true,
      get: `get${side}`,
      call: `set${side}`,
    },
  },
});

/** For older games: the capabilities of the objects offer these now. */
export const olderSizeSections: readonly Section[] = [
  {
    group: 'Size',
    icon: 'res/actions/scale24_black.png',
    smallIcon: 'res/actions/scale_black.png',
    isHidden: true,
    actions: {
      Scale: {
        name: 'Scale',
        help: 'Modify the scale of the specified object.',
        sentence: 'the scale',
        changes: scale,
        isAdvanced: true,
        get: 'getScale',
        call: 'setScale',
      },
    },
  },
  makeScaleSection('X', 'Width'),
  makeScaleSection('Y', 'Height'),
  makeSizeSection('Width'),
  makeSizeSection('Height'),
];
