/** The thumbnails of 3D models, by the URL of their file. */

/** Shown for a model that can't be rendered. */
export const fallbackImagePath = 'JsPlatform/Extensions/3d_model.svg';

type Requester = (url: string) => Promise<unknown>;

/** One entry for each file: a file that changed keeps its former thumbnail until the new one is there. */
const previews = new Map<string, { url: string; preview: string }>();
const requestedUrls = new Set<string>();
const listeners = new Set<() => void>();
let requester: Requester | null = null;
let isNotificationScheduled = false;
let updatesCount = 0;

const getCacheKey = (url: string): string => url.replace(/\?cache=\d+$/, '');

function release(preview: string): void {
  if (preview.startsWith('blob:')) URL.revokeObjectURL(preview);
}

export function getCachedResource3DPreview(url: string): string | null {
  const entry = previews.get(getCacheKey(url));
  return entry?.url === url ? entry.preview : null;
}

export function setCachedResource3DPreview(url: string, preview: string): void {
  const former = previews.get(getCacheKey(url));
  if (former && former.preview !== preview) release(former.preview);
  previews.set(getCacheKey(url), { url, preview });
  updatesCount++;
  notifyListeners();
}

function clearResource3DPreviewCache(): void {
  for (const { preview } of previews.values()) release(preview);
  previews.clear();
  requestedUrls.clear();
}

export function setResource3DPreviewRequester(newRequester: Requester | null): void {
  requester = newRequester;
  if (!requester) clearResource3DPreviewCache();
}

/** How many thumbnails have arrived. */
export const getResource3DPreviewUpdatesCount = (): number => updatesCount;

/** The listener is called at most once a frame, when thumbnails have arrived. */
export function subscribeToResource3DPreviewUpdates(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

function notifyListeners(): void {
  if (isNotificationScheduled) return;
  isNotificationScheduled = true;
  requestAnimationFrame(() => {
    isNotificationScheduled = false;
    for (const listener of [...listeners]) listener();
  });
}

/** Returns at once what there is, possibly from an older version of the file, and has the model rendered if needed. */
export function getResource3DPreviewOrRequest(url: string): string | null {
  const entry = previews.get(getCacheKey(url));
  if (entry?.url !== url && !requestedUrls.has(url)) {
    requestedUrls.add(url);
    // Callers are in the middle of rendering components.
    queueMicrotask(() => {
      if (requester) void requester(url);
      else requestedUrls.delete(url);
    });
  }
  return entry?.preview ?? null;
}
