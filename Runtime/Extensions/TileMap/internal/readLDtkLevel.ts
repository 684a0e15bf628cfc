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

/** LDtk cuts off the tiles that stick out of a level. Returns what is left of one along an axis. */
function cropToLevel(position: number, tileSize: number, levelSize: number, isFlipped: boolean) {
  const start = Math.max(0, position);
  const end = Math.min(levelSize, position + tileSize);
  return { start, length: end - start, inTile: isFlipped ? position + tileSize - end : start - position };
}

/** The id of a layer is its position in LDtk's list, counted from the top. Throws when the level is damaged. */
export function readLDtkLevel(
  project: LDtkProject,
  level: LDtkLevel,
  getImageName: (path: string) => string,
): EditableTileMap {
  // Tiles of all tilesets get their ids in the order in which they are met.
  const tiles: TileDefinition[] = [];
  const ids = new Map<string, number>();
  const getTileId = (path: string, x: number, y: number, width: number, height: number) => {
    const image = getImageName(path);
    const key = `${x} ${y} ${width} ${height} ${image}`;
    if (!ids.has(key)) ids.set(key, tiles.push({ image, x, y, width, height }) - 1);
    return ids.get(key)!;
  };

  let unreadable: string | undefined;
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
    if (/\.ase(prite)?$/i.test(getImageName(relPath))) {
      unreadable = relPath;
      return new FreeLayer(settings, []);
    }
    const { offsetX = 0, offsetY = 0 } = settings;
    const placed = [...(layer.autoLayerTiles ?? []), ...(layer.gridTiles ?? [])].flatMap(
      ({ px, src, f, a }) => {
        const x = cropToLevel(px[0] + offsetX, size, level.pxWid, (f & 1) !== 0);
        const y = cropToLevel(px[1] + offsetY, size, level.pxHei, (f & 2) !== 0);
        if (x.length <= 0 || y.length <= 0) return [];
        const tileId = getTileId(relPath, src[0] + x.inTile, src[1] + y.inTile, x.length, y.length);
        const cell = tileId | (f & 1 ? flippedOnX : 0) | (f & 2 ? flippedOnY : 0);
        return [{ cell, left: x.start - offsetX, bottom: y.start + y.length - offsetY, alpha: a }];
      },
    );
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
    problem:
      unreadable &&
      `Its tileset "${unreadable}" is no image that games can show: save it as PNG for the map.`,
  });
}
