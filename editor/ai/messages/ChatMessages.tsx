/*
 * Turns a request into the rows of a conversation, followed by a status line, a notice about the
 * usage limit and the dialog that asks about a dislike. A memo reduces the request and the results
 * of its editor calls to items, and renderItem picks the component by the kind of item. The store
 * of the chats supplies the results and the save or fork in progress, while feedback and a running
 * restore are local state. Restoring, retrying and sending feedback are operations that receive
 * that store.
 */
import type { Project } from '@core/library';
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { useHasUnsavedChanges } from '@editor/project/UnsavedChangesContext';
import type { AiRequest } from '@editor/services/generation';
import { useProjectFileState } from '@editor/workbench/useProjectFiles';
import { t } from '@foundation/i18n';
import { Records } from '@ui/errors/RecordBoundary';
import { Text } from '@ui/text/Text';
import { type ReactNode, useMemo, useState } from 'react';
import { useAiChats, useAiChatsState } from '../AiChats';
import { canRetryAiRequest, getFunctionCalls, isAssistantMessage } from '../model/aiRequest';
import { getFunctionCallLabel } from '../model/getFunctionCallLabel';
import { getSendingState } from '../operations/aiRequestStorage';
import { getPendingEditApproval } from '../operations/editApprovals';
import { canSendAiRequest, getAiLimits, switchToCredits, useUsesCredits } from '../operations/payment';
import { restoreChatProjectSave } from '../operations/restoreChatProjectSave';
import { retryChatRequest } from '../operations/retryChatRequest';
import { sendChatFeedback } from '../operations/sendChatFeedback';
import { AiCreditsLimitRow } from './AiCreditsLimitRow';
import { AiRequestErrorRow } from './AiRequestErrorRow';
import { AiRequestFeedbackDialog } from './AiRequestFeedbackDialog';
import { MessageAttachmentsList } from './attachments';
import { ChatBubble } from './ChatBubble';
import { ChatMarkdownText } from './ChatMarkdownText';
import {
  buildChatMessageItems,
  type ChatMessageItem,
  getFunctionCallItemsByTaskId,
  getVersionToRestore,
} from './chatMessageItems';
import { FunctionCallsGroup } from './FunctionCallsGroup';
import { MessageFeedbackButtons } from './MessageFeedbackButtons';
import { OrchestratorPlan } from './OrchestratorPlan';
import { SaveRow } from './SaveRow';
import { SuggestionLines } from './SuggestionLines';
import { SendingLabel, WorkingLabel } from './WorkingLabel';

interface ChatMessagesProps {
  project: Project | null;
  aiRequest: AiRequest;
  /** The service or the editor is at work for it. */
  isWorking: boolean;
  isForAnotherProject: boolean;
  /** The user has tried to send a message, and has nothing left to pay it with. */
  hasReachedLimit: boolean;
  onStartOrOpenChat: (aiRequestId: string | null) => void;
  onChooseSuggestion: (suggestedMessage: string) => void;
}

