import { attachmentErrorTexts } from '@editor/generation-api/attachments';
import { BlobObjectUrl } from '@foundation/files/BlobObjectUrl';
import { i18n, msg, t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { keyframes, styled } from '@mui/material/styles';
import { isOfInputMethod } from '@runtime/pages/inputMethods';
import { IconButton } from '@ui/buttons/IconButton';
import { StopIcon } from '@ui/icons/icons';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { isValidateKey } from '@ui/keyboard/keys';
import { ArrowUp, Paperclip } from 'lucide-react';
import { type DragEvent, type KeyboardEvent, type ReactNode, type Ref, useRef, useState } from 'react';
import { useAiChats, useAiChatsState } from '../AiChats';
import { AttachmentChip } from '../messages/attachments';
import { setDraft } from '../operations/aiRequestStorage';
import { handleNavigateHistory, resetNavigation } from '../operations/promptHistory';

const AttachIcon = outlineIcon(Paperclip);
const SendIcon = outlineIcon(ArrowUp);

const glow = keyframes({ to: { opacity: 0.25 } });

const Frame = styled('div')({
  position: 'relative',
  display: 'flex',
  flexDirection: 'column',
  gap: 4,
  padding: 8,
  borderRadius: 12,
  border: '1px solid var(--theme-text-field-hover-border-color)',
  backgroundColor: 'var(--theme-text-field-default-background-color)',
  '&:focus-within': { borderColor: 'var(--theme-text-field-active-border-color)' },
  // The border glows while the AI thinks: its mask leaves out what is inside.
  '&.thinking::before': {
    content: '""',
    position: 'absolute',
    inset: -1,
    padding: 1.5,
    borderRadius: 'inherit',
    background: 'linear-gradient(135deg, #8f6bff, #3bf7f4, #ff7ad9)',
    mask: 'linear-gradient(#000 0 0) content-box exclude, linear-gradient(#000 0 0)',
    pointerEvents: 'none',
  },
  '@media (prefers-reduced-motion: no-preference)': {
    '&.thinking::before': { animation: `${glow} 1.2s ease-in-out infinite alternate` },
  },
  '&.errored': { borderColor: 'var(--theme-message-error-color)' },
  '&.dropTarget': { borderStyle: 'dashed', borderColor: 'var(--theme-drop-indicator-can-drop-color)' },
  '& textarea': {
    // It grows with its text.
    fieldSizing: 'content',
    maxHeight: '9lh',
    resize: 'none',
    border: 'none',
    outline: 'none',
    padding: '2px 4px',
    background: 'none',
    color: 'var(--theme-text-default-color)',
    font: 'inherit',
    fontSize: 14,
    lineHeight: '20px',
  },
  '& .controls': { display: 'flex', alignItems: 'center', gap: 4 },
});

const longestMessage = 6000;

/** The user drags files, and not a tab or an object. */
const holdsFiles = ({ dataTransfer }: DragEvent): boolean => dataTransfer.types.includes('Files');

interface ChatInputProps {
  chatKey: string;
  placeholder: string;
  disabled?: boolean;
  isErrored?: boolean;
  /** The AI is at work on what was written here. */
  isThinking?: boolean;
  rows?: number;
  /** What a click on the button does: it stops the AI while that can be stopped. */
  canStop: boolean;
  canSend: boolean;
  onSend: (message: { text: string; attachmentIds: string[] }) => void;
  onStop: () => void;
  /** Beside the buttons. */
  controls?: ReactNode;
  ref?: Ref<HTMLTextAreaElement>;
}

/** What is typed and attached here belongs to the window, so it survives the tab. */
export function ChatInput(props: ChatInputProps) {
  const { chatKey, disabled, canStop, canSend, onSend, onStop, rows = 2 } = props;
  const chats = useAiChats();
  const { attachments } = chats;
  const text = useAiChatsState((state) => state.drafts.get(chatKey) ?? '');
  const drafts = useStoreValue(attachments.store, () => attachments.getDrafts(chatKey));
  const [isDropTarget, setIsDropTarget] = useState(false);
  const fileChooser = useRef<HTMLInputElement>(null);

  const attachmentIds = drafts.flatMap(({ attachmentId }) => attachmentId ?? []);
  const isUploading = drafts.some(({ status }) => status === 'uploading');
  const isSendable = canSend && !disabled && !isUploading && (!!text.trim() || attachmentIds.length > 0);
  const send = () => {
    resetNavigation(chats);
    if (isSendable) onSend({ text: text.trim(), attachmentIds });
  };
  const addFiles = (files: Iterable<File>) => attachments.addFiles(chatKey, files);

  const onKeyDown = (event: KeyboardEvent<HTMLTextAreaElement>) => {
    if (isOfInputMethod(event)) return;
    const { key, currentTarget: field } = event;
    if (isValidateKey(event)) {
      event.preventDefault();
      if (!canStop) send();
      return;
    }
    const isAtStart = field.selectionStart === 0 && field.selectionEnd === 0;
    const isAtEnd = field.selectionStart === text.length;
    if (!((key === 'ArrowUp' && isAtStart) || (key === 'ArrowDown' && isAtEnd))) return;
    const former = handleNavigateHistory(chats, chatKey, key === 'ArrowUp' ? 'up' : 'down', text);
    if (former === null) return;
    event.preventDefault();
    setDraft(chats, chatKey, former);
    // So that the next key goes on in the same direction.
    if (key === 'ArrowUp') setTimeout(() => field.setSelectionRange(0, 0));
  };

  return (
    <Frame
      className={[props.isThinking && 'thinking', props.isErrored && 'errored', isDropTarget && 'dropTarget']
        .filter(Boolean)
        .join(' ')}
      onDragOver={(event) => {
        if (disabled || !holdsFiles(event)) return;
        event.preventDefault();
        setIsDropTarget(true);
      }}
      onDragLeave={({ currentTarget, relatedTarget }) => {
        if (!currentTarget.contains(relatedTarget as Node | null)) setIsDropTarget(false);
      }}
      onDrop={(event) => {
        setIsDropTarget(false);
        if (disabled || !holdsFiles(event)) return;
        event.preventDefault();
        addFiles(event.dataTransfer.files);
      }}
    >
      {drafts.length > 0 && (
        <div style={{ display: 'flex', flexWrap: 'wrap', gap: 6 }}>
          {drafts.map(({ localId, file, status, error }) => (
            <BlobObjectUrl key={localId} blob={file.type.startsWith('image/') ? file : null}>
              {(thumbnailUrl) => (
                <AttachmentChip
                  name={file.name}
                  size={file.size}
                  thumbnailUrl={thumbnailUrl}
                  isUploading={status === 'uploading'}
                  error={error && attachmentErrorTexts[error]}
                  onRemove={() => attachments.removeDraft(chatKey, localId)}
                />
              )}
            </BlobObjectUrl>
          ))}
        </div>
      )}
      <textarea
        ref={props.ref}
        aria-label={t('Ask AI')}
        rows={rows}
        maxLength={longestMessage}
        placeholder={props.placeholder}
        disabled={disabled}
        value={text}
        onChange={({ target }) => {
          if (!target.value) resetNavigation(chats);
          setDraft(chats, chatKey, target.value);
        }}
        onKeyDown={onKeyDown}
        onPaste={(event) => {
          const { types, files } = event.clipboardData;
          // Programs that copy a text often add a picture of it.
          if (types.includes('text/plain') || files.length === 0) return;
          event.preventDefault();
          addFiles(files);
        }}
      />
      <div className="controls">
        <IconButton
          size="small"
          tooltip={msg('Attach images or files')}
          disabled={disabled}
          onClick={() => fileChooser.current?.click()}
        >
          <AttachIcon style={{ fontSize: 18 }} />
        </IconButton>
        <input
          ref={fileChooser}
          type="file"
          multiple
          hidden
          aria-label={i18n._(msg('Attach images or files'))}
          onChange={({ target }) => {
            addFiles([...(target.files ?? [])]);
            target.value = '';
          }}
        />
        {props.controls}
        <span style={{ flex: 1 }} />
        {canStop ? (
          <IconButton size="small" tooltip={msg('Stop')} onClick={onStop}>
            <StopIcon style={{ fontSize: 18 }} />
          </IconButton>
        ) : (
          <IconButton size="small" tooltip={msg('Send')} disabled={!isSendable} onClick={send}>
            <SendIcon style={{ fontSize: 18 }} />
          </IconButton>
        )}
      </div>
    </Frame>
  );
}
