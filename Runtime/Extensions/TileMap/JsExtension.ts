/*
 * Describes the tile map extension to the editor and connects it to the editor's services.
 * createExtension builds the metadata, then lets four functions add their declarations to the same
 * extension object. The register functions are each handed a service and add default editors,
 * instance renderers and the clearing of caches to it, tied to the object types by their full
 * names.
 */
import { makeExtension } from '@core/tables/extensionTable';
import { registerDefaultEditor } from '../editor/declareObject';
import type { JsExtension } from '../JsExtension';
import { declareCollisionMask } from './editor/declareCollisionMask';
import { declareExternalTileMap } from './editor/declareExternalTileMap';
import { declarePaintedTileMap, declareTileMapBehavior } from './editor/declarePaintedTileMap';
import { makeCollisionMaskRenderer, makeTileMapRenderer } from './editor/externalMapRenderers';
import { makeSimpleTileMapRenderer } from './editor/paintedMapRenderer';
import { icon } from './editor/sharedRows';
import { TileMapManager } from './editor/TileMapManager';

/** Tile maps: painted in the scene editor, or made with Tiled or LDtk. */
export const createExtension: JsExtension['createExtension'] = (translate, vn) => {
  const extension = makeExtension(vn, translate, {
    name: 'TileMap',
    fullName: 'Tile map',
    description:
      'The tile map object displays tile-based objects. It suits the maps of RPG and strategy games, and objects assembled from tiles, as in platformers and retro-looking games. External tile maps are supported too, but the built-in simple tile map object is recommended for most uses.',
    shortDescription:
      'Tile-based map object for RPG, platformers, strategy. Built-in editor. External Tiled/LDtk support.',
    dimension: '2D',
    author: 'The Kelvaro team',
    license: 'Open source (MIT License)',
    category: 'Advanced',
    helpPath: '/objects/tilemap',
  });
  extension.addInstructionOrExpressionGroupMetadata(translate('Tilemap')).setIcon(icon);
  // Runs in the order of the list, each with the same extension. A new object type needs its
  // function here, and its renderer registered below.
  for (const declare of [
    declareTileMapBehavior,
    declareExternalTileMap,
    declarePaintedTileMap,
    declareCollisionMask,
  ])
    declare(extension, vn, translate);
  return extension;
};

/**
 * An empty list: there are no tests to report on.
 */
export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = () => [];

export const registerEditorConfigurations: JsExtension['registerEditorConfigurations'] = (service) => {
  // TileMap::SimpleTileMap gets a renderer below, but no default editor here.
  for (const type of ['TileMap::TileMap', 'TileMap::CollisionMask'])
    registerDefaultEditor(service, type, '/objects/tilemap');
};

export const registerInstanceRenderers: JsExtension['registerInstanceRenderers'] = (service) => {
  // Each make function is called once, at registration, and its result is what the service keeps
  // for the type.
  service.registerInstanceRenderer('TileMap::TileMap', makeTileMapRenderer(service));
  service.registerInstanceRenderer('TileMap::SimpleTileMap', makeSimpleTileMapRenderer(service));
  service.registerInstanceRenderer('TileMap::CollisionMask', makeCollisionMaskRenderer(service));
};

/**
 * The manager is looked up when the callback runs, for the project given then, not at
 * registration.
 */
export const registerClearCache: JsExtension['registerClearCache'] = (service) =>
  service.registerClearCache((project) => TileMapManager.getManager(project).clearCaches());
