import type { Behavior, vnObject } from '@core/library';
import { hasMultiplayerObjectBehavior, listBehaviorTypes } from '@editor/project/objects/behaviors';

/** Agents set it like a property of the behavior. */
export const networkSettingName = 'synchronizedOverNetwork';

/** Only what differs from the usual. */
export const getBehaviorFacts = (object: vnObject, behavior: Behavior) => ({
  ...(behavior.isDefaultBehavior() && { isDefaultCapability: true }),
  ...((hasMultiplayerObjectBehavior(object) || !behavior.isSynchronizedOverNetwork()) && {
    [networkSettingName]: behavior.isSynchronizedOverNetwork(),
  }),
});

export const supportsEffects = (object: vnObject): boolean =>
  listBehaviorTypes(object).includes('EffectCapability::EffectBehavior');
