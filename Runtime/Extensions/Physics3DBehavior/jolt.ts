import { loadLibrary } from '@runtime/engine';
import startJolt from 'jolt-physics';

/** The WebAssembly module is inside this script, so that games also run from `file://`. */
export const joltLibrary = loadLibrary('Jolt Physics', () => startJolt());
