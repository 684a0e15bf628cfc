/*
 * Shows the AI chat panel: a form for a new chat, an open conversation, or a loading or retry
 * placeholder. AiRequestChat picks between them from the chat id and from what the store holds for
 * it. NewChat starts a request with the preset kept in the store; OpenChat shows the messages,
 * sends follow-ups and copies its own preset back to the store, so the next new chat starts from
 * it. Sending, working and forking states are derived from the store on each render, and only the
 * memory of a refused message is local.
 */
import type { Project } from '@core/library';
import { LiveMcpServerContext } from '@editor/editor-functions/liveServer/LiveMcpServerContext';
import { getHelpLink } from '@foundation/helpLinks';
import { Trans, t } from '@foundation/i18n';
import { usePreference } from '@foundation/preferences/usePreference';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { TextButton } from '@ui/buttons/TextButton';
import { ScrollView } from '@ui/layout/ScrollView';
import { LoadingPlaceholder } from '@ui/status/LoadingPlaceholder';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { RetryPlaceholder } from '@ui/status/RetryPlaceholder';
import { Link, OptionalLink } from '@ui/text/Link';
import { Text } from '@ui/text/Text';
import { type ReactNode, type RefObject, useContext, useEffect, useState } from 'react';
import { AiAvatar } from '../AiAvatar';
import { newChatKey, useAiChats, useAiChatsState } from '../AiChats';
import { isOfAnotherProject } from '../gameVersions';
import { ChatMessages } from '../messages/ChatMessages';
import { hasAiRequestPendingWork, isUserMessage } from '../model/aiRequest';
import { addToDraft, getSendingState, loadAiRequest } from '../operations/aiRequestStorage';
import { isAutoEditEnabled, setAutoEditEnabled } from '../operations/processFunctionCalls';
import { sendChatMessage } from '../operations/sendChatMessage';
import { startChatRequest } from '../operations/startChatRequest';
import { stopChatRequest } from '../operations/suspendAiRequest';
import { aiPreferences } from '../preferences';
import { AiConfigurationPresetSelector } from './AiConfigurationPresetSelector';
import { ChatInput } from './ChatInput';
import { EditApprovalRow } from './EditApprovalRow';
import { NewChatForm } from './NewChatForm';
import { SendingNotice, useCanPay } from './SendingNotice';
import { useStickToBottom } from './useStickToBottom';

interface AiRequestChatProps {
  /**
   * Null when no project is open: the form is then for a new game and the auto edit button is
   * hidden.
   */
  project: Project | null;
  /** Null for a new chat. */
  aiRequestId: string | null;
  /**
   * Null asks for a new chat, as the link in the notice about another project does.
   */
  onStartOrOpenChat: (aiRequestId: string | null) => void;
  /**
   * Handed to the input of whichever view is shown, so the parent can focus it in both cases.
   */
  inputRef: RefObject<HTMLTextAreaElement | null>;
}

/** So many messages of the user that a new chat would be better. */
const [longChat, tooLongChat] = [15, 20];

/**
 * The enabled state is per project, so callers render this only with a project. The value of the
 * preference hook is dropped on purpose: it only subscribes, and isAutoEditEnabled gives the
 * actual answer.
 */
function AutoEditButton({ project }: { project: Project }) {
  const chats = useAiChats();
  // Renders again when the choice changes.
  usePreference(aiPreferences.automaticallyApplyAiRequestEditsByProjectId);
  const isEnabled = isAutoEditEnabled(chats, project);
  return (
    <TextButton
      aria-pressed={isEnabled}
      label={
        <>
          {t('Auto edit')}
          <span
            style={{
              marginLeft: 6,
              padding: '0 6px',
              borderRadius: 999,
              border: '1px solid currentColor',
              opacity: isEnabled ? 1 : 0.6,
            }}
          >
            {isEnabled ? t('On') : t('Off')}
          </span>
        </>
      }
      onClick={() => setAutoEditEnabled(chats, project, !isEnabled)}
    />
  );
}

