/** A drawing: layers that share one list of frames. It is immutable: every operation returns a new one. */
export interface PixelDocument {
  name: string;
  width: number;
  height: number;
  /** Frames per second of the preview; 0 for an image that doesn't move. */
  fps: number;
  frames: readonly Frame[];
  /** From the lowest to the topmost. */
  layers: readonly Layer[];
}

/** Where a frame comes from; empty for one that was drawn here. */
export interface Frame {
  originalResourceName?: string;
  originalLocalFilePath?: string;
  /** Its position among the resources that were opened. */
  originalIndex?: number;
}

export interface Layer {
  name: string;
  isVisible: boolean;
  /** The image that the layer has in each frame. */
  pictures: readonly Pixels[];
}

/** Row by row, a number for each pixel: red, green, blue and alpha from the lowest byte on. */
export type Pixels = Uint32Array<ArrayBuffer>;

export const largestSide = 4096;

export const emptyPixels = ({ width, height }: { width: number; height: number }): Pixels =>
  new Uint32Array(width * height);

export const createDocument = (name: string, width: number, height: number): PixelDocument => ({
  name,
  width,
  height,
  fps: 12,
  frames: [{}],
  layers: [{ name: 'Layer 1', isVisible: true, pictures: [emptyPixels({ width, height })] }],
});

/** An immutable splice. */
const spliced = <Item>(
  items: readonly Item[],
  position: number,
  removed: number,
  ...added: Item[]
): Item[] => [...items.slice(0, position), ...added, ...items.slice(position + removed)];

const moved = <Item>(items: readonly Item[], from: number, to: number): Item[] =>
  spliced(spliced(items, from, 1), to, 0, items[from]!);

const mapPictures = (
  document: PixelDocument,
  change: (pictures: readonly Pixels[], layer: number) => readonly Pixels[],
): readonly Layer[] =>
  document.layers.map((layer, index) => ({ ...layer, pictures: change(layer.pictures, index) }));

// ------------------------------------------------------------------------------------------------ Frames

export const insertFrame = (document: PixelDocument, position: number, frame: Frame = {}): PixelDocument => ({
  ...document,
  frames: spliced(document.frames, position, 0, frame),
  layers: mapPictures(document, (pictures) => spliced(pictures, position, 0, emptyPixels(document))),
});

/** The copy follows the original. */
export const duplicateFrame = (document: PixelDocument, position: number): PixelDocument => ({
  ...document,
  frames: spliced(document.frames, position + 1, 0, {}),
  layers: mapPictures(document, (pictures) => spliced(pictures, position + 1, 0, pictures[position]!)),
});

/** A drawing always has a frame: the last one is emptied instead. */
export function removeFrame(document: PixelDocument, position: number): PixelDocument {
  const rest = document.frames.length > 1 ? document : insertFrame(document, 1);
  return {
    ...rest,
    frames: spliced(rest.frames, position, 1),
    layers: mapPictures(rest, (pictures) => spliced(pictures, position, 1)),
  };
}

export const moveFrame = (document: PixelDocument, from: number, to: number): PixelDocument => ({
  ...document,
  frames: moved(document.frames, from, to),
  layers: mapPictures(document, (pictures) => moved(pictures, from, to)),
});

// ------------------------------------------------------------------------------------------------ Layers

export function insertLayer(document: PixelDocument, position: number): PixelDocument {
  const names = new Set(document.layers.map(({ name }) => name));
  let number = document.layers.length + 1;
  while (names.has(`Layer ${number}`)) number++;
  const pictures = document.frames.map(() => emptyPixels(document));
  const layer = { name: `Layer ${number}`, isVisible: true, pictures };
  return { ...document, layers: spliced(document.layers, position, 0, layer) };
}

export const removeLayer = (document: PixelDocument, position: number): PixelDocument =>
  document.layers.length > 1 ? { ...document, layers: spliced(document.layers, position, 1) } : document;

export const moveLayer = (document: PixelDocument, from: number, to: number): PixelDocument => ({
  ...document,
  layers: moved(document.layers, from, to),
});

export const changeLayer = (
  document: PixelDocument,
  position: number,
  change: Partial<Pick<Layer, 'name' | 'isVisible'>>,
): PixelDocument => ({
  ...document,
  layers: spliced(document.layers, position, 1, { ...document.layers[position]!, ...change }),
});

// ---------------------------------------------------------------------------------------------- Images

export const setPicture = (
  document: PixelDocument,
  layer: number,
  frame: number,
  picture: Pixels,
): PixelDocument => ({
  ...document,
  layers: mapPictures(document, (pictures, index) =>
    index === layer ? spliced(pictures, frame, 1, picture) : pictures,
  ),
});

/** Resizes the drawing: scales it, or keeps its content unscaled, in the middle or in the top left corner. */
export function resizeDocument(
  document: PixelDocument,
  width: number,
  height: number,
  fit: 'stretched' | 'centred' | 'top left',
): PixelDocument {
  const share = fit === 'centred' ? 0.5 : 0;
  const sourceColumn =
    fit === 'stretched'
      ? (x: number) => Math.floor(((x + 0.5) * document.width) / width)
      : (x: number) => x - Math.floor((width - document.width) * share);
  const sourceRow =
    fit === 'stretched'
      ? (y: number) => Math.floor(((y + 0.5) * document.height) / height)
      : (y: number) => y - Math.floor((height - document.height) * share);

  const resize = (picture: Pixels): Pixels => {
    const result = emptyPixels({ width, height });
    for (let y = 0; y < height; y++) {
      const row = sourceRow(y);
      if (row < 0 || row >= document.height) continue;
      for (let x = 0; x < width; x++) {
        const column = sourceColumn(x);
        if (column >= 0 && column < document.width)
          result[y * width + x] = picture[row * document.width + column]!;
      }
    }
    return result;
  };
  return { ...document, width, height, layers: mapPictures(document, (pictures) => pictures.map(resize)) };
}
