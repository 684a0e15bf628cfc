import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { isDamagedImage } from './isDamagedImage';

test('images that are cut off or changed are damaged', () => {
  const png = Uint8Array.from(readFileSync('app/www/JsPlatform/Extensions/bitmapfont32.png'));
  const changed = png.slice();
  changed[png.length >> 1]! ^= 1;
  const jpeg = Uint8Array.of(0xff, 0xd8, ...Array(20).fill(1), 0xff, 0xd9, 0);
  const svg = new TextEncoder().encode('<svg xmlns="http://www.w3.org/2000/svg"/>');
  const sound = [png, jpeg, svg];
  const damaged = [png.slice(0, -12), png.slice(0, png.length >> 1), changed, jpeg.slice(0, 12)];
  expect([...sound, ...damaged].map(({ buffer }) => isDamagedImage(buffer))).toEqual([
    ...sound.map(() => false),
    ...damaged.map(() => true),
  ]);
});
