/*
 * Declares the store's preference for experimental extensions, which is off by default and is
 * offered only where the asset service is available.
 */
import { msg } from '@foundation/i18n';
import { definePreferences, preference } from '@foundation/preferences/preference';
import { hasService } from '@foundation/services/serviceUrls';

export const storePreferences = definePreferences({
  showExperimentalExtensions: preference(false, {
    section: 'extensions',
    id: 'show-experimental-extensions',
    label: msg('Show experimental extensions in the list of extensions'),
    isShown: () => hasService('asset'),
  }),
});
