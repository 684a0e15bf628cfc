import type { EditorContainerProps } from '@editor/workbench/EditorContainerProps';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { BackgroundSurface } from '@ui/layout/BackgroundSurface';
import { useEffect, useState } from 'react';
import { newChatKey, useAiChats, useAiChatsState } from './AiChats';
import { AiRequestChat } from './chat/AiRequestChat';
import { NobodyAnswers } from './chat/NobodyAnswers';
import { ChatHistory } from './history/ChatHistory';
import { selectAiRequest, setDraft } from './requests/aiRequestStorage';

/** Each time that something opens the tab, its props are new ones. Popping it out mounts it again with the same. */
const usedProps = new WeakSet<object>();

/** The tab of the assistant. It only shows the window's chats, which go on without it. */
export function AskAiEditorContainer({ project, extraEditorProps }: EditorContainerProps<'ask-ai'>) {
  const chats = useAiChats();
  const access = useAiChatsState((state) => state.access);
  const selectedAiRequestId = useAiChatsState((state) => state.selectedAiRequestId);
  const [isHistoryShown, setIsHistoryShown] = useState(false);

  useEffect(() => {
    const { prefilledUserRequest, prefillsCurrentChat } = extraEditorProps ?? {};
    if (!extraEditorProps || !prefilledUserRequest || usedProps.has(extraEditorProps)) return;
    usedProps.add(extraEditorProps);
    if (!prefillsCurrentChat) selectAiRequest(chats, null);
    setDraft(chats, chats.store.getState().selectedAiRequestId ?? newChatKey, prefilledUserRequest);
  }, [chats, extraEditorProps]);

  if (access === 'nobody' || access === 'not connected') return <NobodyAnswers access={access} />;
  return (
    <BackgroundSurface>
      <div style={{ display: 'flex', gap: 4, padding: 4 }}>
        <FlatButton
          label={t('New chat')}
          onClick={() => {
            setIsHistoryShown(false);
            selectAiRequest(chats, null);
          }}
        />
        <FlatButton label={t('History')} onClick={() => setIsHistoryShown(!isHistoryShown)} />
      </div>
      {isHistoryShown ? (
        <ChatHistory onChosen={() => setIsHistoryShown(false)} />
      ) : (
        <AiRequestChat key={selectedAiRequestId} project={project} aiRequestId={selectedAiRequestId} />
      )}
    </BackgroundSurface>
  );
}
