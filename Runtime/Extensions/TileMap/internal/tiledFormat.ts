/* What is read of the JSON files of the Tiled map editor. */

export interface TiledMap {
  orientation?: string;
  infinite?: boolean;
  width: number;
  height: number;
  tilewidth: number;
  tileheight: number;
  layers: TiledLayer[];
  tilesets: (TiledTileset & { firstgid?: number; source?: string })[];
}

export interface TiledChunk {
  x: number;
  y: number;
  width: number;
  height: number;
  /** Global tile ids, or their bytes in Base64. */
  data: number[] | string;
}

export interface TiledLayer extends Partial<TiledChunk> {
  id?: number;
  type: string;
  visible?: boolean;
  opacity?: number;
  offsetx?: number;
  offsety?: number;
  tintcolor?: string;
  compression?: string;
  chunks?: TiledChunk[];
  layers?: TiledLayer[];
  objects?: TiledObject[];
}

/** Version 1.9 writes the class as `class`, all others as `type`. */
export interface Classified {
  class?: string;
  type?: string;
}

export interface TiledObject extends Classified {
  x: number;
  y: number;
  width?: number;
  height?: number;
  rotation?: number;
  visible?: boolean;
  gid?: number;
  ellipse?: boolean;
  polygon?: { x: number; y: number }[];
  text?: unknown;
}

export interface TiledTileset {
  name?: string;
  image?: string;
  imagewidth?: number;
  imageheight?: number;
  /** The pixels of the image that have this color are transparent. */
  transparentcolor?: string;
  /** Missing in old files, like the number of tiles. */
  columns?: number;
  tilecount?: number;
  tilewidth?: number;
  tileheight?: number;
  margin?: number;
  spacing?: number;
  tileoffset?: { x: number; y: number };
  tiles?: TiledTile[];
}

export interface TiledTile extends Classified {
  id: number;
  animation?: { tileid: number }[];
  objectgroup?: { objects?: TiledObject[] };
  /** In a tileset that is a collection of images. */
  image?: string;
  imagewidth?: number;
  imageheight?: number;
  x?: number;
  y?: number;
  width?: number;
  height?: number;
}
