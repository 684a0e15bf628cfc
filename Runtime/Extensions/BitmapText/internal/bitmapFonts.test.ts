// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { getPageFiles, obtainBitmapFont } from './bitmapFonts';

const font = (charset: string) => `info face="Blocks" size=16 charset=${charset}
common lineHeight=16 base=12
page id=0 file="blocks.png"
char id=65 x=0 y=0 width=8 height=8 xoffset=0 yoffset=0 xadvance=8 page=0`;

test('refuses a font with a megabyte of letters at once, but not one that lists thousands of characters', () => {
  expect(getPageFiles(font('A,字,'.repeat(10_000)))).toEqual(['blocks.png']);
  expect(() => obtainBitmapFont(font('A'.repeat(2 ** 20)), [])).toThrow('too long');
});
