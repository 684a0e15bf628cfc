/** A page of nothing but the foundation's workers, for tests. */
import { serializeToJSONInBackground } from '@editor/project/serialization/backgroundSerializer/BackgroundSerializer';
import type {
  Resource3DPreviewReply,
  Resource3DPreviewRequest,
} from '@editor/resources/resource3DPreview/messages';
import { loadCoreLibrary } from '../bootstrap/loadCoreLibrary';
import { loadDracoDecoderFiles } from '../files/dracoDecoder';

const photographer = new Worker(
  new URL('../../resources/resource3DPreview/resource3DPreview.worker.ts', import.meta.url),
  { type: 'module' },
);

/** Sends one request and returns the response. */
const ask = (request: Resource3DPreviewRequest) =>
  new Promise<Resource3DPreviewReply>((resolve, reject) => {
    photographer.onmessage = ({ data }) => resolve(data);
    photographer.onerror = (event) => reject(new Error(event.message));
    photographer.postMessage(request);
  });

/** The margin around the content of an image: the narrowest of its four sides. */
async function measureMargin(url: string): Promise<number> {
  const picture = await createImageBitmap(await (await fetch(url)).blob());
  const context = new OffscreenCanvas(picture.width, picture.height).getContext('2d')!;
  context.drawImage(picture, 0, 0);
  const { data, width, height } = context.getImageData(0, 0, picture.width, picture.height);
  let margin = Math.min(width, height);
  for (let x = 0; x < width; x++)
    for (let y = 0; y < height; y++)
      if (data[(y * width + x) * 4 + 3]! > 0) margin = Math.min(margin, x, y, width - 1 - x, height - 1 - y);
  return margin;
}

export const workersPage = {
  ask,
  measureMargin,
  loadDracoDecoderFiles,
  async saveProject(name: string): Promise<string> {
    await loadCoreLibrary();
    const project = new vn.Project();
    project.setName(name);
    return serializeToJSONInBackground(project);
  },
};
Object.assign(globalThis, { workersPage });
