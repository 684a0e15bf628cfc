import { t } from '../i18n';

export class TooLargeError extends Error {}

const megabyte = 1024 * 1024;
const mostMegabytes = 512;

/** The message completes "… can't be loaded: ". */
const makeTooLargeError = () =>
  new TooLargeError(t('the file is larger than {size} MB', { size: mostMegabytes }));

/**
 * Reads a response to its end, and rejects with `tooLarge` once more has arrived: a few kilobytes can unpack to
 * gigabytes, which would freeze the page.
 */
async function read<Content>(
  { body, headers }: Response,
  takeContent: (response: Response) => Promise<Content>,
  tooLarge: Error,
  mostBytes: number,
): Promise<Content> {
  let size = 0;
  const counter = new TransformStream<Uint8Array, Uint8Array>({
    transform(chunk, controller) {
      size += chunk.length;
      if (size > mostBytes) throw tooLarge;
      controller.enqueue(chunk);
    },
  });
  return takeContent(new Response(body?.pipeThrough(counter), { headers })).catch((error) => {
    throw size > mostBytes ? tooLarge : error;
  });
}

/** The browser keeps large blobs on disk. */
export const readResponse = (
  response: Response,
  tooLarge: Error = makeTooLargeError(),
  mostBytes = mostMegabytes * megabyte,
): Promise<Blob> => read(response, (limited) => limited.blob(), tooLarge, mostBytes);

/** For what is used at once: it spares small files the way through the process that keeps the blobs. */
export const readResponseBytes = (response: Response): Promise<ArrayBuffer> =>
  read(response, (limited) => limited.arrayBuffer(), makeTooLargeError(), mostMegabytes * megabyte);

/** Null if the file can't be fetched. Rejects only when it is too large. */
export const fetchBytes = (url: string): Promise<ArrayBuffer | null> =>
  fetch(url)
    .then((response) => (response.ok ? readResponseBytes(response) : null))
    .catch((error) => {
      if (error instanceof TooLargeError) throw error;
      return null;
    });

/** For what a service answers. */
export const readAnswerText = (response: Response, tooLarge: Error, mostMegabytes = 64): Promise<string> =>
  read(response, (limited) => limited.text(), tooLarge, mostMegabytes * megabyte);
