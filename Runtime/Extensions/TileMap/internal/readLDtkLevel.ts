import { flippedOnX, flippedOnY } from './cells';
import { checkDimensions, EditableTileMap, type TileDefinition } from './EditableTileMap';
import { FreeLayer } from './layers';

/* What is read of the files of the LDtk map editor. */

export interface LDtkProject {
  defaultGridSize?: number;
  defs: { tilesets: { uid: number; relPath: string | null; tileGridSize: number }[] };
  levels?: LDtkLevel[];
  worlds?: { levels: LDtkLevel[] }[];
}

export interface LDtkLevel {
  pxWid: number;
  pxHei: number;
  /** The level is in a file of its own. */
  externalRelPath?: string | null;
  /** From the front to the back. */
  layerInstances: LDtkLayer[] | null;
  bgRelPath?: string | null;
  __bgPos?: {
    topLeftPx: Pair;
    scale: Pair;
    cropRect: [x: number, y: number, width: number, height: number];
  } | null;
}

type Pair = [number, number];

interface LDtkLayer {
  visible?: boolean;
  __opacity?: number;
  __pxTotalOffsetX?: number;
  __pxTotalOffsetY?: number;
  __tilesetDefUid?: number | null;
  gridTiles?: LDtkTile[];
  autoLayerTiles?: LDtkTile[];
}

interface LDtkTile {
  px: Pair;
  src: Pair;
  /** Flips: 1 on X, 2 on Y. */
  f: number;
  a?: number;
}

export function findLDtkLevel({ levels = [], worlds = [] }: LDtkProject, index: number): LDtkLevel {
  const level = [...levels, ...worlds.flatMap((world) => world.levels)][index];
  if (!level) throw new Error(`The map has no level with the index ${index}.`);
  return level;
}

/** The id of a layer is its position in LDtk's list, counted from the top. Throws when the level is damaged. */
export function readLDtkLevel(project: LDtkProject, level: LDtkLevel): EditableTileMap {
  // Tiles of all tilesets get their ids in the order in which they are met.
  const tiles: TileDefinition[] = [];
  const ids = new Map<string, number>();
  const getTileId = (image: string, x: number, y: number, width: number, height: number) => {
    const key = `${x} ${y} ${width} ${image}`;
    if (!ids.has(key)) ids.set(key, tiles.push({ image, x, y, width, height }) - 1);
    return ids.get(key)!;
  };

  const layers = (level.layerInstances ?? []).map((layer, id) => {
    const { relPath, tileGridSize: size = 0 } =
      project.defs.tilesets.find(({ uid }) => uid === layer.__tilesetDefUid) ?? {};
    const settings = {
      id,
      visible: layer.visible,
      alpha: layer.__opacity,
      offsetX: layer.__pxTotalOffsetX,
      offsetY: layer.__pxTotalOffsetY,
    };
    if (!relPath) return new FreeLayer(settings, []);
    const placed = [...(layer.autoLayerTiles ?? []), ...(layer.gridTiles ?? [])].map(({ px, src, f, a }) => ({
      cell: getTileId(relPath, ...src, size, size) | (f & 1 ? flippedOnX : 0) | (f & 2 ? flippedOnY : 0),
      left: px[0],
      bottom: px[1] + size,
      alpha: a,
    }));
    return new FreeLayer(settings, placed);
  });
  if (level.bgRelPath && level.__bgPos) {
    const { topLeftPx, scale, cropRect } = level.__bgPos;
    const [width, height] = [cropRect[2] * scale[0], cropRect[3] * scale[1]];
    const cell = getTileId(level.bgRelPath, ...cropRect);
    layers.push(
      new FreeLayer({ id: layers.length }, [
        { cell, left: topLeftPx[0], bottom: topLeftPx[1] + height, width, height },
      ]),
    );
  }

  const gridSize = project.defaultGridSize || 16;
  const [columns, rows] = [Math.ceil(level.pxWid / gridSize), Math.ceil(level.pxHei / gridSize)];
  checkDimensions(columns, rows);
  return new EditableTileMap({
    // The size of a level needn't be a multiple of its grid.
    tileWidth: level.pxWid / columns,
    tileHeight: level.pxHei / rows,
    columns,
    rows,
    layers: layers.reverse(),
    findTile: (id) => tiles[id],
  });
}
