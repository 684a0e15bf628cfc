import type { TextStyleOptions } from 'pixi.js';

/** Returns the style of a tag, or null when its value is invalid. */
type ReadTag = (value: string, isColor: (text: string) => boolean) => TextStyleOptions | null;

const withColor =
  (makeStyle: (color: string) => TextStyleOptions): ReadTag =>
  (value, isColor) => {
    // The form that colors have everywhere else in a game.
    const color = /^\d+;\d+;\d+$/.test(value) ? `rgb(${value.replaceAll(';', ',')})` : value;
    return isColor(color) ? makeStyle(color) : null;
  };
const withNumber =
  (min: number, makeStyle: (number: number) => TextStyleOptions): ReadTag =>
  (value) => {
    const number = Number.parseFloat(value);
    return number >= min && number <= 1000 ? makeStyle(number) : null;
  };

const tags = new Map<string, ReadTag>([
  ['b', () => ({ fontWeight: 'bold' })],
  ['i', () => ({ fontStyle: 'italic' })],
  ['font', (fontFamily) => (fontFamily ? { fontFamily } : null)],
  ['size', withNumber(1, (fontSize) => ({ fontSize }))],
  ['spacing', withNumber(-1000, (letterSpacing) => ({ letterSpacing }))],
  ['color', withColor((fill) => ({ fill }))],
  ['outline', withColor((color) => ({ stroke: { color, width: 4, join: 'round' } }))],
  ['shadow', withColor((color) => ({ dropShadow: { color, blur: 3, distance: 2, angle: Math.PI / 4 } }))],
]);

export interface TextRun {
  readonly text: string;
  /** On top of the base style. */
  readonly style: TextStyleOptions;
}

/**
 * Splits a text into runs of one style. Brackets that are no known tag stay text, a tag that isn't closed lasts to the
 * end, and tags may overlap. Tags with an invalid value are listed, and change nothing.
 */
export function parseBBCode(
  source: string,
  isColor: (text: string) => boolean,
): { runs: TextRun[]; invalidTags: string[] } {
  const runs: TextRun[] = [];
  const invalidTags: string[] = [];
  /** The styles of the open tags, by name. Each name sets something else, so that only the innermost of each counts. */
  const open = new Map<string, TextStyleOptions[]>();
  let position = 0;
  const addTextUpTo = (end: number) => {
    if (end <= position) return;
    const style = Object.assign({}, ...[...open.values()].map((styles) => styles.at(-1)));
    runs.push({ text: source.slice(position, end), style });
  };

  for (const match of source.matchAll(/\[(\/?)([a-z]+)(?:=([^[\]]*))?\]/gi)) {
    const [written, slash, tagName = '', value = ''] = match;
    const name = tagName.toLowerCase();
    const readTag = tags.get(name);
    if (!readTag) continue;
    addTextUpTo(match.index);
    position = match.index + written.length;
    const styles = open.get(name) ?? [];
    open.set(name, styles);
    if (slash) styles.pop();
    else {
      const style = readTag(value.trim().replace(/^["']|["']$/g, ''), isColor);
      if (!style) invalidTags.push(written);
      styles.push(style ?? styles.at(-1) ?? {});
    }
  }
  addTextUpTo(source.length);
  return { runs, invalidTags };
}
