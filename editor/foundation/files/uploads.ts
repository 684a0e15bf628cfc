import { optionalRequire } from '../optionalRequire';

export interface UploadTarget {
  signedUrl: string;
  contentType: string;
}

type OnProgress = (loaded: number, total: number) => void;

/** In milliseconds. A slow upload may take as long as it needs, but not stand still. */
const longestSilence = 60_000;

interface SendOptions {
  method: 'POST' | 'PUT';
  contentType: string;
  withCredentials?: boolean;
  onProgress?: OnProgress;
  signal?: AbortSignal;
}

/** Sends data, and returns the status of the answer. `fetch` can't tell how much of it was sent. */
export const sendBlob = (
  blob: Blob,
  url: string,
  { method, contentType, withCredentials = false, onProgress, signal }: SendOptions,
): Promise<number> =>
  new Promise((resolve, reject) => {
    signal?.throwIfAborted();
    const request = new XMLHttpRequest();
    const cancel = () => request.abort();
    signal?.addEventListener('abort', cancel);
    let timer: ReturnType<typeof setTimeout> | undefined;
    const waitForSign = () => {
      clearTimeout(timer);
      timer = setTimeout(() => request.abort(), longestSilence);
    };
    request.open(method, url);
    request.withCredentials = withCredentials;
    request.setRequestHeader('Content-Type', contentType);
    request.upload.onprogress = ({ loaded, total }) => {
      waitForSign();
      onProgress?.(loaded, total);
    };
    request.onload = () => resolve(request.status);
    request.onerror = request.onabort = () =>
      reject(signal?.aborted ? signal.reason : new TypeError('Network error'));
    request.onloadend = () => {
      clearTimeout(timer);
      signal?.removeEventListener('abort', cancel);
    };
    waitForSign();
    request.send(blob);
  });

/** Sends data to an upload URL. */
export async function uploadBlobToSignedUrl(
  blob: Blob,
  { signedUrl, contentType }: UploadTarget,
  onProgress?: OnProgress,
): Promise<void> {
  const status = await sendBlob(blob, signedUrl, { method: 'PUT', contentType, onProgress });
  if (status < 200 || status >= 300) throw new Error(`The server answered ${status}.`);
}

async function sendLocalFile(
  path: string,
  { signedUrl, contentType }: UploadTarget,
  onProgress: OnProgress,
): Promise<void> {
  const channels = optionalRequire('channels');
  if (!channels) throw new Error('No support for local file upload');
  const unsubscribe: (() => void)[] = [];
  try {
    await new Promise<void>((resolve, reject) => {
      unsubscribe.push(
        channels.on('local-file-upload-progress', onProgress),
        channels.on('local-file-upload-done', (error) => (error ? reject(error) : resolve())),
      );
      channels.send('local-file-upload', path, { signedUrl, contentType });
    });
  } finally {
    for (const stop of unsubscribe) stop();
  }
}

let lastUpload: Promise<unknown> = Promise.resolve();

/**
 * Sends a file of this computer to an upload URL. One starts after the other: the main process doesn't say which of them
 * has ended.
 */
export function localFileUpload(path: string, target: UploadTarget, onProgress: OnProgress): Promise<void> {
  const upload = lastUpload.then(() => sendLocalFile(path, target, onProgress));
  lastUpload = upload.catch(() => {});
  return upload;
}
