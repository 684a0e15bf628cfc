/*
 * Turns pointer gestures on the one selected tile map into painted, erased or picked tiles. A
 * gesture only collects a path of scene points. The preview and the release both convert that path
 * into patches of cells with `getPatches`, so they agree on what is covered. The selection, the
 * tool and the map are looked up again for each preview and for the release. On release the map is
 * changed first, then the instance is moved, resized and saved within one edit of the editor.
 */
import type { InitialInstance } from '@core/library';
import { getDistance } from '@editor/geometry/Point';
import { getTileMapTilePatches, type TileMapTilePatch } from '@editor/project/tileMap/getTileMapTilePatches';
import {
  type Cell,
  createPaintingTileMapTileSelection,
  getPaintingTileMapTileSelection,
  type PaintingTileMapTileSelection,
  type TileMapTileSelection,
} from '@editor/project/tileMap/TileMapTileSelection';
import {
  getTileCoordinatesFromId,
  getTileSet,
  isTileSetBadlyConfigured,
  type TileSet,
} from '@editor/project/tileMap/tileSet';
import type { InstanceRenderer } from '@editor/rendering/InstanceRenderer';
import { t } from '@foundation/i18n';
import { showWarningBox } from '@foundation/messageBoxes';
import type { ScenePoint } from '../../../geometry/ViewPosition';
import type { SceneEditor } from '../../../model/SceneEditor';
import { findObject } from '../../../model/SceneTarget';
import type { Gesture, Pointer } from '../gestures/Gesture';
import type { Overlay } from '../overlays/Overlay';
import { drawPaintingPreview } from './drawPaintingPreview';
import { type PaintableTileMap, paintTileMap, TileMapPlacement } from './paintTileMap';

/**
 * Points past this limit are dropped. With tiles of 10 at scale 1, points lie at most 5 apart,
 * which is enough for a stroke of about 50,000 scene units.
 */
const maxFreehandPoints = 10_000;

/** The one selected tile map, with the chosen tool. */
interface Painting {
  tool: TileMapTileSelection;
  instance: InitialInstance;
  tileSet: TileSet;
  map: PaintableTileMap;
  placement: TileMapPlacement;
}

/**
 * Renderers of other objects lack the method, and null means that there is no map to paint.
 * `#getPainting` treats both alike.
 */
type TileMapRenderer = InstanceRenderer & { getEditableTileMap?(): PaintableTileMap | null };

function getPatches({ tool, tileSet, placement }: Painting, path: ScenePoint[]): TileMapTilePatch[] {
  // The result is written into `destination`, not returned.
  const transform = ([x = 0, y = 0]: number[], destination: number[]) => {
    ({ x: destination[0], y: destination[1] } = placement.toTileMap({ x, y }));
  };
  return getTileMapTilePatches({
    tileMapTileSelection: tool,
    coordinates: path,
    tileSize: tileSet.tileSize,
    sceneToTileMapTransformation: { transform },
  });
}

/**
 * Changes `path` in place, since the gesture shares that array with its preview and release. A
 * fill or the picker keeps just the latest point, freehand keeps the whole trail, and the other
 * tools keep the start and the latest point as two corners.
 */
function extendPath(path: ScenePoint[], point: ScenePoint, { tool, tileSet, placement }: Painting): void {
  if (tool.kind === 'floodfill' || tool.kind === 'picker') path[0] = point;
  else if (tool.kind !== 'freehand') path[1] = point;
  else {
    // A quick stroke jumps over cells, which would be left as gaps.
    const last = path.at(-1) ?? point;
    // Half a tile in scene units, along the axis where tiles are smaller: tiles of 10 at a scale
    // of 3 × 2 give a step of 10.
    const step = (tileSet.tileSize * Math.min(placement.scale.x, placement.scale.y)) / 2;
    const distance = getDistance(last, point);
    // Tiny moves add nothing, but the next distance is still measured from the last stored point,
    // so a slow stroke isn't lost. A move of 40 with a step of 5 adds 8 points, the last of them
    // at the pointer.
    const count = distance < Math.min(2, step) ? 0 : Math.ceil(distance / step);
    for (let index = 1; index <= count && path.length < maxFreehandPoints; index++)
      path.push({
        x: last.x + ((point.x - last.x) * index) / count,
        y: last.y + ((point.y - last.y) * index) / count,
      });
  }
}

/** Paints the selected tile map while a tool of the tile set picker is chosen. */
export class TileMapPainter {
  /** What the picker goes back to, with the tile that it picks. */
  #toolBeforePicker: PaintingTileMapTileSelection | null = null;

  constructor(
    private readonly editor: SceneEditor,
    private readonly getRenderer: (instance: InitialInstance) => TileMapRenderer,
  ) {}

