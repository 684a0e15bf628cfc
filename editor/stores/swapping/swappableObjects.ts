import type { vnObject } from '@core/library';

/** Their look is what they do, or what they say. */
const nonSwappableObjectTypes = [
  'BBText::BBText',
  'TextObject::Text',
  'Lighting::LightObject',
  'PrimitiveDrawing::Drawer',
  'TileMap::TileMap',
  'TileMap::CollisionMask',
  'TileMap::SimpleTileMap',
  'Video::VideoObject',
];
export const canSwapAssetOfObject = (object: vnObject): boolean =>
  !nonSwappableObjectTypes.includes(object.getType());
