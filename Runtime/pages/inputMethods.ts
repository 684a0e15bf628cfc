export interface BrowserKey {
  isComposing?: boolean;
  keyCode?: number;
  /** React's events hold that of the browser. */
  nativeEvent?: BrowserKey;
}

/**
 * Whether a key belongs to an input method, as for Chinese, Japanese and Korean, which completes words with Enter and
 * drops them with Escape. Safari only tells by the key code.
 */
export function isOfInputMethod(event: BrowserKey): boolean {
  const { isComposing = false, keyCode } = event.nativeEvent ?? event;
  return isComposing || keyCode === 229;
}