  /** To call whenever the state of the editor has changed. */
  followTool(): void {
    const tool = this.editor.state.tileMapTileSelection;
    // While the picker is chosen, the memory must stay as it is, or there would be no tool to go
    // back to.
    if (tool?.kind !== 'picker') this.#toolBeforePicker = getPaintingTileMapTileSelection(tool);
  }

  /**
   * Null without a tool, unless exactly one instance is selected, or when that instance has no
   * editable tile map.
   */
  #getPainting(): Painting | null {
    const { state, instancesSelection, target } = this.editor;
    const selected = instancesSelection.getSelectedInstances();
    const [instance] = selected;
    const tool = state.tileMapTileSelection;
    if (!tool || !instance || selected.length > 1) return null;
    const object = findObject(target, instance.objectName);
    const map =
      object?.getType() === 'TileMap::SimpleTileMap' && this.getRenderer(instance).getEditableTileMap?.();
    if (!object || !map) return null;
    return {
      tool,
      instance,
      map,
      tileSet: getTileSet(object),
      placement: new TileMapPlacement(instance, map),
    };
  }

  /** Null unless there is something to paint on. Nothing changes until the release, so there is nothing to cancel. */
  start({ inScene }: Pointer): Gesture | null {
    const painting = this.#getPainting();
    if (!painting) return null;
    // One array for the whole gesture: `drag` changes it, `draw` and `release` read it.
    const path = [inScene];
    return {
      cursor: 'crosshair',
      isImmediate: true,
      getInstances: () => [painting.instance],
      drag: (pointer) => extendPath(path, pointer.inScene, painting),
      draw: (overlay) => this.drawPreview(overlay, path),
      release: () => this.#apply(path),
    };
  }

  drawPreview(overlay: Overlay, path: ScenePoint[]): void {
    const painting = this.#getPainting();
    const selection = getPaintingTileMapTileSelection(painting?.tool);
    // Tools that neither paint nor erase have no preview.
    if (!painting || (!selection && painting.tool.kind !== 'erase')) return;
    const { view, target } = this.editor;
    drawPaintingPreview(overlay, view, {
      ...painting,
      project: target.project,
      selection,
      patches: getPatches(painting, path),
    });
  }

  #apply(path: ScenePoint[]): void {
    // Looked up again, because the selection or the tool may have changed since the start.
    const painting = this.#getPainting();
    if (!painting) return;
    const { tool, instance, map, tileSet, placement } = painting;
    if (isTileSetBadlyConfigured(tileSet) || !(tileSet.tileSize > 0)) {
      console.warn('Trying to paint on a tilemap with a badly configured tileset.');
      return;
    }
    const patches = getPatches(painting, path);
    // The picker reads the first cell of its patch. It returns below even when it found nothing,
    // so the map and the undo history stay untouched.
    if (tool.kind === 'picker' && patches[0]) this.#pick(painting, patches[0].topLeftCorner);
    if (tool.kind === 'picker' || tool.kind === 'multiple') return;

    let origin: Cell;
    try {
      // This already changes the map of the renderer. `origin` is the cell of the former grid
      // where the new one begins, such as -2,-1 after growing by two columns and one row.
      origin = paintTileMap(map, patches, { ...tool, columnCount: tileSet.columnCount });
    } catch (error) {
      // The map refuses to grow beyond its limit, before anything has changed.
      console.error('[TileMapPainter] Unable to paint:', error);
      showWarningBox(t("The tile map can't grow that large. Paint nearer to it, or add another tile map."));
      return;
    }
    const save = () => {
      // `placement` still holds the scale and the middle from before the painting, while `map` has
      // its new size. `follow` needs both to keep the old tiles in place. With tiles of 10, the
      // origin -2,-1 becomes the pixel -20,-10.
      placement.follow(instance, map, { x: origin.x * tileSet.tileSize, y: origin.y * tileSet.tileSize });
      instance.setRawStringProperty('tilemap', JSON.stringify(map.toJSObject()));
    };
    this.editor.editInstances(save, { type: 'EDIT', changed: [instance] });
  }

  #pick({ map, tileSet: { columnCount } }: Painting, { x, y }: Cell): void {
    // A missing layer counts as an empty cell.
    const id = map.getTileLayer(0)?.getTileId(x, y) ?? -1;
    // Nothing was picked, so the picker stays chosen for another try.
    if (id < 0) return;
    const tile = getTileCoordinatesFromId({ id, columnCount });
    const noFlips = { horizontal: false, vertical: false };
    // The same tile as both corners makes a brush of one tile, without the flips of the former
    // one. With freehand as the former tool, picking id 2 gives freehand with the tile at 2,0.
    const tileMapTileSelection = createPaintingTileMapTileSelection(
      this.#toolBeforePicker,
      [tile, tile],
      noFlips,
    );
    this.editor.store.update({ tileMapTileSelection });
  }
}
