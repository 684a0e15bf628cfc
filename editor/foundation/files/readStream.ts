import { t } from '../i18n';

export class TooLargeError extends Error {}

/**
 * Reads a stream to its end, and rejects with `tooLarge` once more has arrived. Use it for all that was compressed,
 * downloads included: how much comes out can't be known before.
 */
export async function readStream(
  stream: ReadableStream<Uint8Array>,
  mostBytes: number,
  tooLarge: TooLargeError,
  mimeType = '',
): Promise<Blob> {
  let size = 0;
  const counter = new TransformStream<Uint8Array, Uint8Array>({
    transform(chunk, controller) {
      size += chunk.length;
      if (size > mostBytes) throw tooLarge;
      controller.enqueue(chunk);
    },
  });
  // A response lets the browser keep large blobs on disk.
  const response = new Response(stream.pipeThrough(counter), { headers: { 'Content-Type': mimeType } });
  return response.blob().catch((error) => {
    throw size > mostBytes ? tooLarge : error;
  });
}

const mostMegabytes = 512;

/** The body of a response, of a size that the page can take. The message completes "… can't be loaded: ". */
export function readResponse({ body, headers }: Response): Promise<Blob> {
  const tooLarge = new TooLargeError(t('the file is larger than {size} MB', { size: mostMegabytes }));
  if (!body) return Promise.resolve(new Blob());
  return readStream(body, mostMegabytes * 1024 * 1024, tooLarge, headers.get('content-type') ?? '');
}
