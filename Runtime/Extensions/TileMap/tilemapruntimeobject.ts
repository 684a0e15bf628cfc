import type { InstanceData, ObjectData } from '@core/tables/savedFormat';
import { getChangedValues, registerObject } from '@runtime/engine';
import type { InstanceContainer } from '../../scene/InstanceContainer';
import { AbstractTileMapRuntimeObject } from './AbstractTileMapRuntimeObject';
import { TileMapHelper } from './helper/TileMapHelper';
import type { EditableTileMap } from './internal/EditableTileMap';
import type { HitBoxFilter } from './internal/findHitBoxes';
import type { TileLayer } from './internal/layers';
import type { DrawingOptions, TileMapContent } from './internal/TileMapDrawing';
import { getTileMapOfFiles } from './TileMapRuntimeManager';

const fallbacks: TileMapContent = {
  tilemapJsonFile: '',
  tilesetJsonFile: '',
  tilemapAtlasImage: '',
  displayMode: 'visible',
  layerIndex: 0,
  levelIndex: 0,
  animationSpeedScale: 1,
  animationFps: 4,
  collisionMaskTag: '',
  isCollisionMaskEnabled: false,
};

/** A tile map made with Tiled or LDtk. */
export class TileMapRuntimeObject extends AbstractTileMapRuntimeObject {
  static override readonly notSaved = ['sharedMap'];

  private readonly settings: TileMapContent;
  /** As it is in its files. Instances share it until events change theirs. */
  private sharedMap: EditableTileMap | null = null;
  private animationFrame = 0;

  constructor(container: InstanceContainer, data: ObjectData, instance?: InstanceData) {
    super(container, data, instance);
    this.settings = { ...fallbacks, ...data.content };
    this.load();
  }
  private load(): void {
    const { resources } = this.getGame();
    const map = resources.isObjectLoaded(this.data) ? getTileMapOfFiles(resources, this.settings) : null;
    if (map && map === this.sharedMap) return;
    this.sharedMap = map;
    this.setMap(map);
  }
  override updateFrom(data: ObjectData): void {
    Object.assign(this.settings, getChangedValues(this.data.content, data.content));
    super.updateFrom(data);
    this.load();
  }
  /** Its files may have arrived, or changed. */
  override showAgain(): void {
    super.showAgain();
    this.load();
  }
  protected override update(): void {
    this.animationFrame +=
      (this.getElapsedTime() / 1000) * this.settings.animationFps * this.settings.animationSpeedScale;
  }

  override getSaveState(): string | null {
    return this.map && this.map === this.sharedMap ? null : super.getSaveState();
  }
  protected override prepareChange(): void {
    if (this.map === this.sharedMap) this.map = this.map?.clone() ?? null;
  }
  protected override getEditedLayer(): TileLayer | undefined {
    const { displayMode, layerIndex } = this.settings;
    return displayMode === 'index'
      ? (this.map?.getTileLayer(layerIndex) ?? undefined)
      : super.getEditedLayer();
  }
  protected getHitBoxFilter(): HitBoxFilter | null {
    const { isCollisionMaskEnabled, collisionMaskTag, displayMode, layerIndex } = this.settings;
    if (!isCollisionMaskEnabled) return null;
    return { tag: collisionMaskTag, layerId: displayMode === 'index' ? layerIndex : null };
  }
  getDrawingOptions(): DrawingOptions {
    const { displayMode, layerIndex } = this.settings;
    return { displayMode, layerIndex, animationFrame: Math.floor(this.animationFrame) || 0 };
  }
  getImageResourceName(image: string): string {
    const { map, settings } = this;
    return map ? TileMapHelper.getImageResourceName(map, image, settings.tilemapAtlasImage) : image;
  }

  // --- For events

  isTilemapJsonFile(name: string): boolean {
    return name === this.settings.tilemapJsonFile;
  }
  setTilemapJsonFile(name: string): void {
    if (name !== this.settings.tilemapJsonFile) this.awaitingMap = null;
    this.settings.tilemapJsonFile = name;
    this.load();
  }
  isTilesetJsonFile(name: string): boolean {
    return name === this.settings.tilesetJsonFile;
  }
  setTilesetJsonFile(name: string): void {
    this.settings.tilesetJsonFile = name;
    this.load();
  }
  isDisplayMode(mode: string): boolean {
    return mode === this.settings.displayMode;
  }
  setDisplayMode(mode: string): void {
    this.settings.displayMode = mode;
    this.markResized();
  }
  getDisplayedLayerIndex(): number {
    return this.settings.layerIndex;
  }
  setDisplayedLayerIndex(index: number): void {
    this.settings.layerIndex = index;
    this.markResized();
  }
  getLevelIndex(): number {
    return this.settings.levelIndex;
  }
  getAnimationSpeedScale(): number {
    return this.settings.animationSpeedScale;
  }
  setAnimationSpeedScale(scale: number): void {
    this.settings.animationSpeedScale = scale;
  }
  getAnimationFps(): number {
    return this.settings.animationFps;
  }
  setAnimationFps(fps: number): void {
    this.settings.animationFps = fps;
  }
}

registerObject('TileMap::TileMap', TileMapRuntimeObject);
