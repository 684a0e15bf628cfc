import { backgrounds } from './backgrounds';
import { creatures } from './creatures';
import { moved, type Picture, scaled, turned } from './draw';
import { gauges } from './gauges';
import { hero } from './hero';
import { controls, items } from './items';
import { space } from './space';
import { terrain } from './terrain';

/** Every image that games can use, by the name of its file. */
export const pictures: Readonly<Record<string, Picture>> = {
  ...hero,
  ...creatures,
  ...items,
  ...terrain,
  ...backgrounds,
  ...space,
  ...controls,
  ...gauges,
};

/** An image as a part of a larger one: around its middle. */
export function placed(name: string, x: number, y: number, size = 1, angle = 0): string {
  const { width, height, content } = pictures[name]!;
  return moved(x, y, turned(angle, 0, 0, scaled(size, size, moved(-width / 2, -height / 2, content))));
}
