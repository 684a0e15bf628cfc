import { createCoreLibrary } from '@core/initialize';
import { closeBrowser } from '@core/testing/openPage';
import { playEverything } from '@core/testing/playEverything';
import { afterAll, expect, test } from 'vitest';
import type { JsExtension } from './JsExtension';

const vn = createCoreLibrary();
const platform = vn.JsPlatform.get();
const builtIn = new Set(platform.extensions);
const modules = import.meta.glob<JsExtension>('./*/JsExtension.ts', { eager: true });
for (const module of Object.values(modules)) vn.loadExtension((text) => text, vn, platform, module);
afterAll(closeBrowser);

test.each(platform.extensions.filter((extension) => !builtIn.has(extension)))(
  'everything that $name declares works in a game',
  async (extension) => {
    expect(await playEverything([extension])).toEqual([]);
  },
);
