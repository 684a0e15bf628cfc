import type { JsonRecord } from '@core/serialization/json';
import type { Picture } from '../art/draw';

/** A starter template. */
export interface Game {
  readonly slug: string;
  readonly name: string;
  /** The parts of its project that aren't as in any new project. */
  readonly project: JsonRecord;
  /** Images and sounds included for users, though the game doesn't use them. */
  readonly extraFiles?: readonly string[];
  /** The image of its card, when the game doesn't show one by itself. */
  readonly picture?: Picture;
  /** What is played before the image of its card is taken: keys that are held together, and for how many frames. */
  readonly played?: readonly (readonly [keys: readonly string[], frames: number])[];
}
