import { createCoreLibrary } from '@core/initialize';
import type { JsExtension } from '../Extensions/JsExtension';

/** The core library with every built-in extension, as the editor has it. */
export const vn = createCoreLibrary();

const modules = import.meta.glob<JsExtension>('../Extensions/*/JsExtension.ts', { eager: true });
for (const module of Object.values(modules))
  vn.loadExtension((text) => text, vn, vn.JsPlatform.get(), module);
