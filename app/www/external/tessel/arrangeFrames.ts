import { imageToPixels } from '../../../../externalEditors/tessel/canvases';
import {
  emptyPixels,
  type Frame,
  type PixelDocument,
} from '../../../../externalEditors/tessel/PixelDocument';

export interface OpenedResource {
  origin: Frame & { originalResourceName: string };
  /** Null when it can't be read. */
  image: ImageBitmap | null;
}

/**
 * Brings a stored drawing up to date with the project, where frames may have been added, removed and moved since.
 * What was added appears on the topmost layer.
 */
export function arrangeFrames(
  document: PixelDocument,
  resourceNames: readonly (string | null)[],
  resources: readonly OpenedResource[],
): PixelDocument {
  const places = matchFrames(
    resourceNames,
    resources.map(({ origin }) => origin.originalResourceName),
  );
  const frames = resources
    .map((resource, index) => ({ ...resource, place: places[index]! }))
    .filter(({ place, image }) => place >= 0 || image);
  const topmost = document.layers.length - 1;
  return {
    ...document,
    frames: frames.map(({ origin }) => origin),
    layers: document.layers.map((layer, index) => ({
      ...layer,
      pictures: frames.map(({ image, place }) => {
        const stored = layer.pictures[place];
        if (stored) return stored;
        return image && index === topmost
          ? imageToPixels(image, document, { isCentred: true })
          : emptyPixels(document);
      }),
    })),
  };
}

/**
 * For each name the index of its stored frame, or -1. A frame that was new at the last save was stored without a name:
 * such frames are, in their order, those of the names that nothing else is known of.
 */
export function matchFrames(storedNames: readonly (string | null)[], names: readonly string[]): number[] {
  const isTaken = storedNames.map(() => false);
  const take = (name: string | null): number => {
    const place = storedNames.findIndex((stored, index) => !isTaken[index] && (stored ?? null) === name);
    if (place >= 0) isTaken[place] = true;
    return place;
  };
  const places = names.map(take);
  return places.map((place) => (place >= 0 ? place : take(null)));
}
