/**
 * PixiJS and three as extension modules get them. Modules register their renderers at start-up, and the libraries
 * are too large to load then: these records stay empty until `instanceRenderers.ts` is loaded, which is before any
 * renderer is created. So modules may use them in constructors and methods, but not while they register.
 */
import type * as pixi from 'pixi.js';
import type * as three from 'three';

export const CANVAS = {} as typeof pixi;
export const CANVAS3D = {} as typeof three;

/** By the names under which modules import them. */
export const drawingLibraries: ReadonlyMap<string, object> = new Map<string, object>([
  ['pixi.js', CANVAS],
  ['three', CANVAS3D],
]);
