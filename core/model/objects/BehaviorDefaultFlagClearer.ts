import type { SerializerElement } from '../../serialization/SerializerElement';
import type { vnObject } from './vnObject';

export class BehaviorDefaultFlagClearer {
  /** Serializes an object for the game, including the default behaviors of its type. */
  static serializeObjectWithCleanDefaultBehaviorFlags(object: vnObject, element: SerializerElement): void {
    element.setPlain(object.saveForGame());
  }
}
