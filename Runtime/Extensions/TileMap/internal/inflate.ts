import { decompressSync } from 'fflate';
import { decompress } from 'fzstd';
import { bytesPerTile, type Inflate } from './readTiledMap';

/**
 * Tiled compresses layers with zlib, gzip or Zstandard. A small file can unpack to gigabytes, so the libraries write into
 * an array that only has room for one tile too many: the caller notices by the length.
 */
export const inflateTileLayer: Inflate = (bytes, compression, size) => {
  const room = new Uint8Array(size + bytesPerTile);
  return compression === 'zstd' ? inflateZstandard(bytes, room) : decompressSync(bytes, { out: room });
};

/** The library doesn't say how much it has written. No tile has the id that marks the ends. */
function inflateZstandard(bytes: Uint8Array, room: Uint8Array): Uint8Array {
  const size = room.length - bytesPerTile;
  room.fill(0xff, Math.max(0, size - bytesPerTile));
  decompress(bytes, room);
  const isWritten = (start: number) =>
    room.subarray(start, start + bytesPerTile).some((byte) => byte !== 0xff);
  if (isWritten(size)) return room;
  return room.subarray(0, size >= bytesPerTile && isWritten(size - bytesPerTile) ? size : 0);
}
