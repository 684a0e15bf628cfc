/** Renders 3D model thumbnails in a worker, since that would block the page. Handles one request at a time. */

import type { DracoDecoderFiles } from '@foundation/files/dracoDecoder';
import { DRACOLoader } from 'three/examples/jsm/loaders/DRACOLoader.js';
import { ModelPhotographer } from './ModelPhotographer';
import type { Resource3DPreviewReply, Resource3DPreviewRequest } from './messages';

let photographer: ModelPhotographer | null = null;

const reply = (message: Resource3DPreviewReply): void => globalThis.postMessage(message);

function makeDracoLoader({ dracoWasmWrapperJs, dracoDecoderWasm }: DracoDecoderFiles): DRACOLoader | null {
  try {
    const urlOf = (content: ArrayBuffer, type: string) => URL.createObjectURL(new Blob([content], { type }));
    return new DRACOLoader().setWorkerLimit(1).setDecoderPath({
      js: urlOf(dracoWasmWrapperJs, 'text/javascript'),
      wasm: urlOf(dracoDecoderWasm, 'application/wasm'),
    });
  } catch (error) {
    console.error('Unable to create the Draco loader:', error);
    return null;
  }
}

function initialize(dracoDecoderFiles: DracoDecoderFiles | null): void {
  try {
    photographer = new ModelPhotographer(dracoDecoderFiles && makeDracoLoader(dracoDecoderFiles));
    reply({ type: 'INIT', success: true });
  } catch (error) {
    console.error("Can't initialize the 3D model renderer:", error);
    reply({ type: 'INIT', success: false });
  }
}

async function renderModel(request: Extract<Resource3DPreviewRequest, { type: 'RENDER_MODEL' }>) {
  const { resourceUrl, resourceData, basePath } = request;
  try {
    if (!photographer) throw new Error('Renderer not initialized');
    const picture = await photographer.photograph(resourceData, basePath);
    reply({ type: 'RENDER_COMPLETE', resourceUrl, screenshot: URL.createObjectURL(picture) });
  } catch (error) {
    const message = (error instanceof Error && error.message) || 'Unknown error';
    reply({ type: 'RENDER_ERROR', resourceUrl, error: message, originalEvent: JSON.stringify(request) });
  }
}

globalThis.onmessage = ({ data: request }: MessageEvent<Resource3DPreviewRequest>) => {
  if (request.type === 'INIT') initialize(request.dracoDecoderFiles);
  else if (request.type === 'RENDER_MODEL') void renderModel(request);
  else console.error('Unknown message type:', (request as { type: unknown }).type);
};
