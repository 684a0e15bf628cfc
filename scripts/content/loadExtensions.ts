/*
 * Initializes the core library as the editor does, with the built-in extensions. Import this before writing events or
 * reading projects.
 */
import { createCoreLibrary } from '@core/initialize';
import * as threeDimensions from '@runtime/Extensions/3D/JsExtension';
import * as looks from '@runtime/Extensions/Looks3D/JsExtension';

const library = createCoreLibrary();
for (const module of [threeDimensions, looks]) {
  const result = library.loadExtension((text) => text, library, library.JsPlatform.get(), module);
  if (result.error) throw new Error(result.message, { cause: result.rawError });
}
Object.assign(globalThis, { vn: library });
