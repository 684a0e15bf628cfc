import { choice, definePreferences, preference } from '@foundation/preferences/preference';

export type ShareDialogTab = 'publish' | 'invite';

export const exportPreferences = definePreferences({
  /** The tab that was shown last. */
  shareDialogDefaultTab: choice<ShareDialogTab>('publish', 'invite'),
  /** The ids of the games that each project was published as from this computer, by the key of the project. */
  publishedGames: preference<Readonly<Record<string, readonly string[]>>>({}),
});
