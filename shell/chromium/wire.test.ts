/*
 * Round trips through the wire format: encode and decode for plain text messages, then
 * joinAttachments and decodeWithAttachments for a body that carries large bytes behind its JSON.
 */
import { expect, test } from 'vitest';
import { type Attachment, decode, decodeWithAttachments, encode, joinAttachments } from './wire';

test('bytes and errors keep their type, among plain data', () => {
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

test('large byte arrays are sent as attachments, and restored in place', async () => {
  // At 33,000 and 66,000 bytes both exceed the inline limit of 32,768. With the two-byte blob
  // between them, the attached ranges are 0–33,000, 33,000–33,002 and 33,002–99,002, while the
  // one-byte array stays in the JSON.
  const [first, second] = [1, 2].map((value) => new Uint8Array(33_000 * value).fill(10 * value));
  const attachments: Attachment[] = [];
  const text = encode({ args: [first, new Blob(['é']), { second }, new Uint8Array([7])] }, attachments);
  expect(text.length).toBeLessThan(200);
  const body = await joinAttachments(text, attachments).arrayBuffer();
  expect(decodeWithAttachments(new Uint8Array(body))).toEqual({
    args: [first, new Uint8Array([0xc3, 0xa9]), { second }, new Uint8Array([7])],
  });
});
