let isSupported: boolean | undefined;

/** Whether the page can draw with WebGL 2. */
export function isWebGL2Supported(): boolean {
  isSupported ??= hasWebGL2Context();
  return isSupported;
}

function hasWebGL2Context(): boolean {
  try {
    return 'WebGLRenderingContext' in window && !!document.createElement('canvas').getContext('webgl2');
  } catch {
    return false;
  }
}
