import { loadLibrary } from '@runtime/engine';
import startBox2D from 'box2d-wasm/dist/umd/Box2D.simd.js';
import binary from 'box2d-wasm/dist/umd/Box2D.simd.wasm?base64';

/** The WebAssembly module is inside this script, so that games also run from `file://`. */
export const box2dLibrary = loadLibrary('Box2D', () =>
  startBox2D({ wasmBinary: Uint8Array.from(atob(binary), (letter) => letter.charCodeAt(0)).buffer }),
);
