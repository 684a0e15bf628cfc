import { defaultFontFamily } from '@core/tables/defaultFont';
import type { ResourceData } from '@core/tables/savedFormat';
import { loadFile } from './loadFile';
import type { ResourceLoader } from './ResourceManager';

export class FontLoader implements ResourceLoader {
  private readonly fonts = new Map<string, FontFace>();

  async load(resource: ResourceData, url: string): Promise<void> {
    const font = new FontFace(getFamily(resource.name), await loadFile(url, 'arraybuffer'));
    await font.load();
    document.fonts.add(font);
    this.fonts.set(resource.name, font);
  }
  unload(resource: ResourceData): void {
    const font = this.fonts.get(resource.name);
    if (font) document.fonts.delete(font);
    this.fonts.delete(resource.name);
  }
  /** The CSS family of the font; the default one if it isn't loaded. */
  getFontFamily(name: string): string {
    return this.fonts.has(name) ? getFamily(name) : defaultFontFamily;
  }
}

/** Family names allow few characters, resource names any. */
const getFamily = (resourceName: string): string =>
  `vnrt-${resourceName.replace(/[^A-Za-z0-9]/g, (sign) => `_${sign.codePointAt(0)}`)}`;
