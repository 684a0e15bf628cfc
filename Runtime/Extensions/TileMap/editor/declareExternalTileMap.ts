/*
 * Adds the object that draws Tiled and LDtk maps to the extension, with its properties,
 * conditions, actions and expressions. The tables are built when the module loads, and
 * makeNumberSection writes those sections that differ just in names and texts. When called,
 * declareExternalTileMap creates the object from the content and the rows, attaches the tile map
 * behavior, then adds property groups, capabilities, scripts and sections to it. Names given as
 * strings tie the tables to methods and to other declarations, so renaming one means searching for
 * the text.
 */
import type { CoreLibrary } from '@core/initialize';
import type { PlatformExtension } from '@core/library';
import { declareSections } from '@core/tables/declareSections';
import { makeObjectImplementation, type ObjectPropertyRow } from '@core/tables/objectTable';
import type { Parameters } from '@core/tables/parameters';
import type { Section } from '@core/tables/sections';
import { addCapabilities, addScripts, orderPropertyGroups } from '../../editor/declareObject';
import type { Translate } from '../../JsExtension';
import type { TileMapContent } from '../internal/TileMapDrawing';
import {
  classFilterRow,
  icon,
  makeTilesetFileEntries,
  mapFile,
  olderSizeSections,
  tilesetRow,
} from './sharedRows';

/**
 * The keys are the names that the property rows refer to. A displayMode has to be one of the three
 * values in the choices of its row, and both indexes start from 0.
 */
const content: TileMapContent = {
  tilemapJsonFile: '',
  tilesetJsonFile: '',
  tilemapAtlasImage: '',
  displayMode: 'visible',
  layerIndex: 0,
  levelIndex: 0,
  animationSpeedScale: 1,
  animationFps: 4,
  collisionMaskTag: '',
  isCollisionMaskEnabled: true,
};

/**
 * Rows of a group stand together, and the groups first appear in this order: LDtk or Tiled, Tiled
 * only, Appearance, Animation, Collision. The same array is passed to orderPropertyGroups below.
 * Where a shared row is spread, the group and description after it take precedence over its own.
 */
const properties: ObjectPropertyRow[] = [
  {
    ...mapFile,
    name: 'tilemapJsonFile',
    label: 'Tilemap file (Tiled or LDtk)',
    description: 'This is the file that was saved or exported from Tiled or LDtk.',
    group: 'LDtk or Tiled',
  },
  {
    ...tilesetRow,
    description:
      "Optional: specify this if you've saved the tileset in a different file as the Tiled tilemap.",
    group: 'Tiled only',
  },
  {
    name: 'tilemapAtlasImage',
    type: 'resource',
    extraInfo: 'image',
    label: 'Atlas image',
    description: 'The Atlas image containing the tileset.',
    group: 'Tiled only',
  },
  {
    name: 'displayMode',
    type: 'choice',
    label: 'Display mode',
    choices: [
      ['visible', 'Visible layers'],
      ['all', 'All layers'],
      ['index', 'Only the layer with the specified index'],
    ],
    group: 'Appearance',
  },
  {
    name: 'layerIndex',
    type: 'number',
    label: 'Layer index to display',
    description: 'If "index" is selected as the display mode, this is the index of the layer to display.',
    group: 'Appearance',
  },
  {
    name: 'levelIndex',
    type: 'number',
    label: 'Level index to display',
    description: 'Select which level to render via its index (LDtk)',
    group: 'Appearance',
  },
  {
    name: 'animationSpeedScale',
    type: 'number',
    fallback: 1,
    label: 'Animation speed scale',
    group: 'Animation',
  },
  { name: 'animationFps', type: 'number', fallback: 4, label: 'Animation FPS', group: 'Animation' },
  { ...classFilterRow, group: 'Collision' },
  { name: 'isCollisionMaskEnabled', type: 'boolean', label: 'Enable collision', group: 'Collision' },
];

/**
 * Used by both the condition and the action for the file. The resource type is tilemapResource,
 * where the collision mask has jsonResource, as this object takes LDtk files as well as Tiled
 * ones.
 */
const map: Parameters = { map: { type: 'tilemapResource', label: 'Tilemap file (Tiled or LDtk)' } };
/**
 * The argument replaces the parameter that the collision mask gets by calling this without one.
 * The conditions and actions that come back are spread into the first section.
 */
const tileset = makeTilesetFileEntries({
  tileset: { type: 'tilesetResource', label: 'Tileset JSON file' },
});
/**
 * The extraInfo is a JSON array inside a string, so its inner quotes are needed. It repeats the
 * values of the displayMode choices above: a new mode has to be added in both places, or events
 * and properties would offer different ones.
 */
const mode: Parameters = {
  mode: { type: 'stringWithSelector', label: 'Display mode', extraInfo: '["visible", "all", "index"]' },
};

