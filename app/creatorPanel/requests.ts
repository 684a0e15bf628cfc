/**
 * Requests that end when they should. Node.js collects the signals of `AbortSignal.any`, and what `fetch` listens with,
 * as garbage while a response is still on its way: neither the user nor a time limit could end it then.
 */

/** Returns a signal that also aborts after a time. */
export function limitTime(signal: AbortSignal, milliseconds: number): AbortSignal {
  const limited = new AbortController();
  const cancel = () => limited.abort(signal.reason);
  if (signal.aborted) cancel();
  signal.addEventListener('abort', cancel, { once: true });
  setTimeout(
    () => limited.abort(new DOMException('It took too long.', 'TimeoutError')),
    milliseconds,
  ).unref();
  return limited.signal;
}

/** What arrives of a response, until the signal of its request aborts. */
export const readBody = ({ body }: Response, signal: AbortSignal): AsyncIterable<Uint8Array> =>
  (body ?? new Blob().stream()).pipeThrough(new TransformStream<Uint8Array, Uint8Array>(), { signal });
