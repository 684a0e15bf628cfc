import { isDesktop } from '@foundation/optionalRequire';
import { definePreferences, preference } from '@foundation/preferences/preference';

type NewObjectTab = 'asset-store' | 'new-object';
export type NewEffectTab = 'asset-store' | 'from-scratch';

export const objectPreferences = definePreferences({
  showEffectParameterNames: preference(false),
  newObjectDialogDefaultTab: preference<NewObjectTab>(
    isDesktop ? 'new-object' : 'asset-store',
    undefined,
    (stored) => (stored === 'asset-store' || stored === 'new-object' ? stored : undefined),
  ),
  newEffectDialogDefaultTab: preference<NewEffectTab>('asset-store', undefined, (stored) =>
    stored === 'asset-store' || stored === 'from-scratch' ? stored : undefined,
  ),
});
