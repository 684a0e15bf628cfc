/**
 * Returns a signal that also aborts after a time. In Node.js 20, a time limit that only `AbortSignal.any` refers to is
 * garbage collected, and never ends anything.
 */
export function limitTime(signal: AbortSignal, milliseconds: number): AbortSignal {
  const limit = new AbortController();
  setTimeout(() => limit.abort(new DOMException('It took too long.', 'TimeoutError')), milliseconds).unref();
  return AbortSignal.any([signal, limit.signal]);
}
