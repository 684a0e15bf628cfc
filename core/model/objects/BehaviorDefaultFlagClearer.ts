import type { SerializerElement } from '../../serialization/SerializerElement';
import type { vnObject } from './vnObject';

export class BehaviorDefaultFlagClearer {
  /** Stores an object for the game, which takes all behaviors alike: also those that come with the type. */
  static serializeObjectWithCleanDefaultBehaviorFlags(object: vnObject, element: SerializerElement): void {
    element.setPlain(object.saveForGame());
  }
}
