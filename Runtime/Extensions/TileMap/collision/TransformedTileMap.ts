import { isPolygonNear, type Polygon, toRadians } from '@runtime/engine';
import { LoadedPictureObject } from '../../internal/LoadedPictureObject';
import type { HasSolidParts } from '../../internal/solidParts';
import { TileMapHelper } from '../helper/TileMapHelper';
import type { EditableTileMap } from '../internal/EditableTileMap';
import type { HitBoxFilter, MapArea } from '../internal/findHitBoxes';
import type { TileMapLayer } from '../internal/layers';

/** The size of an object whose map can't be read. */
const placeholderSize = 48;

/** Without copying what is alone. */
function join(lists: readonly (readonly Polygon[])[]): readonly Polygon[] {
  const [first = [], ...others] = lists.filter(({ length }) => length > 0);
  return others.length > 0 ? first.concat(...others) : first;
}

/** A map that is placed, scaled and turned on a scene, and collides with its tiles. */
export abstract class TransformedTileMap extends LoadedPictureObject implements HasSolidParts {
  static override readonly notSaved: readonly string[] = ['map', 'allHitBoxes', 'shapes', 'solidParts'];

  /** Null when it can't be read. */
  map: EditableTileMap | null = null;
  private allHitBoxes: readonly Polygon[] | null = null;
  /** The hit boxes of the layers that keep to no grid: levels can have hundreds, and characters ask for them often. */
  private shapes = new Map<TileMapLayer, readonly Polygon[]>();
  private solidParts: readonly Polygon[] | null = null;

  /** Null when nothing collides. */
  protected abstract getHitBoxFilter(): HitBoxFilter | null;

  protected setMap(map: EditableTileMap | null): void {
    this.map = map;
    this.followPicture();
  }
  protected override hasPicture(): boolean {
    return this.map !== null;
  }
  private forgetHitBoxes(): void {
    this.allHitBoxes = null;
    this.shapes = new Map();
  }
  protected override markResized(): void {
    this.forgetHitBoxes();
    this.solidParts = null;
    super.markResized();
  }
  protected override markPlaced(): void {
    this.forgetHitBoxes();
    super.markPlaced();
  }

  // --- Size

  override getOriginalWidth(): number {
    return this.map?.getWidth() ?? placeholderSize;
  }
  override getOriginalHeight(): number {
    return this.map?.getHeight() ?? placeholderSize;
  }

  // --- Between the pixels of the map and the scene

  protected toScene(mapX: number, mapY: number): [x: number, y: number] {
    const [centerX, centerY, angle] = [this.getCenterX(), this.getCenterY(), toRadians(this.angle)];
    const [x, y] = [mapX * this.scaleX - centerX, mapY * this.scaleY - centerY];
    const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
    return [this.x + centerX + x * cos - y * sin, this.y + centerY + x * sin + y * cos];
  }
  protected toMap(sceneX: number, sceneY: number): [x: number, y: number] {
    const [centerX, centerY, angle] = [this.getCenterX(), this.getCenterY(), toRadians(this.angle)];
    const [x, y] = [sceneX - this.x - centerX, sceneY - this.y - centerY];
    const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
    return [(centerX + x * cos + y * sin) / this.scaleX, (centerY - x * sin + y * cos) / this.scaleY];
  }

  // --- Collisions

  /** The bounds of the object are those of the whole map, although only its tiles collide. */
  protected override getLocalHitBoxes(): readonly Polygon[] {
    const [width, height] = [this.getWidth(), this.getHeight()];
    return [[0, 0, width, 0, width, height, 0, height]];
  }
  override getHitBoxes(): readonly Polygon[] {
    this.allHitBoxes ??= join(this.findHitBoxes(TileMapHelper.everywhere));
    return this.allHitBoxes;
  }
  override getHitBoxesAround(left: number, top: number, right: number, bottom: number): readonly Polygon[] {
    const corners = [
      this.toMap(left, top),
      this.toMap(right, top),
      this.toMap(right, bottom),
      this.toMap(left, bottom),
    ];
    const [xs, ys] = [corners.map(([x]) => x), corners.map(([, y]) => y)];
    const found = this.findHitBoxes({
      left: Math.min(...xs),
      top: Math.min(...ys),
      right: Math.max(...xs),
      bottom: Math.max(...ys),
    });
    // All or none: what is moved out of one of them can get into another.
    const isNear = (box: Polygon) => isPolygonNear(box, left - 1, top - 1, right + 1, bottom + 1);
    return found.some((boxes) => boxes.some(isNear)) ? join(found) : [];
  }
  getSolidParts(): readonly Polygon[] | null {
    const { map, scaleX, scaleY } = this;
    const filter = this.getHitBoxFilter();
    if (!map || !filter) return null;
    this.solidParts ??= map
      .getLayers()
      .flatMap((layer) => TileMapHelper.findHitBoxesOfLayer(map, layer, filter, TileMapHelper.everywhere))
      .map((polygon) => polygon.map((at, index) => at * (index % 2 ? scaleY : scaleX)));
    return this.solidParts;
  }
  /** By layer. */
  private findHitBoxes(area: MapArea): (readonly Polygon[])[] {
    const { map } = this;
    const filter = this.getHitBoxFilter();
    if (!map || !filter || this.scaleX === 0 || this.scaleY === 0) return [];
    return map.getLayers().map((layer) => {
      const known = this.shapes.get(layer);
      if (known) return known;
      const polygons = TileMapHelper.findHitBoxesOfLayer(map, layer, filter, area);
      for (const polygon of polygons)
        for (let i = 0; i < polygon.length; i += 2)
          [polygon[i], polygon[i + 1]] = this.toScene(polygon[i]!, polygon[i + 1]!);
      if ('hitBoxes' in layer) this.shapes.set(layer, polygons);
      return polygons;
    });
  }
}
