import { defaultFontFamily } from '@core/tables/defaultFont';
import type { ResourceData } from '@core/tables/savedFormat';
import { loadFile } from './loadFile';
import type { ResourceLoader } from './ResourceManager';

export class FontLoader implements ResourceLoader {
  private readonly fonts = new Map<string, FontFace>();
  /** A family for each file: what was measured with a font doesn't hold for the changed one. */
  private lastFamily = 0;

  async load(resource: ResourceData, url: string): Promise<void> {
    const font = new FontFace(`vnrt-font-${++this.lastFamily}`, await loadFile(url, 'arraybuffer'));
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
    return this.fonts.get(name)?.family ?? defaultFontFamily;
  }
}
