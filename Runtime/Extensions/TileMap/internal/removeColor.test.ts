// @vitest-environment happy-dom
import type { TextureSource } from 'pixi.js';
import { expect, test, vi } from 'vitest';
import { removeColor } from './removeColor';

test('a large image is not copied for each of many colors, and leaves room for others when it goes', () => {
  const context = {
    drawImage() {},
    putImageData() {},
    getImageData: () => ({ data: new Uint8ClampedArray() }),
  };
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(context as never);
  const events = new EventTarget();
  const makeImage = () =>
    ({
      ...{ pixelWidth: 8000, pixelHeight: 8000 },
      once: (event: string, listener: () => void) => events.addEventListener(event, listener),
    }) as unknown as TextureSource;
  const [image, next] = [makeImage(), makeImage()];
  const copies = Array.from({ length: 60 }, (_, color) => removeColor(image, color));
  expect(copies.filter((copy) => copy !== image)).toHaveLength(1);
  expect(removeColor(next, 0)).toBe(next);
  events.dispatchEvent(new Event('unload'));
  expect(removeColor(next, 0)).not.toBe(next);
});
