import { expect, test } from 'vitest';
import { decode, encode } from './wire';

test('bytes and errors arrive as what they were, among plain data', () => {
  const notFound = Object.assign(new Error('no such file'), { code: 'ENOENT' });
  const [list, error] = decode(
    encode([
      { picture: Buffer.from([0, 255, 7]), buffer: new Uint8Array([1]).buffer, text: '"\\u0000' },
      notFound,
    ]),
  ) as [Record<string, unknown>, Error & { code: string }];

  expect(list).toEqual({
    picture: new Uint8Array([0, 255, 7]),
    buffer: new Uint8Array([1]),
    text: '"\\u0000',
  });
  expect(error).toBeInstanceOf(Error);
  expect([error.message, error.code]).toEqual(['no such file', 'ENOENT']);
});