/** One chat, or the form that starts one. */
export function AiRequestChat(props: AiRequestChatProps) {
  const chats = useAiChats();
  const { aiRequestId } = props;
  // The fallback key lets both hooks run before the early returns below, whatever the id is; React
  // needs the same hooks in the same order on each render.
  const request = useAiChatsState((state) => state.aiRequests.get(aiRequestId ?? newChatKey));
  const loadingState = useAiChatsState((state) =>
    state.aiRequestLoadingStates.get(aiRequestId ?? newChatKey),
  );
  // The order counts. A request already in the store is shown even if its loading state holds an
  // error, and the placeholders are left for an id with no request. Without a loading state yet,
  // the loading placeholder is shown, not the retry one.
  if (aiRequestId === null) return <NewChat {...props} />;
  if (request) return <OpenChat {...props} />;
  return loadingState?.error ? (
    <RetryPlaceholder onRetry={() => void loadAiRequest(chats, aiRequestId)}>
      {t('This chat could not be loaded. Verify your internet connection or try again later.')}
    </RetryPlaceholder>
  ) : (
    <LoadingPlaceholder />
  );
}

function NewChat({ project, inputRef }: AiRequestChatProps) {
  const chats = useAiChats();
  // A new chat has no id yet, so its sending state is kept under newChatKey.
  const isSending = useAiChatsState((state) => getSendingState(state, newChatKey).isSending);
  // Presets are offered only when access is the online service; with another access the selector
  // is absent, but the stored preset id is still passed to startChatRequest.
  const hasPresets = useAiChatsState(({ access }) => access === 'online service');
  // Kept in the store rather than in local state, so it outlives this form and can be set by
  // OpenChat.
  const presetId = useAiChatsState(({ chosenPresetId }) => chosenPresetId);
  const { isSupported, openSetupDialog } = useContext(LiveMcpServerContext);
  const helpLink = getHelpLink('/interface/ai');
  return (
    <div className="avoid-soft-keyboard" style={{ margin: 'auto 0', padding: 10 }}>
      <div style={{ display: 'flex', flexDirection: 'column', alignItems: 'center' }}>
        <AiAvatar size={40} rotating />
        <Text size="block-title">{t('What do you want to make?')}</Text>
      </div>
      <NewChatForm
        ref={inputRef}
        isForNewGame={!project}
        rows={4}
        onStart={(message) => startChatRequest(chats, { ...message, aiConfigurationPresetId: presetId })}
        controls={
          <>
            {project && <AutoEditButton project={project} />}
            {hasPresets && (
              <AiConfigurationPresetSelector
                presetId={presetId}
                onChange={(chosenPresetId) => chats.store.update({ chosenPresetId })}
                disabled={isSending}
              />
            )}
          </>
        }
      />
      <div style={{ marginTop: 8, textAlign: 'center' }}>
        <Text size="body-small" color="secondary">
          <Trans
            id="AI can help you create a new game or work on an existing one. It may make mistakes: experiment and <0>use it for learning</0>."
            components={[
              <OptionalLink key={0} href={helpLink} onClick={() => EditorWindow.openExternalURL(helpLink)}>
                {null}
              </OptionalLink>,
            ]}
          />{' '}
          {isSupported && (
            <Trans
              id="You can also connect a <0>local AI agent</0>."
              components={[
                <Link key={0} href="#" onClick={openSetupDialog}>
                  {null}
                </Link>,
              ]}
            />
          )}
        </Text>
      </div>
    </div>
  );
}

/**
 * Expects a non-null id whose request is in the store, which AiRequestChat checks before rendering
 * it; the two non-null assertions below rest on that.
 */
