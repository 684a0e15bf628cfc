/**
 * Requests that end when they should. Node.js collects the signals of `AbortSignal.any`, and what `fetch` listens with,
 * as garbage while a response is still on its way: neither the user nor a time limit could end it then.
 */

/** Returns a signal that aborts after a time, and with the given one. */
export function limitTime(signal: AbortSignal | null, milliseconds: number): AbortSignal {
  const limited = new AbortController();
  const cancel = () => limited.abort(signal?.reason);
  if (signal?.aborted) cancel();
  signal?.addEventListener('abort', cancel, { once: true });
  setTimeout(
    () => limited.abort(new DOMException('It took too long.', 'TimeoutError')),
    milliseconds,
  ).unref();
  return limited.signal;
}

/** What arrives of a response, until the signal of its request aborts. */
export const readBody = ({ body }: Response, signal: AbortSignal): AsyncIterable<Uint8Array> =>
  (body ?? new Blob().stream()).pipeThrough(new TransformStream<Uint8Array, Uint8Array>(), { signal });

/** Returns all of a response, or null when there is more of it than that. */
export async function readWhole(
  response: Response,
  signal: AbortSignal,
  mostBytes: number,
): Promise<Buffer | null> {
  const pieces: Uint8Array[] = [];
  let size = 0;
  // Leaving the loop ends the download.
  for await (const piece of readBody(response, signal)) {
    size += piece.length;
    if (size > mostBytes) return null;
    pieces.push(piece);
  }
  return Buffer.concat(pieces);
}
