import { optionalRequire } from '../optionalRequire';

export interface UploadTarget {
  signedUrl: string;
  contentType: string;
}

type OnProgress = (loaded: number, total: number) => void;

/** Sends data to an upload URL. `fetch` can't tell how much of it was sent. */
export const uploadBlobToSignedUrl = (
  blob: Blob,
  { signedUrl, contentType }: UploadTarget,
  onProgress: OnProgress = () => {},
): Promise<void> =>
  new Promise((resolve, reject) => {
    const request = new XMLHttpRequest();
    request.open('PUT', signedUrl);
    request.setRequestHeader('Content-Type', contentType);
    request.upload.onprogress = ({ loaded, total }) => onProgress(loaded, total);
    request.onload = () =>
      request.status >= 200 && request.status < 300
        ? resolve()
        : reject(new Error(`The server answered ${request.status} ${request.statusText}`));
    request.onerror = () => reject(new Error('The connection to the server was interrupted.'));
    request.send(blob);
  });

/** Sends a file of this computer to an upload URL. The main process runs one upload of a window at a time. */
export async function localFileUpload(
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
