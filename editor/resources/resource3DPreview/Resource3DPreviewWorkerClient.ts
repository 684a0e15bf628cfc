import { loadDracoDecoderFiles } from '@foundation/files/dracoDecoder';
import type { Resource3DPreviewReply, Resource3DPreviewRequest } from './messages';
import { fallbackImagePath } from './previewCache';

/** Talks to the worker that renders thumbnails. One request at a time; every failure ends in the fallback image. */
export class Resource3DPreviewWorkerClient {
  private readonly worker = new Worker(new URL('./resource3DPreview.worker.ts', import.meta.url), {
    type: 'module',
  });
  private hasCrashed = false;
  private settleRequest: (reply: Resource3DPreviewReply | null) => void = () => {};
  private readonly initializationPromise = this.initialize();

  private async initialize(): Promise<boolean> {
    this.worker.onmessage = ({ data }) => this.settleRequest(data);
    this.worker.onerror = (event) => {
      console.error('Worker error:', event);
      this.hasCrashed = true;
      this.settleRequest(null);
    };
    const files = await loadDracoDecoderFiles().catch((error: unknown) => {
      console.error("Can't read the Draco decoder files:", error);
      return null;
    });
    if (this.hasCrashed) return false;
    const reply = await this.request({ type: 'INIT', dracoDecoderFiles: files }, Object.values(files ?? {}));
    return reply?.type === 'INIT' && reply.success;
  }

  private request(message: Resource3DPreviewRequest, transfer: Transferable[]) {
    return new Promise<Resource3DPreviewReply | null>((resolve) => {
      this.settleRequest = resolve;
      this.worker.postMessage(message, transfer);
    });
  }

  async renderModel(resourceUrl: string, resourceData: ArrayBuffer, basePath: string): Promise<string> {
    if (!(await this.initializationPromise)) return fallbackImagePath;
    const reply = await this.request({ type: 'RENDER_MODEL', resourceUrl, resourceData, basePath }, [
      resourceData,
    ]);
    if (reply?.type === 'RENDER_ERROR') console.error('Worker error rendering 3D model:', reply.error);
    return reply?.type === 'RENDER_COMPLETE' ? reply.screenshot : fallbackImagePath;
  }

  terminate(): void {
    this.worker.terminate();
    this.hasCrashed = true;
    this.settleRequest(null);
  }
}
