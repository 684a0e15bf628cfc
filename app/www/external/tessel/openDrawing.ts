import { decodeImage, deserializeDocument, imageToPixels } from '../../../../externalEditors/tessel/canvases';
import { createDocument, type PixelDocument } from '../../../../externalEditors/tessel/PixelDocument';
import type { ExternalEditorInput } from '../../../channels';
import { arrangeFrames, type OpenedResource } from './arrangeFrames';

/** What the editor kept beside the images at its last save: nothing for a drawing of one layer. */
interface StoredLayers {
  data?: string;
  resourceNames?: (string | null)[];
  /** Of the images that were saved with the layers. Older versions stored none. */
  imageHashes?: string[];
}

/** The drawing that the input describes. It is an existing one when something of it is left. */
export async function openDrawing(
  input: ExternalEditorInput,
): Promise<{ document: PixelDocument; isExisting: boolean }> {
  const resources = await openResources(input.resources);
  const document =
    (await restoreLayers((input.externalEditorData ?? {}) as StoredLayers, resources)) ??
    flatten(input.name, resources);
  return document
    ? { document: { ...document, fps: input.fps ?? 0 }, isExisting: true }
    : { document: createDocument('New Animation', 64, 64), isExisting: false };
}

const openResources = (resources: ExternalEditorInput['resources']): Promise<OpenedResource[]> =>
  Promise.all(
    resources.map(async ({ name, dataUrl, localFilePath }, index) => {
      const origin = {
        originalResourceName: name,
        originalLocalFilePath: localFilePath,
        originalIndex: index,
      };
      try {
        return { origin, dataUrl, image: dataUrl ? await decodeImage(dataUrl) : null };
      } catch (error) {
        console.error('Unable to load', name, error);
        return { origin, dataUrl, image: null };
      }
    }),
  );

/** One frame for each image that can be read, all as large as the largest. */
function flatten(name: string, resources: readonly OpenedResource[]): PixelDocument | null {
  const opened = resources.flatMap(({ origin, image }) => (image ? [{ origin, image }] : []));
  if (opened.length === 0) return null;
  const width = Math.max(...opened.map(({ image }) => image.width));
  const height = Math.max(...opened.map(({ image }) => image.height));
  const document = createDocument(name, width, height);
  const pictures = opened.map(({ image }) => imageToPixels(image, document));
  const [layer] = document.layers;
  return { ...document, frames: opened.map(({ origin }) => origin), layers: [{ ...layer!, pictures }] };
}

async function restoreLayers(
  { data, resourceNames, imageHashes = [] }: StoredLayers,
  resources: readonly OpenedResource[],
): Promise<PixelDocument | null> {
  if (!data) return null;
  if (!Array.isArray(resourceNames)) {
    console.error('Missing resourceNames. Loading flattened images instead...');
    return null;
  }
  try {
    const stored = await deserializeDocument(data, resourceNames.length);
    return arrangeFrames(stored, resourceNames, imageHashes, resources);
  } catch (error) {
    const problem = error instanceof SyntaxError ? 'Parsing json failed.' : 'Loading tessel data failed.';
    console.error(`${problem} Loading flattened images instead...`, error);
    return null;
  }
}
