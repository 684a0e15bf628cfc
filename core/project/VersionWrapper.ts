/*
 * Gives callers the engine's version string through a static method.
 */
import { engineVersion } from '../tables/engineVersion';

export class VersionWrapper {
  static fullString(): string {
    return engineVersion;
  }
}
