import { hashDataUrl } from '../../../../externalEditors/shared/dataUrls';
import { imageToPixels } from '../../../../externalEditors/tessel/canvases';
import {
  emptyPixels,
  type Frame,
  insertLayer,
  type PixelDocument,
  resizeDocument,
} from '../../../../externalEditors/tessel/PixelDocument';

export interface OpenedResource {
  origin: Frame & { originalResourceName: string };
  dataUrl: string;
  /** Null when it can't be read. */
  image: ImageBitmap | null;
}

/**
 * Brings a stored drawing up to date with the project, where frames may have been added, removed and moved since, and
 * images changed. What is new appears on the topmost layer. Null when nothing of the drawing is left.
 */
export function arrangeFrames(
  stored: PixelDocument,
  resourceNames: readonly (string | null)[],
  imageHashes: readonly string[],
  resources: readonly OpenedResource[],
): PixelDocument | null {
  const current = resources.map(({ origin, dataUrl }) => ({
    name: origin.originalResourceName,
    // One that can't be read has none.
    hash: dataUrl && hashDataUrl(dataUrl),
  }));
  const places = matchFrames(
    resourceNames.map((name, index) => ({ name, hash: imageHashes[index] })),
    current,
  );
  const frames = resources
    .map((resource, index) => {
      const place = places[index]!;
      const hash = imageHashes[place];
      const isChanged = resource.image && hash && hash !== current[index]!.hash;
      return { ...resource, place: isChanged ? -1 : place };
    })
    .filter(({ place, image }) => place >= 0 || image);
  if (frames.every(({ place }) => place < 0)) return null;
  const document = makeRoom(
    stored,
    frames.flatMap(({ place, image }) => (place < 0 && image ? image : [])),
  );
  const topmost = document.layers.length - 1;
  return {
    ...document,
    frames: frames.map(({ origin }) => origin),
    layers: document.layers.map((layer, index) => ({
      ...layer,
      pictures: frames.map(({ image, place }) => {
        const picture = layer.pictures[place];
        if (picture) return picture;
        return image && index === topmost ? imageToPixels(image, document) : emptyPixels(document);
      }),
    })),
  };
}

/** Saving overwrites the new images, so none may be hidden or cropped on the topmost layer. */
function makeRoom(document: PixelDocument, images: readonly ImageBitmap[]): PixelDocument {
  if (images.length === 0) return document;
  const { layers } = document;
  const width = Math.max(document.width, ...images.map((image) => image.width));
  const height = Math.max(document.height, ...images.map((image) => image.height));
  const visible = layers.at(-1)!.isVisible ? document : insertLayer(document, layers.length);
  // Saving overwrites all images: they must stay where the points of their frames are.
  return resizeDocument(visible, width, height, 'top left');
}

/**
 * For each image the index of its stored frame, or -1. Images may have been renamed, also to the name of another one, and
 * changed. A frame that was new at the last save was stored without a name: such frames are, in their order, those of the
 * images that nothing else is known of.
 */
export function matchFrames(
  stored: readonly { name: string | null; hash?: string }[],
  images: readonly { name: string; hash: string }[],
): number[] {
  const isTaken = stored.map(() => false);
  const places = images.map(() => -1);
  const match = (isSame: (frame: (typeof stored)[number], image: (typeof images)[number]) => boolean) => {
    for (const [index, image] of images.entries()) {
      if (places[index] !== -1) continue;
      const place = stored.findIndex((frame, at) => !isTaken[at] && isSame(frame, image));
      places[index] = place;
      if (place >= 0) isTaken[place] = true;
    }
  };
  match((frame, { name, hash }) => frame.name === name && frame.hash === hash);
  match((frame, { hash }) => frame.hash === hash);
  match((frame, { name }) => frame.name === name);
  match((frame) => !frame.name);
  return places;
}
