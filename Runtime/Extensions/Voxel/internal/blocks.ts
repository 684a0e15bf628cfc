/** The tiles of an atlas, 8 in each row. Custom atlases rely on this order: only append to it. */
export const tileNames = [
  'grass top',
  'grass side',
  'dirt',
  'stone',
  'sand',
  'water',
  'log side',
  'log top',
  'leaves',
  'dark leaves',
  'planks',
  'glass',
  'brick',
  'lamp',
  'snow',
  'basalt',
  'gravel',
  'tall grass',
  'blue flower',
  'yellow flower',
  'rough stone',
  'stone tiles',
] as const;
export type TileName = (typeof tileNames)[number];
export const tilesPerRow = 8;

/** Foliage and glass are solid cubes that one sees through. */
type Shape = 'empty' | 'opaque' | 'foliage' | 'glass' | 'water' | 'plant';

const block = (shape: Shape, top: TileName, side = top, bottom = top) => ({
  shape,
  /** By the sign of a face's normal on Z, plus 1. */
  tiles: [bottom, side, top].map((name) => tileNames.indexOf(name)),
});

/** The position of a type is its id, which saves store: only append to it. */
const typesByName = {
  air: block('empty', 'dirt'),
  grass: block('opaque', 'grass top', 'grass side', 'dirt'),
  dirt: block('opaque', 'dirt'),
  stone: block('opaque', 'stone'),
  sand: block('opaque', 'sand'),
  water: block('water', 'water'),
  log: block('opaque', 'log top', 'log side'),
  leaves: block('foliage', 'leaves'),
  'dark leaves': block('foliage', 'dark leaves'),
  planks: block('opaque', 'planks'),
  glass: block('glass', 'glass'),
  brick: block('opaque', 'brick'),
  lamp: block('opaque', 'lamp'),
  snow: block('opaque', 'snow'),
  basalt: block('opaque', 'basalt'),
  gravel: block('opaque', 'gravel'),
  'tall grass': block('plant', 'tall grass'),
  'blue flower': block('plant', 'blue flower'),
  'yellow flower': block('plant', 'yellow flower'),
  'rough stone': block('opaque', 'rough stone'),
  'stone tiles': block('opaque', 'stone tiles'),
};

export type BlockName = keyof typeof typesByName;
export const blockNames = Object.keys(typesByName) as BlockName[];
export const blockTypes = Object.values(typesByName);
export const blockIds = Object.fromEntries(blockNames.map((name, id) => [name, id])) as Record<
  BlockName,
  number
>;

const solids = blockTypes.map(({ shape }) => shape === 'opaque' || shape === 'foliage' || shape === 'glass');
export const isSolid = (id: number): boolean => solids[id]!;
export const isPlant = (id: number): boolean => blockTypes[id]!.shape === 'plant';

/** The side of a chunk, in blocks. */
export const chunkSize = 16;
/** How far light spreads, in blocks: a chunk's mesh depends on that much of its neighbours. */
export const lightRange = 8;

export type Triple = [x: number, y: number, z: number];
export const axes = [0, 1, 2] as const;
export type Axis = (typeof axes)[number];
/** In blocks. */
export interface Box {
  min: Triple;
  max: Triple;
}
