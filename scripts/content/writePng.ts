/*
 * Encodes computed pixels as a PNG. The function writePng fills filtered rows, compresses them and
 * wraps them with makeChunk, whose checksums come from a table made once at the start.
 */
import { deflateSync } from 'node:zlib';

/**
 * The CRC-32 of each single byte, which lets checksum go byte by byte instead of bit by bit.
 */
const table = Array.from({ length: 256 }, (_, index) => {
  let value = index;
  for (let bit = 0; bit < 8; bit++) value = value & 1 ? (value >>> 1) ^ 0xedb88320 : value >>> 1;
  return value >>> 0;
});
const checksum = (data: Buffer): number =>
  (data.reduce((sum, byte) => table[(sum ^ byte) & 255]! ^ (sum >>> 8), 0xffffffff) ^ 0xffffffff) >>> 0;

function makeChunk(type: string, content: Buffer): Buffer {
  // The checksum covers the type and the content, but the length counts only the content.
  const named = Buffer.concat([Buffer.from(type), content]);
  const length = Buffer.alloc(4);
  length.writeUInt32BE(content.length);
  const sum = Buffer.alloc(4);
  sum.writeUInt32BE(checksum(named));
  return Buffer.concat([length, named, sum]);
}

/** The content of a PNG file whose pixels are computed one by one. Colours are red, green and blue up to 1. */
export function writePng(
  width: number,
  getColor: (x: number, y: number) => readonly number[],
  height = width,
): Buffer {
  // One byte more per row, for the number of its filter.
  const rows = Buffer.alloc(height * (width * 3 + 1));
  let above = new Uint8Array(width * 3);
  let place = 0;
  for (let y = 0; y < height; y++) {
    const row = new Uint8Array(width * 3);
    for (let x = 0; x < width; x++)
      row.set(
        getColor(x, y).map((value) => Math.round(Math.min(1, Math.max(0, value)) * 255)),
        x * 3,
      );
    // The PNG "Up" filter, which compresses much better.
    rows[place++] = 2;
    // Differences wrap around: 10 below 250 is stored as 16. The first row is compared with zeros.
    for (const [index, value] of row.entries()) rows[place++] = (value - above[index]!) & 255;
    above = row;
  }
  const header = Buffer.alloc(13);
  header.writeUInt32BE(width, 0);
  header.writeUInt32BE(height, 4);
  // Eight bits per channel, and colour type 2, which is RGB without alpha. The three bytes left at
  // 0 are the standard compression, filtering and no interlacing.
  header.set([8, 2], 8);
  return Buffer.concat([
    Buffer.from([137, 80, 78, 71, 13, 10, 26, 10]),
    makeChunk('IHDR', header),
    makeChunk('IDAT', deflateSync(rows, { level: 9 })),
    makeChunk('IEND', Buffer.alloc(0)),
  ]);
}
