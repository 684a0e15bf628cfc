import { laterParts } from '../metadata/laterParts';
import { Platform } from '../metadata/Platform';
import { Behavior } from '../model/behaviors/Behavior';
import { BehaviorsSharedData } from '../model/behaviors/BehaviorsSharedData';
import { declareVocabulary } from '.';

let platform: JsPlatform | undefined;

/** The one platform: the game runtime, with the built-in vocabulary and all extensions that were loaded. */
export class JsPlatform extends Platform {
  static get(): JsPlatform {
    if (!platform) {
      platform = new JsPlatform();
      declareVocabulary(platform);
    }
    return platform;
  }
}

Object.assign(laterParts, {
  getPlatform: () => JsPlatform.get(),
  makeBehavior: () => new Behavior(),
  makeSharedData: () => new BehaviorsSharedData(),
} satisfies typeof laterParts);
