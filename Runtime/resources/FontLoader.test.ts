import { expect, test, vi } from 'vitest';
import { FontLoader } from './FontLoader';

vi.mock('./loadFile', () => ({ loadFile: async () => new ArrayBuffer(0) }));
vi.stubGlobal('document', { fonts: new Set() });
vi.stubGlobal(
  'FontFace',
  class {
    constructor(readonly family: string) {}
    async load() {}
  },
);

test('a changed font has another family, since texts are styled and measured again only then', async () => {
  const fonts = new FontLoader();
  const font = { name: 'Pixels', kind: 'font', file: 'pixels.ttf' };
  const families = new Set<string>();
  for (const file of ['old.ttf', 'new.ttf']) {
    await fonts.load(font, file);
    families.add(fonts.getFontFamily('Pixels'));
    fonts.unload(font);
    families.add(fonts.getFontFamily('Pixels'));
  }
  expect([families.size, document.fonts.size]).toEqual([3, 0]);
});
