/*
 * Offers the form and the questions about its state as one object, so that other screens need no
 * import of the form itself. The form's code is loaded when it is first rendered, while the hooks
 * beside it work at once from the state of the chats and the preferences.
 */
import type { AskAiForms } from '@editor/storage/AskAiFormsContext';
import { loadLater } from '@foundation/loadLater';
import { usePreference } from '@foundation/preferences/usePreference';
import { Suspense } from 'react';
import { isAssistantOffered, newChatKey, useAiChatsState } from '../AiChats';
import { getSendingState } from '../operations/aiRequestStorage';
import { aiPreferences } from '../preferences';

/**
 * The import sits inside the function, which keeps the form and all that it imports out of the
 * first load.
 */
const AskAiStandAloneForm = loadLater(
  async () => (await import('./AskAiStandAloneForm')).AskAiStandAloneForm,
);

const useCanAskAi = (): boolean =>
  useAiChatsState((state) => isAssistantOffered(state) && state.access !== 'connection lost');

/** What the home page and the dialog for new projects show of the assistant. */
export const askAiForms: AskAiForms = {
  // Without a fallback, nothing is shown in its place while the form loads.
  AskAiStandAloneForm: (props) => (
    <Suspense>
      <AskAiStandAloneForm {...props} />
    </Suspense>
  ),
  useIsFormShown(dismissableIdentifier) {
    const canAskAi = useCanAskAi();
    // A form that was never dismissed has no entry, and undefined counts as not hidden.
    const isHidden = usePreference(aiPreferences.hiddenAskAiStandAloneForms)[dismissableIdentifier];
    return canAskAi && !isHidden;
  },
  useCanAskAi,
  useIsStarting: () => useAiChatsState((state) => getSendingState(state, newChatKey).isSending),
};
