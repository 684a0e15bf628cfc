import type { InitialInstance } from '@core/library';
import type { CanvasPoint, ScenePoint } from '../../../geometry/ViewPosition';
import type { Overlay } from '../overlays/Overlay';

/** Where the pointer is, and which keys are held with it. */
export interface Pointer {
  onCanvas: CanvasPoint;
  inScene: ScenePoint;
  shiftKey: boolean;
  altKey: boolean;
  /** Ctrl or Cmd. */
  commandKey: boolean;
}

/** What happens from a press to its release. The canvas has one at a time, and ends it by `release` or `cancel`. */
export interface Gesture {
  cursor?: string;
  /** Follows the smallest movement; others start after a few pixels, so that a shaky click stays a click. */
  isImmediate?: boolean;
  /** What it has changed so far: a change of these by a tool ends it. */
  getInstances?(): readonly InitialInstance[];
  drag(pointer: Pointer): void;
  release?(pointer: Pointer): void;
  /** Puts back what it has changed. Another `drag` can follow. */
  cancel?(): void;
  draw?(overlay: Overlay): void;
}
