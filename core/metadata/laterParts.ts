import type { BehaviorTemplate, SharedDataTemplate } from './BehaviorMetadata';
import type { Platform } from './Platform';

const missing = (): never => {
  throw new Error('Import core/vocabulary/JsPlatform.ts, which provides this.');
};

/** What the metadata and the model need of later folders. `core/vocabulary/JsPlatform.ts` fills it. */
export const laterParts: {
  getPlatform(): Platform;
  makeBehavior(): BehaviorTemplate;
  makeSharedData(): SharedDataTemplate;
} = { getPlatform: missing, makeBehavior: missing, makeSharedData: missing };
