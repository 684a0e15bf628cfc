import { t } from '../i18n';

export class TooLargeError extends Error {}

/** Reads a stream to its end, and rejects with `tooLarge` once more has arrived. */
async function readLimited<Content>(
  stream: ReadableStream<Uint8Array>,
  mostBytes: number,
  tooLarge: Error,
  mimeType: string,
  read: (response: Response) => Promise<Content>,
): Promise<Content> {
  let size = 0;
  const counter = new TransformStream<Uint8Array, Uint8Array>({
    transform(chunk, controller) {
      size += chunk.length;
      if (size > mostBytes) throw tooLarge;
      controller.enqueue(chunk);
    },
  });
  const response = new Response(stream.pipeThrough(counter), { headers: { 'Content-Type': mimeType } });
  return read(response).catch((error) => {
    throw size > mostBytes ? tooLarge : error;
  });
}

/**
 * Use it for all that was compressed, downloads included: how much comes out can't be known before. The browser keeps
 * large blobs on disk.
 */
export const readStream = (
  stream: ReadableStream<Uint8Array>,
  mostBytes: number,
  tooLarge: TooLargeError,
  mimeType = '',
): Promise<Blob> => readLimited(stream, mostBytes, tooLarge, mimeType, (response) => response.blob());

/** What a service answers. A few kilobytes can unpack to gigabytes, which would freeze the page. */
export const readAnswerText = async (
  { body }: Response,
  tooLarge: Error,
  mostMegabytes = 64,
): Promise<string> =>
  body ? readLimited(body, mostMegabytes * 1024 * 1024, tooLarge, '', (response) => response.text()) : '';

const mostMegabytes = 512;
const mostResponseBytes = mostMegabytes * 1024 * 1024;
const makeTooLargeError = () =>
  new TooLargeError(t('the file is larger than {size} MB', { size: mostMegabytes }));

/** The body of a response, of a size that the page can take. The message completes "… can't be loaded: ". */
export function readResponse({ body, headers }: Response): Promise<Blob> {
  if (!body) return Promise.resolve(new Blob());
  return readStream(body, mostResponseBytes, makeTooLargeError(), headers.get('content-type') ?? '');
}

/** The same for what is used at once: it spares small files the way through the process that keeps the blobs. */
export async function readResponseBytes({ body }: Response): Promise<ArrayBuffer> {
  const chunks: Uint8Array[] = [];
  let size = 0;
  const reader = body?.getReader();
  for (let read = await reader?.read(); read && !read.done; read = await reader?.read()) {
    chunks.push(read.value);
    size += read.value.length;
    if (size <= mostResponseBytes) continue;
    void reader?.cancel();
    throw makeTooLargeError();
  }
  const bytes = new Uint8Array(size);
  let at = 0;
  for (const chunk of chunks) {
    bytes.set(chunk, at);
    at += chunk.length;
  }
  return bytes.buffer;
}
