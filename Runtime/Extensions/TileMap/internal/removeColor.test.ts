// @vitest-environment happy-dom
import type { TextureSource } from 'pixi.js';
import { expect, test, vi } from 'vitest';
import { removeColor } from './removeColor';

test('a large image is not copied for each of many colors', () => {
  const context = {
    drawImage() {},
    putImageData() {},
    getImageData: () => ({ data: new Uint8ClampedArray() }),
  };
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(context as never);
  const image = { pixelWidth: 8000, pixelHeight: 8000, on() {}, once() {} } as unknown as TextureSource;
  const copies = Array.from({ length: 60 }, (_, color) => removeColor(image, color));
  expect(copies.filter((copy) => copy !== image)).toHaveLength(1);
});
