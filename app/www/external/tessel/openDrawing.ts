import type { ExternalEditorInput } from '../../../channels';
import { arrangeFrames, type OpenedImage } from './arrangeFrames';
import { decodeImage, deserializeDocument, imageToPixels } from './tessel-editor/canvases';
import { createDocument, type PixelDocument } from './tessel-editor/PixelDocument';

/** What the editor kept beside the images at its last save: nothing for a drawing of one layer. */
interface StoredLayers {
  data?: string;
  resourceNames?: (string | null)[];
}

/** The drawing that the input describes. It is an existing one when at least one image could be opened. */
export async function openDrawing(
  input: ExternalEditorInput,
): Promise<{ document: PixelDocument; isExisting: boolean }> {
  const images = await openImages(input.resources);
  if (images.length === 0) return { document: createDocument('New Animation', 64, 64), isExisting: false };
  const layered = await restoreLayers((input.externalEditorData ?? {}) as StoredLayers, images);
  return { document: { ...(layered ?? flatten(input.name, images)), fps: input.fps ?? 0 }, isExisting: true };
}

async function openImages(resources: ExternalEditorInput['resources']): Promise<OpenedImage[]> {
  const images = await Promise.all(
    resources.map(async ({ name, dataUrl, localFilePath }, index) => {
      if (!dataUrl) return null;
      const origin = {
        originalResourceName: name,
        originalLocalFilePath: localFilePath,
        originalIndex: index,
      };
      try {
        return { origin, image: await decodeImage(dataUrl) };
      } catch (error) {
        console.error('Unable to load', name, error);
        return null;
      }
    }),
  );
  return images.filter((image) => image !== null);
}

/** One frame for each image, all as large as the largest. */
function flatten(name: string, images: OpenedImage[]): PixelDocument {
  const width = Math.max(...images.map(({ image }) => image.width));
  const height = Math.max(...images.map(({ image }) => image.height));
  const document = createDocument(name, width, height);
  const pictures = images.map(({ image }) => imageToPixels(image, document));
  const [layer] = document.layers;
  return { ...document, frames: images.map(({ origin }) => origin), layers: [{ ...layer!, pictures }] };
}

async function restoreLayers(
  { data, resourceNames }: StoredLayers,
  images: OpenedImage[],
): Promise<PixelDocument | null> {
  if (!data) return null;
  if (!resourceNames) {
    console.error('Missing resourceNames. Loading flattened images instead...');
    return null;
  }
  try {
    return arrangeFrames(await deserializeDocument(data), resourceNames, images);
  } catch (error) {
    console.error('Loading tessel data failed. Loading flattened images instead...', error);
    return null;
  }
}
