import type { Container } from 'pixi.js';

/** Destroys a display object and its children, but not their textures, which are shared. */
export function destroyView(view: Container): void {
  if (!view.destroyed) view.destroy({ children: true, context: true, style: true });
}
