import type { Container } from 'pixi.js';

/** Frees a picture with all that is in it but the images, which others show too. */
export function destroyView(view: Container): void {
  if (!view.destroyed) view.destroy({ children: true, context: true, style: true });
}