/** The conversation of a chat, and how it stands. */
export function ChatMessages(props: ChatMessagesProps) {
  const { project, aiRequest, isWorking, isForAnotherProject, onStartOrOpenChat } = props;
  const chats = useAiChats();
  const { id, mode, status, output } = aiRequest;
  const results = useAiChatsState((state) => state.editorFunctionCallResults.get(id));
  const savingProjectForMessageId = useAiChatsState((state) => state.savingProjectForMessageId);
  // The store has one forking state for all chats, so it counts only if it names this request.
  // Otherwise this is null and no row is shown as restoring.
  const forkedMessageId = useAiChatsState(({ forkingState }) =>
    forkingState?.aiRequestId === id ? forkingState.messageId : null,
  );
  const hasFeedback = useAiChatsState(({ access }) => access === 'online service');
  const { fileMetadata } = useProjectFileState();
  const hasUnsavedChanges = useHasUnsavedChanges();
  const [isRestoring, setIsRestoring] = useState(false);
  // Keyed by the index of the message, and kept only as long as this component is mounted.
  const [feedback, setFeedback] = useState<Record<number, 'like' | 'dislike'>>({});
  const [dislikedIndex, setDislikedIndex] = useState<number | null>(null);

  const items = useMemo(() => {
    const all = buildChatMessageItems(aiRequest, results, savingProjectForMessageId);
    // While the chat is being forked at a message, what follows the save of that message is
    // hidden. With the save at index 6, slice(0, 7) keeps items 0 to 6. If no save matches,
    // findIndex gives -1 and the whole list stays.
    const forkedAt = all.findIndex(
      (item) => item.kind === 'save' && !!forkedMessageId && item.message.messageId === forkedMessageId,
    );
    return forkedAt < 0 ? all : all.slice(0, forkedAt + 1);
  }, [aiRequest, results, savingProjectForMessageId, forkedMessageId]);
  const itemsByTaskId = useMemo(() => getFunctionCallItemsByTaskId(aiRequest, results), [aiRequest, results]);

  // Shared by the restore buttons and the suggestions, so that neither can be used during a
  // restore, during work, or in a chat of another project.
  const disabled = isWorking || isForAnotherProject || isRestoring;
  const isRequestStopped = status === 'suspended';
  // A stopped request counts as ended too, but one with an error does not, so it gets no feedback
  // buttons.
  const isEnded = !isWorking && (status === 'ready' || isRequestStopped);
  const currentVersion = fileMetadata?.version;
  const restore = (messageIndex: number) => {
    setIsRestoring(true);
    // The flag is cleared in finally, so a failed restore does not leave the buttons disabled for
    // good.
    void restoreChatProjectSave(chats, aiRequest, messageIndex).finally(() => setIsRestoring(false));
  };
  // A like is sent at once. A dislike is only marked here and opens the dialog, whose callback
  // sends it together with the reason, so that it is not sent twice.
  const sendFeedback = (messageIndex: number, value: 'like' | 'dislike') => {
    setFeedback({ ...feedback, [messageIndex]: value });
    if (value === 'dislike') setDislikedIndex(messageIndex);
    else void sendChatFeedback(chats, id, { messageIndex, feedback: value });
  };
  // Without the online service, onFeedback is null, but the buttons are still rendered with the
  // text to copy. A plan passes no text.
  const renderFeedback = (messageIndex: number, textToCopy?: string): ReactNode =>
    isEnded && (
      <MessageFeedbackButtons
        currentFeedback={feedback[messageIndex]}
        onFeedback={hasFeedback ? (value) => sendFeedback(messageIndex, value) : null}
        textToCopy={textToCopy}
      />
    );
  // Also used for the text that follows a plan. Feedback belongs to the last message only, and not
  // to reasoning.
  const renderText = (item: Extract<ChatMessageItem, { kind: 'text' }>): ReactNode => (
    <>
      <FunctionCallsGroup items={item.functionCallItems} {...{ project, isRequestStopped, mode }} />
      {item.text && (
        <div style={{ opacity: item.isReasoning ? 0.75 : undefined }}>
          <ChatMarkdownText source={item.text} />
        </div>
      )}
      {item.text && item.isLastMessage && !item.isReasoning && renderFeedback(item.messageIndex, item.text)}
    </>
  );

  const renderItem = (item: ChatMessageItem, index: number): ReactNode => {
    switch (item.kind) {
      case 'user_message': {
        const { message, messageIndex } = item;
        // The version is looked up only if the open project is the one that the request belongs
        // to. Without a version, the bubble gets no restore button.
        const version =
          project?.getProjectUuid() === aiRequest.gameId ? getVersionToRestore(output, messageIndex) : null;
        // Restoring would change nothing if the file is at that version without unsaved changes.
        // With version "v3" open and edited, isPresent is false and the button stays enabled, as
        // going back still undoes the edits.
        const isPresent = version === currentVersion && !hasUnsavedChanges;
        return (
          <ChatBubble
            key={`user ${messageIndex}`}
            author="user"
            restoreProps={
              version
                ? {
                    onRestore: () => restore(messageIndex),
                    disabled: disabled || !currentVersion || isPresent,
                  }
                : undefined
            }
          >
            <ChatMarkdownText source={message.content.map(({ text }) => text).join('\n')} />
            {message.attachments && <MessageAttachmentsList attachments={message.attachments} />}
          </ChatBubble>
        );
      }
      case 'text':
        return (
          (item.text || item.functionCallItems.length > 0) && (
            <ChatBubble key={`text ${item.messageIndex}:${item.messageContentIndex}`} author="assistant">
              {renderText(item)}
            </ChatBubble>
          )
        );
      // The key comes from the first call, so it stays the same when more calls are added to the
      // end of the group.
      case 'function_call_group':
        return (
          <ChatBubble key={`calls ${item.items[0]!.key}`} author="assistant">
            <FunctionCallsGroup items={item.items} {...{ project, isRequestStopped, mode }} />
          </ChatBubble>
        );
      case 'save': {
        const { messageIndex, message, isSaving, isRestored } = item;
        const version = message.projectVersionIdAfterMessage;
        // If "v5" was saved here and is open unchanged, there is nothing to restore and the row
        // gets null. After an edit, or once "v6" is open, restoring is offered. Both versions must
        // be known for that.
        const canRestore = !!currentVersion && !!version && (version !== currentVersion || hasUnsavedChanges);
        const { forkedFromAiRequestId } = aiRequest;
        return (
          <SaveRow
            key={`save ${messageIndex}`}
            isSaving={isSaving}
            isRestoring={!!forkedMessageId && message.messageId === forkedMessageId}
            disabled={disabled}
            onRestore={canRestore ? () => restore(messageIndex) : null}
            onViewOriginalChat={
              isRestored && forkedFromAiRequestId ? () => onStartOrOpenChat(forkedFromAiRequestId) : null
            }
          />
        );
      }
      case 'suggestions': {
        // The explanation and the suggestions are independent: onlyShowExplanationMessage drops
        // the suggestions but keeps the bubble, and without an explanation its function calls are
        // not shown either.
        const { messageIndex, message, onlyShowExplanationMessage, functionCallItems } = item;
        const { explanationMessage, suggestions = [] } = message.suggestions ?? {};
        return (
          <div key={`suggestions ${messageIndex}`}>
            {explanationMessage && (
              <ChatBubble author="assistant">
                <FunctionCallsGroup items={functionCallItems} {...{ project, isRequestStopped }} />
                <ChatMarkdownText source={explanationMessage} />
              </ChatBubble>
            )}
            {!onlyShowExplanationMessage && (
              <SuggestionLines
                suggestions={suggestions}
                disabled={disabled}
                onChoose={props.onChooseSuggestion}
              />
            )}
          </div>
        );
      }
      case 'orchestrator_plan': {
        const { messageIndex, plan, messageId, followingText } = item;
        // A text after the plan brings its own feedback buttons through renderText. A plan without
        // one shows them only while it is the last item, so that they stay at the end of the chat.
        const isLast = index === items.length - 1;
        return (
          <OrchestratorPlan
            key={`plan ${messageIndex}`}
            plan={plan}
            messageId={messageId}
            functionCallItemsByTaskId={itemsByTaskId}
            project={project}
          >
            {followingText ? renderText(followingText) : isLast && renderFeedback(messageIndex)}
          </OrchestratorPlan>
        );
      }
    }
  };

  return (
    <>
      <Records>{items.map(renderItem)}</Records>
      <StatusLine {...props} />
      <UsageLimit hasReachedLimit={props.hasReachedLimit} />
      {dislikedIndex !== null && (
        <AiRequestFeedbackDialog
          mode={mode}
          onClose={() => setDislikedIndex(null)}
          onSendFeedback={(reason, freeFormDetails) =>
            void sendChatFeedback(chats, id, {
              messageIndex: dislikedIndex,
              feedback: 'dislike',
              reason,
              freeFormDetails,
            })
          }
        />
      )}
    </>
  );
}

