import { addGameCompanion, stopTrying, tryUntilGranted } from '@runtime/engine';

let canvas: HTMLCanvasElement | null = null;
addGameCompanion((page) => {
  canvas = page.canvas;
});

export const isPointerLocked = (): boolean => !!canvas && canvas.ownerDocument.pointerLockElement === canvas;
export function lockPointer(): void {
  const area = canvas;
  // Phones have no pointer.
  if (!area?.requestPointerLock) return;
  tryUntilGranted(area, async (gesture) => {
    if (isPointerLocked()) return;
    // Who clicks on a button beside the game still needs the pointer.
    if (!gesture || (gesture.target as Node).contains(area)) await area.requestPointerLock();
    if (!isPointerLocked()) throw new Error('The browser refuses, or tells later');
  });
}
export function releasePointer(): void {
  if (canvas) stopTrying(canvas);
  if (isPointerLocked()) canvas!.ownerDocument.exitPointerLock();
}
