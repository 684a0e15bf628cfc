/*
 * Shows a prompt that turns one message into a new game. The message goes from NewChatForm to
 * startNewGame, and once that has succeeded the assistant is reopened in the center and a
 * surrounding dialog is closed. The sending state is read under newChatKey, the place of a chat
 * that has no id yet; it turns the avatar and locks the hide button.
 */
import type { AskAiStandAloneFormProps } from '@editor/storage/AskAiFormsContext';
import { useNavigation } from '@editor/workbench/useNavigation';
import { useProjectFiles } from '@editor/workbench/useProjectFiles';
import { msg, t } from '@foundation/i18n';
import { IconButton } from '@ui/buttons/IconButton';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { CloseIcon } from '@ui/icons/icons';
import { Text } from '@ui/text/Text';
import { useEffect } from 'react';
import { AiAvatar } from '../AiAvatar';
import { newChatKey, useAiChats, useAiChatsState } from '../AiChats';
import { NewChatForm } from '../chat/NewChatForm';
import { getSendingState } from '../operations/aiRequestStorage';
import { refreshLimits } from '../operations/payment';
import { aiPreferences } from '../preferences';
import { startNewGame } from './startNewGame';

/** Asks for a sentence, from which the AI makes a game. */
export function AskAiStandAloneForm({ dismissableIdentifier, onCloseDialog }: AskAiStandAloneFormProps) {
  const chats = useAiChats();
  const { preferences } = chats;
  const isSending = useAiChatsState((state) => getSendingState(state, newChatKey).isSending);
  const projectFiles = useProjectFiles();
  const { onCloseAskAi, onOpenAskAi } = useNavigation();
  const { showConfirmation } = useAlertDialogs();
  // void drops the promise, because an effect may return nothing but a cleanup function.
  useEffect(() => void refreshLimits(chats), [chats]);

  // Stores true under this form's identifier, so forms with another identifier stay visible.
  // useIsFormShown in askAiForms reads the same preference.
  const hide = async () => {
    const isConfirmed = await showConfirmation({
      title: msg('Hide the AI assistant?'),
      message: msg("You won't see it here anymore, unless you re-activate it from the preferences."),
    });
    if (isConfirmed)
      preferences.setEntry(aiPreferences.hiddenAskAiStandAloneForms, dismissableIdentifier, true);
  };

  return (
    <section style={{ marginBottom: 12 }}>
      <div style={{ display: 'flex', alignItems: 'center', gap: 8, marginBottom: 6 }}>
        <AiAvatar size={20} rotating={isSending} />
        <Text noMargin size="block-title" style={{ flex: 1 }}>
          {t('What would you like to create?')}
        </Text>
        <IconButton size="small" tooltip={msg('Hide')} disabled={isSending} onClick={() => hide()}>
          <CloseIcon fontSize="small" />
        </IconButton>
      </div>
      <NewChatForm
        isForNewGame
        rows={2}
        onStart={async (message) => {
          // False means signed out, declined or failed. Returning here keeps the form open with
          // its text, as startNewGame clears the input just on success.
          if (!(await startNewGame(chats, message, projectFiles))) return;
          // Where it was open, it may be too narrow to follow how a game begins.
          onCloseAskAi();
          // Comes after the closing, so that the assistant opens anew in the center instead of
          // staying where it was.
          onOpenAskAi(undefined, 'center');
          onCloseDialog?.();
        }}
      />
    </section>
  );
}
