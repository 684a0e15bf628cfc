import type { InstanceData, ObjectData } from '@core/tables/savedFormat';
import { getChangedValues, registerObject } from '@runtime/engine';
import type { InstanceContainer } from '../../scene/InstanceContainer';
import { TransformedTileMap } from './collision/TransformedTileMap';
import { TileMapHelper } from './helper/TileMapHelper';
import type { CollisionMaskContent } from './internal/drawCollisionMask';
import type { HitBoxFilter } from './internal/findHitBoxes';
import { getTileMapOfFiles } from './TileMapRuntimeManager';

/** The hit boxes of some tiles of a map made with Tiled. It is only seen in its debug mode. */
export class TileMapCollisionMaskRuntimeObject extends TransformedTileMap {
  readonly settings: Partial<CollisionMaskContent>;

  constructor(container: InstanceContainer, data: ObjectData, instance?: InstanceData) {
    super(container, data, instance);
    this.settings = { ...data.content };
    this.load();
  }
  private load(): void {
    const { resources } = this.getGame();
    const { tilemapJsonFile = '', tilesetJsonFile = '' } = this.settings;
    const files = { tilemapJsonFile, tilesetJsonFile, levelIndex: 0 };
    this.setMap(resources.isObjectLoaded(this.data) ? getTileMapOfFiles(resources, files) : null);
  }
  override updateFrom(data: ObjectData): void {
    Object.assign(this.settings, getChangedValues(this.data.content, data.content));
    super.updateFrom(data);
    this.load();
  }
  /** Its files may have arrived, or changed. */
  override showAgain(): void {
    this.load();
  }
  protected getHitBoxFilter(): HitBoxFilter {
    return TileMapHelper.getMaskFilter(this.settings);
  }

  isTilemapJsonFile(name: string): boolean {
    return name === this.settings.tilemapJsonFile;
  }
  setTilemapJsonFile(name: string): void {
    this.settings.tilemapJsonFile = name;
    this.load();
  }
  isTilesetJsonFile(name: string): boolean {
    return name === (this.settings.tilesetJsonFile ?? '');
  }
  setTilesetJsonFile(name: string): void {
    this.settings.tilesetJsonFile = name;
    this.load();
  }
}

registerObject('TileMap::CollisionMask', TileMapCollisionMaskRuntimeObject);
