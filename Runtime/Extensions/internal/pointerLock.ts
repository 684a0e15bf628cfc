import { addGameCompanion } from '@runtime/engine';

let canvas: HTMLCanvasElement | null = null;
addGameCompanion((page) => {
  canvas = page.canvas;
});

export const isPointerLocked = (): boolean => !!canvas && canvas.ownerDocument.pointerLockElement === canvas;
export function lockPointer(): void {
  // Browsers refuse without a click, and for a moment after Esc. Neither is an error: the next click tries again.
  if (!isPointerLocked()) Promise.resolve(canvas?.requestPointerLock?.()).catch(() => {});
}
export function releasePointer(): void {
  if (isPointerLocked()) canvas!.ownerDocument.exitPointerLock();
}
