/*
 * Gets an image's size and main colours by decoding the PNG into four bytes a pixel, putting
 * similar pixels into one group, and returning the mean colours of the largest groups.
 */
import { readFileSync } from 'node:fs';
import { PNG } from 'pngjs';

export interface ImageFacts {
  width: number;
  height: number;
  /** The most frequent ones, as 0xRRGGBB. */
  dominantColors: number[];
}

const shownColors = 4;
/** Colours that differ only in their last bits count as one: its mean is shown. */
const dropped = 5;

export function describeImage(file: string): ImageFacts {
  const { width, height, data } = PNG.sync.read(readFileSync(file));
  const groups = new Map<number, { count: number; red: number; green: number; blue: number }>();
  for (let at = 0; at < data.length; at += 4) {
    const [red, green, blue, alpha] = [data[at]!, data[at + 1]!, data[at + 2]!, data[at + 3]!];
    // Pixels less than half opaque don't count, so a fully transparent image has no dominant
    // colours.
    if (alpha < 128) continue;
    // Three bits of each channel stay. Red 255, green 128 and blue 0 become 7, 4 and 0, so the key
    // is 448 + 32 + 0 = 480.
    const key = ((red >> dropped) << 6) | ((green >> dropped) << 3) | (blue >> dropped);
    const group = groups.get(key) ?? { count: 0, red: 0, green: 0, blue: 0 };
    groups.set(key, group);
    group.count++;
    group.red += red;
    group.green += green;
    group.blue += blue;
  }
  const dominantColors = [...groups.values()]
    .sort((a, b) => b.count - a.count)
    .slice(0, shownColors)
    .map(({ count, ...sums }) =>
      [sums.red, sums.green, sums.blue].reduce((color, sum) => color * 256 + Math.round(sum / count), 0),
    );
  return { width, height, dominantColors };
}
