/*
 * Declares the tile map that is painted in the editor, and the hidden behavior through which
 * events read and change tiles. Both declarations use tileSections: the behavior offers them
 * openly, while the object repeats them as hidden entries. The two functions are called
 * separately, but the object refers to the behavior by name, so it depends on both being declared.
 */
import type { CoreLibrary } from '@core/initialize';
import type { PlatformExtension } from '@core/library';
import { declareSections } from '@core/tables/declareSections';
import { makeObjectImplementation, type ObjectPropertyRow } from '@core/tables/objectTable';
import { addCapabilities, addScripts } from '../../editor/declareObject';
import type { Translate } from '../../JsExtension';
import type { PaintedTileSet } from '../internal/readPaintedTileMap';
import { icon } from './sharedRows';
import { tileSections } from './tileRows';

/**
 * A tileset starts as a single tile of 8 pixels. The fallbacks of the rows below are separate
 * numbers, with 4 columns and 4 rows.
 */
const content: PaintedTileSet = {
  atlasImage: '',
  rowCount: 1,
  columnCount: 1,
  tileSize: 8,
  tilesWithHitBox: '',
};

const properties: ObjectPropertyRow[] = [
  { name: 'columnCount', type: 'number', fallback: 4, label: 'Columns', description: 'Number of columns.' },
  { name: 'rowCount', type: 'number', fallback: 4, label: 'Rows', description: 'Number of rows.' },
  { name: 'tileSize', type: 'number', fallback: 8, label: 'Tile size', description: 'Tile size in pixels.' },
  {
    name: 'tilesWithHitBox',
    type: 'string',
    label: 'Tile ids with hit box',
    description: 'The list of tile ids with a hit box (separated by commas).',
  },
  {
    name: 'atlasImage',
    type: 'resource',
    extraInfo: 'image',
    label: 'Atlas image',
    description: 'The Atlas image containing the tileset.',
  },
];

/** Comes with the tile maps that are seen, so that events work alike on both. */
export function declareTileMapBehavior(
  extension: PlatformExtension,
  vn: CoreLibrary,
  translate: Translate,
): void {
  // External and painted tile maps both add this as TileMap::TileMapBehavior, so a new name has to
  // be changed there and in the lead parameter below.
  const behavior = extension
    .addBehavior(
      'TileMapBehavior',
      translate('Tile map capability'),
      'TileMap',
      translate('Read and change the tiles of a tile map.'),
      '',
      icon,
      'TileMapBehavior',
      new vn.Behavior(),
      new vn.BehaviorsSharedData(),
    )
    .setHidden();
  addScripts(behavior, 'TileMap', 'collision/TransformedTileMap', 'AbstractTileMapRuntimeObject');
  declareSections(behavior, vn, translate, tileSections, {
    lead: {
      object: { type: 'object', label: 'Tile map' },
      behavior: { type: 'behavior', label: 'Behavior', extraInfo: 'TileMapBehavior' },
    },
  });
}

/**
 * For Column this gives the name "Tileset column count", the help "Get the number of columns in
 * the tileset." and the call getTileSetColumnCount. The argument keeps its capital for the method
 * name and loses it in the texts.
 */
const countOfTileset = (line: 'Column' | 'Row') => ({
  name: `Tileset ${line.toLowerCase()} count`,
  help: `Get the number of ${line.toLowerCase()}s in the tileset.`,
  call: `getTileSet${line}Count`,
});

export function declarePaintedTileMap(
  extension: PlatformExtension,
  vn: CoreLibrary,
  translate: Translate,
): void {
  // Hiding is done on copies of the rows, which still declare the properties. The instance row
  // named tilemap holds the painted tiles as text: the scene renderer reads it under this very
  // name.
  const implementation = makeObjectImplementation(vn, translate, {
    content,
    // The object has an editor of its own.
    rows: properties.map((row) => ({ ...row, isHidden: true })),
    instanceRows: [{ name: 'tilemap', label: 'Tilemap', isHidden: true }],
  });
  const object = extension
    .addObject(
      'SimpleTileMap',
      translate('Tile map'),
      translate('Grid-based map built from reusable tiles.'),
      icon,
      implementation,
    )
    .setCategory('General')
    .setAssetStoreTag('tilemap')
    .setOpenFullEditorLabel(translate('Edit tileset and collisions'))
    .addDefaultBehavior('TileMap::TileMapBehavior');
  addCapabilities(object, 'Resizable', 'Scalable', 'Opacity');
  addScripts(
    object,
    'TileMap',
    'collision/TransformedTileMap',
    'AbstractTileMapRuntimeObject',
    'simpletilemapruntimeobject',
    'tilemapruntimeobject-renderer',
    'helper/TileMapHelper',
  );
  // The sections are copied because the behavior uses the same objects without these flags. A
  // change to tileSections reaches both.
  declareSections(
    object,
    vn,
    translate,
    [
      {
        icon,
        numbers: {
          TilesetColumnCount: countOfTileset('Column'),
          TilesetRowCount: countOfTileset('Row'),
        },
      },
      // For older games: the behavior offers these now.
      ...tileSections.map((section) => ({ ...section, isUnscoped: true, isHidden: true })),
    ],
    { lead: { object: { type: 'object', label: 'Tile map', extraInfo: 'SimpleTileMap' } } },
  );
}
