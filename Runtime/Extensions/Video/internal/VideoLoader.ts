/*
 * Keeps loaded videos by resource name. `load` fetches the file, wraps it in an object URL and
 * lets a temporary element read its metadata; `get` then hands out the entry until `unload`
 * revokes the URL and forgets it.
 */
import type { ResourceData } from '@core/tables/savedFormat';
import { loadFile, makeMediaFile, type ResourceLoader, releaseMediaElement } from '@runtime/engine';

export interface LoadedVideo {
  readonly url: string;
  readonly width: number;
  readonly height: number;
  /** In seconds. */
  readonly duration: number;
}

/**
 * Loads videos whole, like other resources. Their size is then known when a scene starts, and they can be drawn and
 * sought whatever serves the game.
 */
export class VideoLoader implements ResourceLoader {
  private readonly videos = new Map<string, LoadedVideo>();

  async load(resource: ResourceData, fileUrl: string): Promise<void> {
    const url = URL.createObjectURL(makeMediaFile(await loadFile(fileUrl, 'arraybuffer')));
    const video = document.createElement('video');
    try {
      await new Promise((resolve, reject) => {
        video.onloadedmetadata = resolve;
        video.onerror = () => reject(new Error('the file is no video that this browser can play'));
        video.preload = 'metadata';
        video.src = url;
      });
      // Waits for the metadata: before that, an element reports a size of 0 and a duration of NaN.
      this.videos.set(resource.name, {
        url,
        width: video.videoWidth,
        height: video.videoHeight,
        duration: video.duration,
      });
    } catch (error) {
      // No entry holds this URL after a failure, so `unload` could not free its file later.
      URL.revokeObjectURL(url);
      throw error;
    } finally {
      releaseMediaElement(video);
    }
  }
  unload({ name }: ResourceData): void {
    URL.revokeObjectURL(this.videos.get(name)?.url ?? '');
    this.videos.delete(name);
  }
  get(name: string): LoadedVideo | null {
    return this.videos.get(name) ?? null;
  }
}
