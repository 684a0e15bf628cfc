import { BitmapFont, bitmapFontTextParser, bitmapFontXMLStringParser, Cache, type Texture } from 'pixi.js';
import { makeCoverageTexture } from './makeCoverageTexture';

export interface InstalledFont {
  /** What styles call it. */
  readonly family: string;
  /** Its name and its size, as its file has them. */
  readonly name: string;
  readonly size: number;
}

interface CountedFont extends InstalledFont {
  readonly description: string;
  readonly atlas: Texture;
  /** Drawn in place of an atlas without transparency. */
  readonly coverage: Texture | null;
  usageCount: number;
}

const defaultFont: InstalledFont = {
  family: 'VN-DEFAULT-BITMAP-FONT',
  name: 'VN-DEFAULT-BITMAP-FONT',
  size: 20,
};
const fonts = new Map<InstalledFont, CountedFont>();
let installationCount = 0;

/** Where PixiJS looks for a font. */
const getCacheKey = ({ family }: InstalledFont): string => `${family}-bitmap`;

export function getDefaultBitmapFont(): InstalledFont {
  if (!Cache.has(getCacheKey(defaultFont)))
    BitmapFont.install({
      name: defaultFont.family,
      style: { fontFamily: 'Arial', fontSize: defaultFont.size, fill: '#ffffff' },
      chars: [[' ', '~']],
      padding: 5,
    });
  return defaultFont;
}

function install(description: string, atlas: Texture): CountedFont {
  const text = description.trim();
  const parser = [bitmapFontTextParser, bitmapFontXMLStringParser].find((each) => each.test(text));
  if (!parser) throw new Error('The file is not a bitmap font in the text or XML format of BMFont.');
  const data = parser.parse(text);
  // BMFont writes a negative size when it was matched to the height of the characters.
  data.fontSize = Math.abs(data.fontSize);
  // An object has one atlas image.
  data.pages = [{ id: 0, file: '' }];
  data.chars = Object.fromEntries(Object.entries(data.chars).filter(([, { page }]) => page === 0));
  if (!(data.fontSize > 0 && data.lineHeight > 0) || Object.keys(data.chars).length === 0)
    throw new Error('The bitmap font has no size or no characters.');

  // Never the same name twice: PixiJS caches layouts by it.
  const family = `VN-BITMAP-FONT-${++installationCount}`;
  const font = {
    family,
    name: String(data.fontFamily),
    size: data.fontSize,
    description,
    atlas,
    coverage: /\bredChnl="?0/.test(text) ? makeCoverageTexture(atlas) : null,
    usageCount: 0,
  };
  const textures = [font.coverage ?? atlas];
  Cache.set(getCacheKey(font), new BitmapFont({ data: { ...data, fontFamily: family }, textures }));
  fonts.set(font, font);
  return font;
}

/** The font of a BMFont description and its atlas, shared by all who use it. Throws when the description is damaged. */
export function obtainBitmapFont(description: string, atlas: Texture): InstalledFont {
  const font =
    [...fonts.values()].find((each) => each.atlas === atlas && each.description === description) ??
    install(description, atlas);
  font.usageCount++;
  return font;
}

export function releaseBitmapFont(installed: InstalledFont): void {
  const font = fonts.get(installed);
  if (!font || --font.usageCount > 0) return;
  fonts.delete(font);
  // Destroying the font would destroy its atlas, which belongs to the loader of images.
  const { chars } = Cache.get<BitmapFont>(getCacheKey(font));
  for (const { texture } of Object.values(chars)) texture?.destroy();
  font.coverage?.destroy(true);
  Cache.remove(getCacheKey(font));
}
