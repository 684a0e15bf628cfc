import { isWebGL2Supported } from '@foundation/browser/isWebGL2Supported';
import { Store, useStoreValue } from '@foundation/Store';

export type WebGLRendererStatus = 'webgl2-not-supported' | 'renderer-creation-failed';

const store = new Store({ rendererCreationFailed: false });

/** From the status messages of the in-game editor. */
export const setRendererCreationFailed = (rendererCreationFailed: boolean): void =>
  store.update({ rendererCreationFailed });

/** Why the 3D editor can't run; null when it can. Asking makes a WebGL context, so only ask when it is wanted. */
export const useWebGLRendererStatus = (is3DEditorWanted: boolean): WebGLRendererStatus | null =>
  useStoreValue(store, ({ rendererCreationFailed }) => {
    if (!is3DEditorWanted) return null;
    if (!isWebGL2Supported()) return 'webgl2-not-supported';
    return rendererCreationFailed ? 'renderer-creation-failed' : null;
  });
