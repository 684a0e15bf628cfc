import { declareVocabulary } from '../vocabulary';
import { Platform } from './Platform';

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
