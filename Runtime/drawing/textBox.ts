import type { Text } from 'pixi.js';

/**
 * The size of a text, in even numbers: where it begins in the middle of something, it is on whole pixels, too. Between
 * them, its letters would be blurred.
 */
export function measureText(text: Text): { width: number; height: number } {
  const { width, height } = text.getLocalBounds();
  return { width: Math.ceil(width / 2) * 2, height: Math.ceil(height / 2) * 2 };
}

/** Keeps a text to its side of a wider box, and to its top, when it is positioned at the middle of that box. */
export function alignInBox(text: Text, alignment: string, boxWidth: number, boxHeight: number): void {
  const bounds = text.getLocalBounds();
  // PixiJS draws it on whole pixels, and those count for its anchor.
  const width = Math.max(1, Math.ceil(bounds.width));
  const height = Math.max(1, Math.ceil(bounds.height));
  const side = alignment === 'right' ? 1 : alignment === 'center' ? 0.5 : 0;
  const left = Math.round((boxWidth - width) * side);
  text.anchor.set((boxWidth / 2 - left) / width, boxHeight / 2 / height);
}
