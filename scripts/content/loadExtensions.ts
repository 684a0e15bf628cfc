/*
 * Makes the core library ready as the editor does, with the extensions that come with it. Whoever writes events or
 * reads projects imports this first.
 */
import { createCoreLibrary } from '@core/initialize';
import * as threeDimensions from '@runtime/Extensions/3D/JsExtension';

const library = createCoreLibrary();
const result = library.loadExtension((text) => text, library, library.JsPlatform.get(), threeDimensions);
if (result.error) throw new Error(result.message, { cause: result.rawError });
Object.assign(globalThis, { vn: library });