/**
 * One shared array, so that the labels keep the same reference between renders while nothing runs.
 */
const noLabels: readonly string[] = [];

/** What the running calls do. */
function useRunningCallLabels({ output, id }: AiRequest, project: Project | null): readonly string[] {
  const results = useAiChatsState((state) => state.editorFunctionCallResults.get(id));
  return useMemo(() => {
    // The empty array makes flatMap drop the calls that are not working, which leaves a set of the
    // ids of running calls.
    const working = new Set(results?.flatMap(({ status, call_id }) => (status === 'working' ? call_id : [])));
    if (working.size === 0) return noLabels;
    // The results hold ids, while the label needs the call itself, so the calls are looked up in
    // the messages of the assistant. Dots at the end are cut off: "Adding objects..." becomes
    // "Adding objects".
    return output
      .filter(isAssistantMessage)
      .flatMap(getFunctionCalls)
      .filter(({ call_id }) => working.has(call_id))
      .map((call) => getFunctionCallLabel(call, project).replace(/\.+$/, ''));
  }, [output, results, project]);
}

/**
 * Shows at most one state, so the order of the checks is their priority: an error, a pending
 * approval, a stopped request, a message being sent, and then work in general.
 */
function StatusLine({
  aiRequest,
  project,
  isWorking,
  isForAnotherProject,
  onStartOrOpenChat,
}: ChatMessagesProps) {
  const chats = useAiChats();
  const { id, status, error } = aiRequest;
  const isWaitingForApproval = useAiChatsState((state) => !!getPendingEditApproval(state, id));
  const isSending = useAiChatsState((state) => getSendingState(state, id).isUserMessage);
  const labels = useRunningCallLabels(aiRequest, project);
  if (status === 'error') {
    // In a chat of another project the retry is withheld, but hasExhaustedRetries stays false as
    // long as the request itself could be retried.
    const canRetry = canRetryAiRequest(aiRequest);
    return (
      <AiRequestErrorRow
        error={error}
        onRetry={canRetry && !isForAnotherProject ? () => retryChatRequest(chats, id) : null}
        hasExhaustedRetries={!canRetry}
        onStartNewChat={() => onStartOrOpenChat(null)}
      />
    );
  }
  if (isWaitingForApproval) return null;
  // A suspended request can be at work again before its status changes, and then falls through to
  // the labels below.
  if (status === 'suspended' && !isWorking)
    return (
      <Text noMargin color="secondary" size="body-small">
        {t('Stopped. Ready when you are.')}
      </Text>
    );
  if (isSending) return <SendingLabel />;
  return isWorking ? <WorkingLabel labels={labels} /> : null;
}

function UsageLimit({ hasReachedLimit }: Pick<ChatMessagesProps, 'hasReachedLimit'>) {
  const limits = getAiLimits(useAuthenticatedUser((user) => user.limits));
  const usesCredits = useUsesCredits();
  const chats = useAiChats();
  // A reached quota alone shows nothing: the notice waits until the user has tried to send a
  // message.
  if (!limits.quota?.limitReached || !hasReachedLimit) return null;
  // Switching is offered only to those who do not use credits yet, and only if canSendAiRequest
  // accepts their limits with true as its second argument.
  const canSwitch = !usesCredits && canSendAiRequest(limits, true);
  return (
    <AiCreditsLimitRow
      quota={limits.quota}
      availableCredits={limits.availableCredits}
      onSwitchToVarnothCredits={canSwitch ? () => switchToCredits(chats) : null}
    />
  );
}
