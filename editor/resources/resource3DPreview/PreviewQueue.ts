import { fetchResourceFile } from '../fetchResourceFile';
import { fallbackImagePath, getCachedResource3DPreview, setCachedResource3DPreview } from './previewCache';
import { Resource3DPreviewWorkerClient } from './Resource3DPreviewWorkerClient';

type Client = Pick<Resource3DPreviewWorkerClient, 'renderModel' | 'terminate'>;

interface Request {
  url: string;
  waiting: ((preview: string) => void)[];
  download?: Promise<ArrayBuffer | null>;
}

const download = (url: string): Promise<ArrayBuffer | null> =>
  fetchResourceFile(url).catch((error: unknown) => {
    console.error('Error fetching 3D model resource:', error);
    return null;
  });

/** Renders one model at a time, which bounds the memory, and downloads the next one meanwhile. */
export class PreviewQueue {
  private requests: Request[] = [];
  /** Started by the first request: most sessions show no 3D model. */
  private client: Client | null = null;

  constructor(private readonly makeClient: () => Client = () => new Resource3DPreviewWorkerClient()) {}

  readonly getResourcePreview = (url: string): Promise<string> =>
    new Promise((resolve) => {
      const cached = getCachedResource3DPreview(url);
      if (cached) return resolve(cached);
      const queued = this.requests.find((request) => request.url === url);
      if (queued) queued.waiting.push(resolve);
      else if (this.requests.push({ url, waiting: [resolve] }) === 1) void this.process(this.requests);
    });

  private async process(requests: Request[]): Promise<void> {
    while (requests[0]) {
      const { url, waiting } = requests[0];
      for (const request of requests.slice(0, 2)) request.download ??= download(request.url);
      const data = await requests[0].download;
      if (requests !== this.requests) return;
      const preview = data ? await this.render(url, data) : fallbackImagePath;
      if (requests !== this.requests) return;
      setCachedResource3DPreview(url, preview);
      requests.shift();
      for (const resolve of waiting) resolve(preview);
    }
  }

  private async render(url: string, data: ArrayBuffer): Promise<string> {
    try {
      this.client ??= this.makeClient();
      return await this.client.renderModel(url, data, url.slice(0, url.lastIndexOf('/') + 1));
    } catch (error) {
      console.error('Error rendering 3D model:', error);
      return fallbackImagePath;
    }
  }

  /** Drops the requests and stops the worker. A new request starts another one. */
  stop(): void {
    for (const resolve of this.requests.flatMap(({ waiting }) => waiting)) resolve(fallbackImagePath);
    this.requests = [];
    this.client?.terminate();
    this.client = null;
  }
}
