import { clamp, type RuntimeGame, type Touch } from '@runtime/engine';
import type { ControllerProperties } from './properties';

/** The mouse counts as the first touch. */
const mouseTouch = 1;
export const isTouched = ({ input }: RuntimeGame): boolean =>
  [...input.getStartedTouchIds(), ...input.getTouchIds()].some((id) => id !== mouseTouch);

/** Turns the moves of the mouse and of a finger into degrees. */
export class Look {
  private finger: { touch: Touch; x: number; y: number } | null = null;
  /** What smoothing has held back. */
  private pending = { yaw: 0, pitch: 0 };

  /** Returns how far the view turns in this frame. */
  read(game: RuntimeGame, properties: ControllerProperties, usesMouse: boolean, seconds: number) {
    const { input } = game;
    const add = (x: number, y: number, sensitivity: number) => {
      this.pending.yaw += x * sensitivity;
      this.pending.pitch += y * sensitivity * (properties.invertY ? 1 : -1);
    };
    if (usesMouse) add(input.getMouseMovementX(), input.getMouseMovementY(), properties.sensitivity);
    if (properties.touchLook) add(...this.readDrag(game), properties.touchSensitivity);

    // The smoothing is the share that is left after a 60th of a second.
    const kept = properties.smoothing > 0 ? clamp(properties.smoothing, 0, 0.95) ** (seconds * 60) : 0;
    const { yaw, pitch } = this.pending;
    this.pending = { yaw: yaw * kept, pitch: pitch * kept };
    return { yaw: yaw * (1 - kept), pitch: pitch * (1 - kept) };
  }
  forget(): void {
    this.finger = null;
    this.pending = { yaw: 0, pitch: 0 };
  }

  private readDrag(game: RuntimeGame): [x: number, y: number] {
    const { input } = game;
    const last = this.finger && input.isTouching(this.finger.touch) ? this.finger : null;
    const touch =
      last?.touch ??
      input
        .getStartedTouchIds()
        .map((id) => input.getTouch(id)!)
        .find(({ id, x }) => id !== mouseTouch && x > game.getResolutionWidth() / 2);
    this.finger = touch ? { touch, x: touch.x, y: touch.y } : null;
    return last && this.finger ? [this.finger.x - last.x, this.finger.y - last.y] : [0, 0];
  }
}