function OpenChat({ project, aiRequestId, onStartOrOpenChat, inputRef }: AiRequestChatProps) {
  const chats = useAiChats();
  const id = aiRequestId!;
  const request = useAiChatsState((state) => state.aiRequests.get(id)!);
  const results = useAiChatsState((state) => state.editorFunctionCallResults.get(id) ?? null);
  const sendingState = useAiChatsState((state) => getSendingState(state, id));
  const isFetchingSuggestions = useAiChatsState((state) => state.isFetchingSuggestions);
  // True only when the fork under way is of this chat; forking another one doesn't block sending
  // here.
  const isForking = useAiChatsState(({ forkingState }) => forkingState?.aiRequestId === id);
  const canPay = useCanPay();
  // Set on each send attempt. The limit message needs both this and !canPay, so it isn't shown
  // before the user tries to send, and it goes away as soon as paying becomes possible.
  const [wasRefused, setWasRefused] = useState(false);

  // Fetching suggestions also leaves the request in the 'working' status, but the user shouldn't
  // be kept waiting for it.
  const isSuggesting = isFetchingSuggestions && request.status === 'working';
  const hasPendingWork = hasAiRequestPendingWork(request, results, !!sendingState.lastSendError);
  // With pending work and no suggestions being fetched this is true. With status 'working' and
  // suggestions being fetched, isSuggesting cancels the pending work and the result is false,
  // unless a message is being sent. It drives the placeholder, the thinking state and the stop
  // button together.
  const isWorking = sendingState.isSending || (!isSuggesting && hasPendingWork);
  const isForAnotherProject = isOfAnotherProject(chats, request, project);
  const { view, content, onScroll, stick } = useStickToBottom(id);
  const presetId = request.aiConfiguration?.presetId;
  // Makes this chat's preset the one a new chat starts with. It runs again only when the preset id
  // changes, not on each update of the request, and a request without a preset leaves the stored
  // choice alone.
  useEffect(() => {
    if (presetId) chats.store.update({ chosenPresetId: presetId });
  }, [chats, presetId]);
  // Only the user's messages count towards the length notice: 14 show nothing, 15 to 19 a warning,
  // 20 or more an error.
  const userMessagesCount = request.output.filter(isUserMessage).length;

  const isBuilding = request.mode === 'agent' || request.mode === 'orchestrator';
  let placeholder = isBuilding
    ? t('Specify something more to the AI to build')
    : t('Ask a follow up question');
  // Another project wins over working: the input is disabled then, so the text has to tell how to
  // continue.
  if (isForAnotherProject) placeholder = t('You must re-open the project to continue this chat.');
  else if (isWorking) placeholder = t('Thinking about your request...');

  // For another project the way out replaces the sending notice, as nothing can be sent from here.
  const notice: ReactNode = isForAnotherProject ? (
    <Text noMargin size="body-small" color="secondary">
      <Trans
        id="This request is for another project. <0>Start a new chat</0> to build on a new project."
        components={[
          <Link key={0} href="#" onClick={() => onStartOrOpenChat(null)}>
            {null}
          </Link>,
        ]}
      />
    </Text>
  ) : (
    <SendingNotice chatKey={id} contextUsedRatio={request.contextStats?.usedPercentage} />
  );

  return (
    <>
      <ScrollView ref={view} onScroll={onScroll}>
        <div ref={content} style={{ display: 'flex', flexDirection: 'column', gap: 8, padding: 10 }}>
          <ChatMessages
            project={project}
            aiRequest={request}
            isWorking={isWorking}
            isForAnotherProject={isForAnotherProject}
            hasReachedLimit={wasRefused && !canPay}
            onStartOrOpenChat={onStartOrOpenChat}
            onChooseSuggestion={(suggestedMessage) => {
              // A suggestion goes into this chat's draft and isn't sent, so the user can still
              // edit it; focus moves to the input for that.
              addToDraft(chats, id, suggestedMessage);
              inputRef.current?.focus();
            }}
          />
          <EditApprovalRow project={project} aiRequestId={id} />
          {userMessagesCount >= longChat && (
            <NoticeMessage kind={userMessagesCount >= tooLongChat ? 'error' : 'warning'}>
              {t(
                'The chat is becoming long - consider creating a new chat to ask other questions. The AI will better analyze your game and request in a new chat.',
              )}
            </NoticeMessage>
          )}
        </div>
      </ScrollView>
      <div className="avoid-soft-keyboard" style={{ padding: 10 }}>
        <ChatInput
          ref={inputRef}
          chatKey={id}
          placeholder={placeholder}
          disabled={isForAnotherProject}
          isErrored={!!sendingState.lastSendError}
          isThinking={isWorking}
          canStop={isWorking}
          canSend={!isForking}
          onSend={({ text, attachmentIds }) => {
            // Comes before the payment check, so it happens for a refused message too.
            stick();
            // When canPay is false, wasRefused becomes true and nothing is sent; when it is true,
            // the flag is cleared and the message goes out. The promise isn't awaited; progress
            // and errors reach this view through the sending state in the store.
            setWasRefused(!canPay);
            if (canPay) void sendChatMessage(chats, { aiRequestId: id, userMessage: text, attachmentIds });
          }}
          onStop={() => void stopChatRequest(chats)}
          controls={
            <>
              {project && <AutoEditButton project={project} />}
              {presetId && (
                // It was chosen with the first message.
                <AiConfigurationPresetSelector presetId={presetId} disabled />
              )}
            </>
          }
        />
        {notice}
      </div>
    </>
  );
}
