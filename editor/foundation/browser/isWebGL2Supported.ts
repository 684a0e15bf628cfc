let isSupported: boolean | undefined;

/** Whether the page can draw with WebGL 2. */
export function isWebGL2Supported(): boolean {
  isSupported ??= hasWebGL2Context();
  return isSupported;
}

/** To call with a context that was made to draw with: the check would make another one, which takes time. */
export function learnWebGL2Support(context: WebGLRenderingContext): void {
  isSupported ??= context instanceof WebGL2RenderingContext;
}

function hasWebGL2Context(): boolean {
  try {
    const context = document.createElement('canvas').getContext('webgl2');
    // Browsers limit the number of WebGL contexts per page.
    context?.getExtension('WEBGL_lose_context')?.loseContext();
    return context !== null;
  } catch {
    return false;
  }
}
