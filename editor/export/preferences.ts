import { definePreferences, preference } from '@foundation/preferences/preference';

export type ShareDialogTab = 'publish' | 'invite';

export const exportPreferences = definePreferences({
  /** The tab that was shown last. */
  shareDialogDefaultTab: preference<ShareDialogTab>('publish'),
});