/** A condition, an action and an expression, each with a description of its own. */
function makeNumberSection(
  type: string,
  property: string,
  { name, sentence }: { name: string; sentence: string },
  [compare, change, read]: [string, string, string],
  [comparedLabel, changedLabel]: string[] = [],
): Section {
  // The name in events and the name of the methods may differ. With type LayerIndex and property
  // DisplayedLayerIndex, the condition and the expression are both LayerIndex and call
  // getDisplayedLayerIndex, while the action is SetLayerIndex and calls setDisplayedLayerIndex.
  const get = `get${property}`;
  // The action takes the getter as well as the setter, since a change can build on the current
  // value, such as adding 1 to it. When the last argument is left out, as for the layer index,
  // both labels are undefined.
  return {
    icon,
    isUnscoped: true,
    conditions: {
      [type]: {
        name,
        help: compare,
        sentence,
        compares: { type: 'number', label: comparedLabel },
        call: get,
      },
    },
    actions: {
      [`Set${type}`]: {
        name,
        help: change,
        sentence,
        changes: { type: 'number', label: changedLabel },
        get,
        call: `set${property}`,
      },
    },
    numbers: { [type]: { name, help: read, call: get } },
  };
}

/**
 * LevelIndex is written by hand because it has a getter and no setter, so makeNumberSection would
 * declare an action for it that calls a method not named here. It is also the one section without
 * isUnscoped. The older size sections are copied before that flag is set, because the collision
 * mask uses the same objects without it. In the first section, the spreads put the tileset entries
 * between those of the file and of the display mode.
 */
const sections: Section[] = [
  {
    icon,
    isUnscoped: true,
    conditions: {
      TilemapJsonFile: {
        name: 'Tilemap file (Tiled or LDtk)',
        help: 'Check the tilemap file (Tiled or LDtk) being used.',
        sentence: 'The tilemap file of {object} is {map}',
        parameters: map,
        call: 'isTilemapJsonFile',
      },
      ...tileset.conditions,
      DisplayMode: {
        name: 'Display mode',
        help: 'Compare the value of the display mode.',
        sentence: 'The display mode of {object} is {mode}',
        parameters: mode,
        call: 'isDisplayMode',
      },
    },
    actions: {
      SetTilemapJsonFile: {
        name: 'Tilemap file (Tiled or LDtk)',
        help: 'Set the Tiled or LDtk file containing the Tilemap data to display. This is usually the main file exported from Tiled/LDtk.',
        sentence: 'Set the tilemap file of {object} to {map}',
        parameters: map,
        call: 'setTilemapJsonFile',
      },
      ...tileset.actions,
      SetDisplayMode: {
        name: 'Display mode',
        help: 'Set the display mode',
        sentence: 'Set the display mode of {object} to {mode}',
        parameters: mode,
        call: 'setDisplayMode',
      },
    },
  },
  makeNumberSection(
    'LayerIndex',
    'DisplayedLayerIndex',
    { name: 'Layer index', sentence: 'the layer index' },
    [
      'Compare the value of the layer index.',
      'Set the layer index of the Tilemap.',
      'Get the layer index being displayed',
    ],
  ),
  {
    icon,
    values: {
      LevelIndex: {
        name: 'Level index',
        subject: 'the level index being displayed.',
        sentence: 'the level index',
        get: 'getLevelIndex',
      },
    },
  },
  makeNumberSection(
    'AnimationSpeedScale',
    'AnimationSpeedScale',
    { name: 'Animation speed scale', sentence: 'the animation speed scale' },
    [
      'Compare the animation speed scale.',
      'Set the animation speed scale of the Tilemap.',
      'Get the Animation speed scale',
    ],
    ['Speed scale to compare to (1 by default)', 'Speed scale (1 by default)'],
  ),
  makeNumberSection(
    'AnimationFps',
    'AnimationFps',
    { name: 'Animation speed (FPS)', sentence: 'the animation speed (FPS)' },
    [
      'Compare the animation speed.',
      'Set the animation speed of the Tilemap.',
      'Get the animation speed (in frames per second)',
    ],
    ['Animation speed to compare to (in frames per second)', 'Animation speed (in frames per second)'],
  ),
  ...olderSizeSections.map((section) => ({ ...section, isUnscoped: true })),
];

export function declareExternalTileMap(
  extension: PlatformExtension,
  vn: CoreLibrary,
  translate: Translate,
): void {
  // The default behavior is named by extension and behavior: its second half has to match the name
  // that declareTileMapBehavior registers.
  const object = extension
    .addObject(
      'TileMap',
      translate('External Tilemap (Tiled/LDtk)'),
      translate('Tilemap imported from external editors like LDtk or Tiled.'),
      icon,
      makeObjectImplementation(vn, translate, { content, rows: properties }),
    )
    .setCategory('Advanced')
    .addDefaultBehavior('TileMap::TileMapBehavior');
  // The grouping is read from the rows again, so this has to get the same array as the
  // implementation above.
  orderPropertyGroups(object, translate, properties);
  // Opacity is included because this object is drawn in the game, unlike the collision mask.
  addCapabilities(object, 'Resizable', 'Scalable', 'Opacity');
  // AbstractTileMapRuntimeObject is also in the list of the behavior, and the renderer script is
  // shared with the painted tile map. Renaming one of these scripts therefore concerns several
  // declarations.
  addScripts(
    object,
    'TileMap',
    'collision/TransformedTileMap',
    'AbstractTileMapRuntimeObject',
    'tilemapruntimeobject',
    'TileMapRuntimeManager',
    'tilemapruntimeobject-renderer',
    'zlib-inflate',
    'helper/TileMapHelper',
  );
  // TileMap is the type name given to addObject, and the sentences refer to this parameter as
  // {object}.
  declareSections(object, vn, translate, sections, {
    lead: { object: { type: 'object', label: 'Tile map', extraInfo: 'TileMap' } },
  });
}
