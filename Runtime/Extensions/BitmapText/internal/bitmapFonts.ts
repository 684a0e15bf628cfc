import {
  BitmapFont,
  type BitmapFontData,
  bitmapFontTextParser,
  bitmapFontXMLStringParser,
  Cache,
  type Texture,
} from 'pixi.js';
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
  /** Null for images that are missing. */
  readonly pages: readonly (Texture | null)[];
  /** Drawn in place of pages without transparency. */
  readonly coverages: readonly (Texture | null)[];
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

function parse(description: string): BitmapFontData {
  // PixiJS would cut the codes of emojis and the like to 16 bits, unless the file names the character, too.
  const text = description
    .trim()
    .replace(/(\bchar\s+id=)("?)(\d{5,7})\2/g, (all, _start, quote: string, id: string) =>
      Number(id) > 0xffff && Number(id) <= 0x10ffff
        ? `${all} letter=${quote}${String.fromCodePoint(Number(id))}${quote}`
        : all,
    );
  if (text.startsWith('BMF'))
    throw new Error('The font is in the binary format of BMFont: export it in the text or XML format.');
  const parser = [bitmapFontTextParser, bitmapFontXMLStringParser].find((each) => each.test(text));
  if (!parser) throw new Error('The file is not a bitmap font in the text or XML format of BMFont.');
  // In the text format, PixiJS takes time quadratic in their length: a megabyte of letters would block the page for minutes.
  if (parser === bitmapFontTextParser && /[a-z]{300}/i.test(text))
    throw new Error('The bitmap font has a name that is too long.');
  return parser.parse(text);
}

/** The files of the font's images. */
export function getPageFiles(description: string): string[] {
  try {
    const pages = parse(description).pages.sort((a, b) => a.id - b.id);
    return pages.map(({ file }) => file);
  } catch {
    // Whoever obtains the font is told.
    return [];
  }
}

function install(description: string, pages: readonly (Texture | null)[]): CountedFont {
  const data = parse(description);
  // BMFont writes a negative size when it was matched to the height of the characters.
  data.fontSize = Math.abs(data.fontSize);
  // Some files have no base line, but a 0.
  if (data.baseLineOffset === data.lineHeight) data.baseLineOffset = 0;
  // PixiJS moves a text down by half of this, and one on half pixels is blurred.
  data.baseLineOffset -= data.baseLineOffset % 2;
  data.pages = pages.flatMap((page, id) => (page ? { id, file: '' } : []));
  data.chars = Object.fromEntries(Object.entries(data.chars).filter(([, { page }]) => pages[page]));
  if (!(data.fontSize > 0 && data.lineHeight > 0) || Object.keys(data.chars).length === 0)
    throw new Error('The bitmap font has no size or no characters.');

  // Never the same name twice: PixiJS caches layouts by it.
  const family = `VN-BITMAP-FONT-${++installationCount}`;
  const hasCoverage = /\bredChnl="?[04]/.test(description);
  const font = {
    family,
    name: String(data.fontFamily),
    size: data.fontSize,
    description,
    pages,
    coverages: pages.map((page) => (page && hasCoverage ? makeCoverageTexture(page) : null)),
    usageCount: 0,
  };
  const textures = pages.map((page, index) => (font.coverages[index] ?? page)!);
  Cache.set(getCacheKey(font), new BitmapFont({ data: { ...data, fontFamily: family }, textures }));
  fonts.set(font, font);
  return font;
}

/** The font of a BMFont description and its images, shared by all who use it. Throws when the description is damaged. */
export function obtainBitmapFont(description: string, pages: readonly (Texture | null)[]): InstalledFont {
  const isSame = (font: CountedFont) =>
    font.description === description &&
    font.pages.length === pages.length &&
    font.pages.every((page, index) => page === pages[index]);
  const font = [...fonts.values()].find(isSame) ?? install(description, pages);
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
  for (const coverage of font.coverages) coverage?.destroy(true);
  Cache.remove(getCacheKey(font));
}
