import { createReadStream } from 'node:fs';
import { stat } from 'node:fs/promises';
import { request as requestPlain } from 'node:http';
import { request as requestSecure } from 'node:https';
import { pipeline, Transform } from 'node:stream';

export interface UploadOptions {
  signedUrl: string;
  contentType: string;
}

/** In milliseconds. A slow upload may take as long as it needs, but not stand still. */
const longestSilence = 60_000;

/**
 * Sends a file to an upload URL. `fetch` won't do: it times out after five minutes without a response, however large
 * the file.
 */
export async function uploadLocalFile(
  localFilePath: string,
  { signedUrl, contentType }: UploadOptions,
  onProgress: (bytesRead: number, size: number) => void,
  longestSilenceMs = longestSilence,
): Promise<void> {
  const { size } = await stat(localFilePath);
  if (!size) throw new Error(`Unable to find the size - or empty size - for ${localFilePath}`);

  let bytesRead = 0;
  const counter = new Transform({
    transform(chunk, _, done) {
      bytesRead += chunk.length;
      onProgress(bytesRead, size);
      done(null, chunk);
    },
  });
  const startRequest = new URL(signedUrl).protocol === 'https:' ? requestSecure : requestPlain;
  const request = startRequest(signedUrl, {
    method: 'PUT',
    headers: { 'Content-Type': contentType, 'Content-Length': size },
  });
  try {
    await new Promise<void>((resolve, reject) => {
      request.setTimeout(longestSilenceMs, () => reject(new Error('The server has stopped answering.')));
      request.on('response', ({ statusCode = 0, statusMessage }) => {
        if (statusCode >= 200 && statusCode < 300) resolve();
        else reject(new Error(`The server answered ${statusCode} ${statusMessage}`));
      });
      request.on('error', reject);
      pipeline(createReadStream(localFilePath), counter, request, (error) => error && reject(error));
    });
  } finally {
    request.destroy();
  }
}
