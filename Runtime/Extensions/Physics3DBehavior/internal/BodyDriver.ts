import type Jolt from 'jolt-physics';
import type { Simulation } from './Simulation';
import type { Solid } from './shapes';

/** Another behavior of the object that takes its body over: a character or a car. */
export interface BodyDriver {
  /** Replaces the one of the properties. A kinematic body is moved by the driver alone, and never rotates the object. */
  readonly bodyType: 'Dynamic' | 'Kinematic';
  /** Replaces the volume in the computation of the mass. */
  readonly massPerDensity?: number;
  /** Whether the body is made again when the object is flipped, as if it had the shape of its model. */
  readonly followsFlips?: boolean;
  adjustSolid(solid: Solid): void;
  /** The body was made. It is made again when its shape changes, and when its scene resumes. */
  attach(body: Jolt.Body, simulation: Simulation): void;
  /** The body is about to be destroyed. */
  detach(): void;
  /** Events have moved the object, and the body has followed. */
  onPlaced?(): void;
  /** What it touches was removed. */
  onFreed?(): void;
  beforeFrame?(): void;
  beforeStep(seconds: number): void;
  afterStep?(seconds: number): void;
  /** The object has followed the body. */
  afterFrame?(): void;
}
