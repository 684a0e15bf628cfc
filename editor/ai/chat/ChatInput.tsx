import { t } from '@foundation/i18n';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { TextField } from '@ui/fields/TextField';
import { useAiChats, useAiChatsState } from '../AiChats';
import { setDraft } from '../requests/aiRequestStorage';

interface ChatInputProps {
  chatKey: string;
  isWorking: boolean;
  onSend: (text: string) => void;
  onStop: () => void;
}

/** What is typed here belongs to the window, so it survives the tab. */
export function ChatInput({ chatKey, isWorking, onSend, onStop }: ChatInputProps) {
  const chats = useAiChats();
  const text = useAiChatsState((state) => state.drafts.get(chatKey) ?? '');
  const send = () => {
    if (text.trim() && !isWorking) onSend(text.trim());
  };
  return (
    <div style={{ display: 'flex', gap: 8, padding: 8 }}>
      <TextField
        fullWidth
        multiline
        rowsMax={8}
        margin="none"
        aria-label={t('Ask AI')}
        value={text}
        onChange={(_event, newText) => setDraft(chats, chatKey, newText)}
        onKeyDown={(event) => {
          if (event.key !== 'Enter' || event.shiftKey || event.nativeEvent.isComposing) return;
          event.preventDefault();
          send();
        }}
      />
      {isWorking ? (
        <RaisedButton label={t('Stop')} onClick={onStop} />
      ) : (
        <RaisedButton primary label={t('Send')} disabled={!text.trim()} onClick={send} />
      )}
    </div>
  );
}
