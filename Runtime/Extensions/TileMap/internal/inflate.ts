import { decompressSync } from 'fflate';
import { decompress } from 'fzstd';
import type { Inflate } from './readTiledMap';

/** Tiled compresses layers with zlib, gzip or Zstandard. */
export const inflateTileLayer: Inflate = (bytes, compression) =>
  compression === 'zstd' ? decompress(bytes) : decompressSync(bytes);
