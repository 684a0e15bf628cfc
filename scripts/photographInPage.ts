/*
 * Gives a browser page a global function that photographs a 3D model, which photographModels.ts
 * calls with base64, as text passes easily between Node.js and the page.
 */
import { ModelPhotographer } from '@editor/resources/resource3DPreview/ModelPhotographer';

declare global {
  /** Takes and returns base64. */
  var photographModel: (model: string) => Promise<string>;
}

const photographer = new ModelPhotographer(null);

globalThis.photographModel = async (model) => {
  // atob gives one character per byte.
  const file = Uint8Array.from(atob(model), (character) => character.charCodeAt(0)).buffer;
  const picture = new Uint8Array(await (await photographer.photograph(file, '')).arrayBuffer());
  return btoa(Array.from(picture, (byte) => String.fromCharCode(byte)).join(''));
};
