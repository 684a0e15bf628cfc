/*
 * Defines the preferences of the object and effect editors; for the new object dialog, the tab
 * given first is 'new-object' on desktop and 'asset-store' elsewhere.
 */
import { isDesktop } from '@foundation/optionalRequire';
import { choice, definePreferences, preference } from '@foundation/preferences/preference';

type NewObjectTab = 'asset-store' | 'new-object';
export type NewEffectTab = 'asset-store' | 'from-scratch';

export const objectPreferences = definePreferences({
  showEffectParameterNames: preference(false),
  newObjectDialogDefaultTab: choice<NewObjectTab>(
    isDesktop ? 'new-object' : 'asset-store',
    'asset-store',
    'new-object',
  ),
  newEffectDialogDefaultTab: choice<NewEffectTab>('asset-store', 'from-scratch'),
});
