import type { Project } from '@core/library';
import { t } from '@foundation/i18n';
import { LoadingPlaceholder } from '@ui/status/LoadingPlaceholder';
import { Text } from '@ui/text/Text';
import { newChatKey, useAiChats, useAiChatsState } from '../AiChats';
import { ChatMessages } from '../messages/ChatMessages';
import { hasAiRequestPendingWork } from '../model/aiRequest';
import { sendChatMessage } from '../operations/sendChatMessage';
import { startChatRequest } from '../operations/startChatRequest';
import { stopChatRequest } from '../operations/suspendAiRequest';
import { getSendingState } from '../requests/aiRequestStorage';
import { ChatInput } from './ChatInput';
import { EditApprovalRow } from './EditApprovalRow';

/** One chat, or without an id the form that starts one. */
export function AiRequestChat({
  project,
  aiRequestId,
}: {
  project: Project | null;
  aiRequestId: string | null;
}) {
  const chats = useAiChats();
  const key = aiRequestId ?? newChatKey;
  const request = useAiChatsState((state) => state.aiRequests.get(key));
  const isLoading = useAiChatsState((state) => !!state.aiRequestLoadingStates.get(key)?.isLoading);
  const sendingState = useAiChatsState((state) => getSendingState(state, key));
  const results = useAiChatsState((state) => state.editorFunctionCallResults.get(key));
  const isWorking =
    sendingState.isSending || (!!request && hasAiRequestPendingWork(request, results ?? null));

  if (isLoading) return <LoadingPlaceholder />;
  if (aiRequestId && !request)
    return <Text color="error">{t('This chat could not be loaded. Verify your internet connection.')}</Text>;
  return (
    <>
      {request ? <ChatMessages project={project} aiRequest={request} /> : <div style={{ flex: 1 }} />}
      <EditApprovalRow aiRequestId={key} />
      {!!sendingState.lastSendError && (
        <Text color="error">{t('The message could not be sent. Try again.')}</Text>
      )}
      <ChatInput
        chatKey={key}
        isWorking={isWorking}
        onSend={(text) =>
          void (request
            ? sendChatMessage(chats, { aiRequestId: request.id, userMessage: text })
            : startChatRequest(chats, { userRequest: text }))
        }
        onStop={() => void stopChatRequest(chats)}
      />
    </>
  );
}
