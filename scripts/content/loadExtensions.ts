/* Makes the extensions that come with the editor known. Whoever writes events or reads projects imports this first. */
import { createCoreLibrary } from '@core/initialize';
import * as threeDimensions from '@runtime/Extensions/3D/JsExtension';

const vn = createCoreLibrary();
for (const module of [threeDimensions]) {
  const result = vn.loadExtension((text) => text, vn, vn.JsPlatform.get(), module);
  if (result.error) throw new Error(result.message, { cause: result.rawError });
}
