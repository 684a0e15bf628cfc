import type { Container } from 'pixi.js';
import type { RuntimeObject } from '../engine';
import { PixiObjectRenderer } from './objects/PixiObjectRenderer';

/** Below this count, removing display objects one by one is as fast. */
const worthSorting = 50;
const lastZIndex = Number.MAX_VALUE;

/** Removes many display objects from their layers in one pass: each single removal would shift all those after it. */
export function takeOffLayers(objects: readonly RuntimeObject[]): void {
  if (objects.length < worthSorting) return;
  const layers = new Set<Container>();
  for (const { renderer } of objects) {
    if (!(renderer instanceof PixiObjectRenderer) || !renderer.view.parent) continue;
    renderer.view.zIndex = lastZIndex;
    layers.add(renderer.view.parent);
  }
  for (const layer of layers) {
    layer.sortChildren();
    layer.removeChildren(layer.children.findIndex(({ zIndex }) => zIndex === lastZIndex));
  }
}
