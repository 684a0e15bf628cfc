import { CanvasTextMetrics } from 'pixi.js';
import { expect, test } from 'vitest';
import './textStyle';

test('texts are split into the characters that a reader sees', () => {
  const simple = String.fromCharCode(...Array.from({ length: 0x300 - 0x20 }, (_, index) => index + 0x20));
  for (const text of [simple, '', 'a\r\nb', 'e\u0301', '👩‍🚀 ©️'])
    expect(CanvasTextMetrics.graphemeSegmenter(text)).toEqual(
      Array.from(new Intl.Segmenter().segment(text), ({ segment }) => segment),
    );
});
