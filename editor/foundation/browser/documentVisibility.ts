export const isDocumentHidden = (): boolean =>
  typeof document !== 'undefined' && document.visibilityState === 'hidden';

/** Calls back whenever the page is hidden or shown. Returns an unsubscribe function. */
export function onDocumentVisibilityChange(callback: (hidden: boolean) => void): () => void {
  if (typeof document === 'undefined') return () => {};
  const onChange = () => callback(isDocumentHidden());
  document.addEventListener('visibilitychange', onChange);
  return () => document.removeEventListener('visibilitychange', onChange);
}
