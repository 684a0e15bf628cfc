/*
 * Connects the window's chats to a tab with a toolbar, a history list and the selected chat.
 * Effects bring the store up to date when the tab becomes active, when another chat is selected or
 * when the project changes, and put a prefilled request into the draft. Opening a chat from the
 * toolbar, the list or the chat itself goes through one function, which also closes a list that
 * covers the chat. The chats live in the store, so only the layout, the state of the list and the
 * focus belong to the tab.
 */
import type { EditorContainerProps } from '@editor/workbench/EditorContainerProps';
import { EditorToolbar } from '@editor/workbench/EditorToolbar';
import { msg, t } from '@foundation/i18n';
import { IconButton } from '@ui/buttons/IconButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { AddIcon, HistoryIcon } from '@ui/icons/icons';
import { BackgroundSurface } from '@ui/layout/BackgroundSurface';
import { useWindowSize } from '@ui/window/useWindowSize';
import { useEffect, useImperativeHandle, useRef, useState } from 'react';
import { getWorkingAiRequest, newChatKey, useAiChats, useAiChatsState } from './AiChats';
import { AiRequestChat } from './chat/AiRequestChat';
import { NobodyAnswers } from './chat/NobodyAnswers';
import { AskAiHistoryPanel } from './history/AskAiHistoryPanel';
import { addToDraft, rereadAiRequest, setAiRequestSummariesGameId } from './operations/aiRequestStorage';
import { mayCloseChat, startOrOpenChat } from './operations/openChat';
import { refreshLimits } from './operations/payment';

/** Each time that something opens the tab, its props are new ones. Popping it out mounts it again with the same. */
const usedProps = new WeakSet<object>();

/** The tab of the assistant. It only shows the window's chats, which go on without it. */
export function AskAiEditorContainer({
  project,
  extraEditorProps,
  paneIdentifier,
  isActive,
  ref,
}: EditorContainerProps<'ask-ai'>) {
  const chats = useAiChats();
  const access = useAiChatsState((state) => state.access);
  const selectedAiRequestId = useAiChatsState((state) => state.selectedAiRequestId);
  const input = useRef<HTMLTextAreaElement>(null);
  const { isMobile, isMediumScreen } = useWindowSize();
  // The pane on the right wins over the window's size: a tab there gets the right drawer on a
  // small screen, too.
  let layout: 'side-panel' | 'left-drawer' | 'right-drawer' = 'side-panel';
  if (paneIdentifier === 'right') layout = 'right-drawer';
  else if (isMobile || isMediumScreen) layout = 'left-drawer';
  const isSidePanel = layout === 'side-panel';
  // The layout is kept beside the flag to notice when it changes. Going from the side panel to a
  // drawer closes the list, and going back opens it, whatever the user chose before. Setting it
  // while rendering makes React render again before the outdated state is shown.
  const [history, setHistory] = useState({ layout, isOpen: isSidePanel });
  // Where the list would cover the chat, it begins closed.
  if (history.layout !== layout) setHistory({ layout, isOpen: isSidePanel });
  const isHistoryOpen = history.isOpen;
  const setIsHistoryOpen = (isOpen: boolean) => setHistory({ layout, isOpen });

  // Whoever closes the tab asks here first, and the answer comes from the chats and not from this
  // component.
  useImperativeHandle(ref, () => ({ requestClose: () => mayCloseChat(chats) }), [chats]);

  // What the user has done elsewhere meanwhile counts, too.
  useEffect(() => {
    if (isActive && access === 'online service') void refreshLimits(chats);
  }, [chats, access, isActive]);
  useEffect(() => {
    // A chat may have changed while the tab was hidden, so it is read again on each return and not
    // only when it is selected. A new chat has no id and nothing to read.
    if (isActive && selectedAiRequestId) void rereadAiRequest(chats, selectedAiRequestId);
  }, [chats, isActive, selectedAiRequestId]);

  const isWorking = useAiChatsState((state) => getWorkingAiRequest(state) !== null);
  useEffect(() => {
    if (!isWorking) return;
    // Once the AI has ended. The field or the button that had the focus is gone; whoever works elsewhere keeps it there.
    return () => {
      const field = input.current;
      // The field's own document is asked, as a popped out tab can be in another window than the
      // one this code runs in. Focus on the body means that nothing else has it.
      if (field && field.ownerDocument.activeElement === field.ownerDocument.body) field.focus();
    };
  }, [isWorking]);

  const gameId = project?.getProjectUuid() ?? null;
  // The void keeps the call's result from React, which would take a returned value for a cleanup
  // function.
  useEffect(() => void setAiRequestSummariesGameId(chats, gameId), [chats, gameId]);

  useEffect(() => {
    const { prefilledUserRequest, prefillsCurrentChat } = extraEditorProps ?? {};
    if (!extraEditorProps || !prefilledUserRequest || usedProps.has(extraEditorProps)) return;
    // Marked before anything is awaited, so that a second mount with the same props can't add the
    // text twice. It stays marked if the chat then isn't opened.
    usedProps.add(extraEditorProps);
    const prefill = async () => {
      if (!prefillsCurrentChat && !(await startOrOpenChat(chats, null))) return;
      // The selection is read from the store after the wait, because opening a chat may have
      // changed it since this render. With null, the text goes to the draft of the new chat.
      addToDraft(chats, chats.store.getState().selectedAiRequestId ?? newChatKey, prefilledUserRequest);
      input.current?.focus();
    };
    void prefill();
  }, [chats, extraEditorProps]);

  // This return has to stay below all the hooks, which React needs in the same order at every
  // render, also when the access changes.
  if (access === 'nobody' || access === 'not connected' || access === 'connection lost')
    return <NobodyAnswers access={access} />;

  // The list closes only once the chat is really open. If that was refused, it stays for another
  // choice.
  const open = async (aiRequestId: string | null): Promise<boolean> => {
    const isOpen = await startOrOpenChat(chats, aiRequestId);
    if (isOpen && !isSidePanel) setIsHistoryOpen(false);
    return isOpen;
  };
  return (
    <BackgroundSurface>
      <EditorToolbar>
        <IconButton
          id="ask-ai-toggle-history-button"
          size="small"
          tooltip={isHistoryOpen ? msg('Hide the chats') : msg('Show the chats')}
          selected={isHistoryOpen}
          onClick={() => setIsHistoryOpen(!isHistoryOpen)}
        >
          <HistoryIcon />
        </IconButton>
        <span style={{ flex: 1 }} />
        {!(isSidePanel && isHistoryOpen) && (
          <RaisedButton
            primary
            icon={<AddIcon fontSize="small" />}
            label={t('New chat')}
            disabled={selectedAiRequestId === null}
            onClick={() => open(null)}
          />
        )}
      </EditorToolbar>
      <div style={{ display: 'flex', flex: 1, minHeight: 0 }}>
        <AskAiHistoryPanel
          layout={layout}
          open={isHistoryOpen}
          onClose={() => setIsHistoryOpen(false)}
          onStartOrOpenChat={open}
        />
        <div
          style={{
            display: 'flex',
            flex: 1,
            flexDirection: 'column',
            minWidth: 0,
            maxWidth: 800,
            margin: '0 auto',
          }}
        >
          <AiRequestChat
            key={selectedAiRequestId}
            project={project}
            aiRequestId={selectedAiRequestId}
            onStartOrOpenChat={(aiRequestId) => void open(aiRequestId)}
            inputRef={input}
          />
        </div>
      </div>
    </BackgroundSurface>
  );
}
