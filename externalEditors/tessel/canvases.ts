import { readDataUrl } from '../shared/dataUrls';
import type { PixelDocument, Pixels } from './PixelDocument';

interface Size {
  width: number;
  height: number;
}

export function createCanvas({ width, height }: Size): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  return canvas;
}

/**
 * Without smoothing, so that pixels stay pixels. The canvas is kept in memory: on a graphics card, it would be empty after
 * a reset, for instance by an update of the driver, and would be saved so.
 */
export function getContext(canvas: HTMLCanvasElement): CanvasRenderingContext2D {
  const context = canvas.getContext('2d', { willReadFrequently: true });
  if (!context) throw new Error('The browser has no memory left for another picture.');
  context.imageSmoothingEnabled = false;
  return context;
}

/** Images are immutable once they are part of a drawing, so their canvases are cached. */
const canvasOfPicture = new WeakMap<Pixels, HTMLCanvasElement>();

function toCanvas(picture: Pixels, size: Size): HTMLCanvasElement {
  let canvas = canvasOfPicture.get(picture);
  if (!canvas) {
    canvas = createCanvas(size);
    putPixels(canvas, picture);
    canvasOfPicture.set(picture, canvas);
  }
  return canvas;
}

function putPixels(canvas: HTMLCanvasElement, picture: Pixels): void {
  const bytes = new Uint8ClampedArray(picture.buffer);
  getContext(canvas).putImageData(new ImageData(bytes, canvas.width, canvas.height), 0, 0);
}

const readPixels = (canvas: HTMLCanvasElement): Pixels =>
  new Uint32Array(getContext(canvas).getImageData(0, 0, canvas.width, canvas.height).data.buffer);

/** Converts an image to one of a given size, at the top left corner. */
export function imageToPixels(image: ImageBitmap, size: Size): Pixels {
  const canvas = createCanvas(size);
  getContext(canvas).drawImage(image, 0, 0);
  return readPixels(canvas);
}

/** Draws what is seen of a frame. A layer that is being painted on can be given as a canvas of its own. */
export function drawFrame(
  target: HTMLCanvasElement,
  document: PixelDocument,
  frame: number,
  painted?: { layer: number; canvas: HTMLCanvasElement },
): void {
  const context = getContext(target);
  context.imageSmoothingEnabled = target.width < document.width;
  context.clearRect(0, 0, target.width, target.height);
  document.layers.forEach(({ isVisible, pictures }, layer) => {
    if (!isVisible) return;
    const canvas = painted?.layer === layer ? painted.canvas : toCanvas(pictures[frame]!, document);
    context.drawImage(canvas, 0, 0, target.width, target.height);
  });
}

/** A frame with all of its layers, as a PNG image. */
export function renderFrame(document: PixelDocument, frame: number): string {
  const canvas = createCanvas(document);
  drawFrame(canvas, document, frame);
  return canvas.toDataURL('image/png');
}

// ------------------------------------------------------------------------------------------ Stored drawings

const modelVersion = 2;
const widestSheet = 8192;

interface StoredDocument {
  modelVersion: number;
  tessel: {
    name: string;
    description: string;
    fps: number;
    width: number;
    height: number;
    /** JSON strings of `StoredLayer`. */
    layers: string[];
  };
}

interface StoredLayer {
  name: string;
  isHidden?: boolean;
  frameCount: number;
  /** A sprite sheet of all frames, which wraps when a row gets too wide. */
  base64PNG: string;
}

function layOutSheet({ width, height }: Size, frameCount: number) {
  const columns = Math.min(frameCount, Math.max(1, Math.floor(widestSheet / width)));
  const positionOf = (frame: number): [x: number, y: number] => [
    (frame % columns) * width,
    Math.floor(frame / columns) * height,
  ];
  return { width: columns * width, height: Math.ceil(frameCount / columns) * height, positionOf };
}

export function serializeDocument(document: PixelDocument): string {
  const frameCount = document.frames.length;
  const sheet = layOutSheet(document, frameCount);
  const layers = document.layers.map(({ name, isVisible, pictures }) => {
    const canvas = createCanvas(sheet);
    pictures.forEach((picture, frame) => {
      getContext(canvas).drawImage(toCanvas(picture, document), ...sheet.positionOf(frame));
    });
    const layer: StoredLayer = { name, frameCount, base64PNG: canvas.toDataURL('image/png') };
    return JSON.stringify(isVisible ? layer : { ...layer, isHidden: true });
  });
  const { name, fps, width, height } = document;
  const stored: StoredDocument = {
    modelVersion,
    tessel: { name, description: '', fps, width, height, layers },
  };
  return JSON.stringify(stored);
}

/** Throws when the text isn't a stored drawing. Reads only its first frames, up to a given number. */
export async function deserializeDocument(text: string, mostFrames: number): Promise<PixelDocument> {
  const { tessel }: StoredDocument = JSON.parse(text);
  const { name, fps, width, height } = tessel;
  const layers = await Promise.all(
    tessel.layers.map(async (layerText) => {
      const { name, isHidden, frameCount, base64PNG }: StoredLayer = JSON.parse(layerText);
      const image = await decodeImage(base64PNG);
      const sheet = layOutSheet({ width, height }, frameCount);
      // A short text can claim a billion frames.
      const areCounts = [width, height, frameCount].every(
        (count) => Number.isSafeInteger(count) && count > 0,
      );
      if (!areCounts || sheet.width > image.width || sheet.height > image.height)
        throw new Error("The frames of the stored drawing don't fit its images.");
      const pictures = Array.from({ length: Math.min(frameCount, mostFrames) }, (_, frame) => {
        const canvas = createCanvas({ width, height });
        const [x, y] = sheet.positionOf(frame);
        getContext(canvas).drawImage(image, -x, -y);
        return readPixels(canvas);
      });
      return { name, isVisible: !isHidden, pictures };
    }),
  );
  const frameCount = layers[0]?.pictures.length ?? 0;
  if (frameCount === 0 || layers.some(({ pictures }) => pictures.length !== frameCount))
    throw new Error('The layers of the stored drawing have different frames.');
  return { name, fps, width, height, layers, frames: layers[0]!.pictures.map(() => ({})) };
}

export const decodeImage = async (dataUrl: string): Promise<ImageBitmap> =>
  createImageBitmap(await readDataUrl(dataUrl));
