/**
 * Calls back once the next frame is most likely on the screen, for work that must not delay what the user did. Not with
 * `requestAnimationFrame`: a hidden window, whose tabs may be popped out, gets no frames. Returns what cancels it.
 */
export function afterFrame(callback: () => void): () => void {
  const timer = setTimeout(callback, 20);
  return () => clearTimeout(timer);
}
