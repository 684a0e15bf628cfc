import type { InstanceData, ObjectData } from '@core/tables/savedFormat';
import { guard, registerObject } from '@runtime/engine';
import type { InstanceContainer } from '../../scene/InstanceContainer';
import { AbstractTileMapRuntimeObject } from './AbstractTileMapRuntimeObject';
import { TileMapHelper } from './helper/TileMapHelper';
import type { HitBoxFilter } from './internal/findHitBoxes';
import type { PaintedTileSet } from './internal/readPaintedTileMap';
import type { DrawingOptions } from './internal/TileMapDrawing';

const getPainting = (instance?: InstanceData): string =>
  instance?.stringProperties?.find(({ name }) => name === 'tilemap')?.value ?? '';

/** A tile map that was painted in the scene editor. */
export class SimpleTileMapRuntimeObject extends AbstractTileMapRuntimeObject {
  constructor(container: InstanceContainer, data: ObjectData, instance?: InstanceData) {
    super(container, data, instance);
    this.read(getPainting(instance));
  }
  private get tileSet(): PaintedTileSet {
    return TileMapHelper.completeTileSet(this.data['content'] as Partial<PaintedTileSet> | undefined);
  }
  private read(painting: string): void {
    const read = () => TileMapHelper.readPaintedTileMap(painting, this.tileSet);
    this.setMap(guard(`The tiles of "${this.name}" can't be read`, read) ?? null);
  }

  override updateFrom(data: ObjectData): void {
    super.updateFrom(data);
    if (!this.map) return;
    const { scaleX, scaleY } = this;
    const [width, height] = [this.getWidth(), this.getHeight()];
    this.read(JSON.stringify(this.map.toJSObject()));
    // The tiles may have another size now: one that the instance has of its own stays.
    if (scaleX !== 1) this.setWidth(width);
    if (scaleY !== 1) this.setHeight(height);
  }
  override updateFromInstance(previous: InstanceData, instance: InstanceData): void {
    if (getPainting(instance) === getPainting(previous)) return;
    this.read(getPainting(instance));
    if (instance.customSize) this.setSize(instance.width ?? 0, instance.height ?? 0);
  }

  protected getHitBoxFilter(): HitBoxFilter | null {
    if (!this.tileSet.tilesWithHitBox) return null;
    return { tag: TileMapHelper.paintedHitBoxTag, layerId: null };
  }
  getDrawingOptions(): DrawingOptions {
    return { displayMode: 'all' };
  }
  getImageResourceName(image: string): string {
    return image;
  }
  getTileSetColumnCount(): number {
    return this.tileSet.columnCount;
  }
  getTileSetRowCount(): number {
    return this.tileSet.rowCount;
  }
}

registerObject('TileMap::SimpleTileMap', SimpleTileMapRuntimeObject);
