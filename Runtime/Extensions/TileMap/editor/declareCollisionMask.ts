/*
 * Adds the collision mask object to the extension, along with its properties, conditions and
 * actions. The tables are built once, when the module loads, and declareCollisionMask hands them
 * to the helpers. Stored values and property rows go in with addObject, while capabilities,
 * scripts and sections are added to the object that it returns. What the mask has in common with
 * the drawn tile map comes from sharedRows, and is adjusted here by spreading.
 */
import type { CoreLibrary } from '@core/initialize';
import type { PlatformExtension } from '@core/library';
import { declareSections } from '@core/tables/declareSections';
import { makeObjectImplementation, type ObjectPropertyRow } from '@core/tables/objectTable';
import type { Parameters } from '@core/tables/parameters';
import type { Section } from '@core/tables/sections';
import { addCapabilities, addScripts } from '../../editor/declareObject';
import type { Translate } from '../../JsExtension';
import type { CollisionMaskContent } from '../internal/drawCollisionMask';
import { classFilterRow, makeTilesetFileEntries, mapFile, olderSizeSections, tilesetRow } from './sharedRows';

/**
 * Exported because the scene renderer of the mask shows the same icon as its thumbnail. The small
 * one goes to addObject, and both are spread into the first section.
 */
export const maskIcons = {
  icon: 'JsPlatform/Extensions/tile_map_collision_mask24.svg',
  smallIcon: 'JsPlatform/Extensions/tile_map_collision_mask32.svg',
};

/**
 * These numbers are separate from the fallbacks in the rows below: fillOpacity is 64 here and 32
 * there, outlineOpacity 128 here and 64 there. Changing one leaves the other as it is.
 */
const content: CollisionMaskContent = {
  tilemapJsonFile: '',
  tilesetJsonFile: '',
  collisionMaskTag: '',
  layerIndex: 1,
  useAllLayers: true,
  debugMode: false,
  fillColor: '255;255;255',
  outlineColor: '255;255;255',
  fillOpacity: 64,
  outlineOpacity: 128,
  outlineSize: 1,
};

const layers = { group: 'Layers', advanced: true };
const group = 'Appearance';
/**
 * The shared rows are spread first, so the names, labels and descriptions written after them win.
 * In the other order, the shared texts would replace those of the mask.
 */
const properties: ObjectPropertyRow[] = [
  {
    ...mapFile,
    name: 'tilemapJsonFile',
    label: 'Tilemap JSON file',
    description:
      'This is the JSON file that was saved or exported from Tiled. LDtk is not supported yet for collisions.',
  },
  {
    ...tilesetRow,
    description: "Optional, don't specify it if you've not saved the tileset in a different file.",
  },
  classFilterRow,
  { ...layers, name: 'layerIndex', type: 'number', fallback: 1, isNeverEmpty: true, label: 'Layer index' },
  { ...layers, name: 'useAllLayers', type: 'boolean', fallback: true, label: 'Use all layers' },
  {
    name: 'debugMode',
    type: 'boolean',
    label: 'Debug mode',
    description: 'When activated, it displays the hitboxes in the given color.',
    group,
  },
  { name: 'outlineColor', type: 'color', label: 'Outline color', group },
  { name: 'outlineOpacity', type: 'number', fallback: 64, label: 'Outline opacity (0-255)', group },
  { name: 'outlineSize', type: 'number', fallback: 1, label: 'Outline size (in pixels)', group },
  { name: 'fillColor', type: 'color', label: 'Fill color', group },
  { name: 'fillOpacity', type: 'number', fallback: 32, label: 'Fill opacity (0-255)', group },
];

/**
 * The key is what {map} in the sentences below refers to, so a new key needs new sentences too.
 */
const map: Parameters = { map: { type: 'jsonResource', label: 'Tilemap JSON file' } };
const tileset = makeTilesetFileEntries();
const sections: Section[] = [
  {
    ...maskIcons,
    conditions: {
      TilemapJsonFile: {
        name: 'Tilemap JSON file',
        help: 'Check the Tilemap JSON file being used.',
        sentence: 'The Tilemap JSON file of {object} is {map}',
        parameters: map,
        call: 'isTilemapJsonFile',
      },
      ...tileset.conditions,
    },
    actions: {
      SetTilemapJsonFile: {
        name: 'Tilemap JSON file',
        help: 'Set the JSON file containing the Tilemap data to display. This is usually the JSON file exported from Tiled.',
        sentence: 'Set the Tilemap JSON file of {object} to {map}',
        parameters: map,
        call: 'setTilemapJsonFile',
      },
      ...tileset.actions,
    },
  },
  ...olderSizeSections,
];

export function declareCollisionMask(
  extension: PlatformExtension,
  vn: CoreLibrary,
  translate: Translate,
): void {
  const object = extension
    .addObject(
      'CollisionMask',
      translate('External Tilemap (Tiled/LDtk) collision mask'),
      translate('Invisible object handling collisions with parts of a tilemap.'),
      maskIcons.smallIcon,
      makeObjectImplementation(vn, translate, { content, rows: properties }),
    )
    .setCategory('Advanced');
  // There is no Opacity here, unlike for the two drawn tile maps. The fill and the outline have
  // opacities of their own, and the scene renderer keeps the alpha of the instance at 1.
  addCapabilities(object, 'Resizable', 'Scalable');
  addScripts(
    object,
    'TileMap',
    'collision/TransformedTileMap',
    'tilemapcollisionmaskruntimeobject',
    'TileMapRuntimeManager',
    'zlib-inflate',
    'helper/TileMapHelper',
    'collision/TileMapCollisionMaskRenderer',
  );
  // The extraInfo repeats the type name given to addObject, so the two have to change together.
  declareSections(object, vn, translate, sections, {
    lead: { object: { type: 'object', label: 'Tile map collision mask', extraInfo: 'CollisionMask' } },
  });
}
