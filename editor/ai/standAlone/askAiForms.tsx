import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import type { AskAiForms } from '@editor/storage/AskAiFormsContext';
import { loadLater } from '@foundation/loadLater';
import { usePreference } from '@foundation/preferences/usePreference';
import { Suspense } from 'react';
import { isAssistantOffered, newChatKey, useAiChatsState } from '../AiChats';
import { aiPreferences } from '../preferences';
import { getSendingState } from '../requests/aiRequestStorage';

const AskAiStandAloneForm = loadLater(
  async () => (await import('./AskAiStandAloneForm')).AskAiStandAloneForm,
);

/** What the home page and the dialog for new projects show of the assistant. */
export const askAiForms: AskAiForms = {
  AskAiStandAloneForm: (props) => (
    <Suspense>
      <AskAiStandAloneForm {...props} />
    </Suspense>
  ),
  useIsFormShown(dismissableIdentifier) {
    const isOffered = useAiChatsState(isAssistantOffered);
    const isHidden = usePreference(aiPreferences.hiddenAskAiStandAloneForms)[dismissableIdentifier];
    const isForbidden = useAuthenticatedUser(({ limits }) => !!limits?.capabilities.classrooms?.hideAskAi);
    return isOffered && !isHidden && !isForbidden;
  },
  useIsStarting: () => useAiChatsState((state) => getSendingState(state, newChatKey).isSending),
};
