// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { giveSize } from './imageTextures';

test('a drawing without a size gets that of its view box, as large as browsers show it', () => {
  const read = (attributes: string) => {
    const { buffer } = new TextEncoder().encode(`<svg xmlns="http://www.w3.org/2000/svg" ${attributes}/>`);
    const file = giveSize(buffer);
    return file === buffer
      ? 'as it is'
      : /width="(.*?)" height="(.*?)"/.exec(String(file))!.slice(1).map(Number);
  };
  expect(read('viewBox="0 0 50 50"')).toEqual([150, 150]);
  expect(read('width="100%" height="100%" viewBox="0,0,600,100"')).toEqual([300, 50]);
  expect(read('width="8px" height="8" viewBox="0 0 50 50"')).toBe('as it is');
  expect(read('')).toBe('as it is');
});
