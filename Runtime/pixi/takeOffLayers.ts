import type { Container } from 'pixi.js';
import type { RuntimeObject } from '../engine';
import { PixiObjectRenderer } from './objects/PixiObjectRenderer';

/** Fewer pictures than these are as quickly taken away one by one. */
const worthSorting = 50;
const lastZIndex = Number.MAX_VALUE;

/** Takes the pictures of many objects off their layers in one go: one by one, each would move all those behind it. */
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
