import { msg } from '@foundation/i18n';
import { definePreferences, preference } from '@foundation/preferences/preference';
import { hasService } from '@foundation/services/serviceUrls';

export const aiPreferences = definePreferences({
  showAiAskButtonInTitleBar: preference(true, {
    section: 'ask-ai',
    id: 'show-ask-ai-button-in-title-bar',
    label: msg('Show "Ask AI" button in the title bar'),
    isShown: () => hasService('generation'),
  }),
  /** True under the identifier of a form that the user has dismissed. */
  hiddenAskAiStandAloneForms: preference<Readonly<Record<string, boolean>>>({}),
  /** By user: pays with credits once the quota is used up. Nobody has agreed to that for the next user. */
  automaticallyUseCreditsForAiRequests: preference<Readonly<Record<string, boolean>>>({}),
  /** By the id of the game's first version. Edits are applied without a question where nothing is stored. */
  automaticallyApplyAiRequestEditsByProjectId: preference<Readonly<Record<string, boolean>>>({}),
  /** By the id of a project that the creator panel wrote: that of the first version of its game. */
  firstVersionsOfGames: preference<Readonly<Record<string, string>>>({}),
});
