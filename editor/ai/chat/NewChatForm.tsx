import { stores } from '@editor/stores/stores';
import { t } from '@foundation/i18n';
import { TextButton } from '@ui/buttons/TextButton';
import { Text } from '@ui/text/Text';
import { type ReactNode, type Ref, useState } from 'react';
import { AiAvatar } from '../AiAvatar';
import { newChatKey, useAiChats, useAiChatsState } from '../AiChats';
import { getSendingState } from '../operations/aiRequestStorage';
import { switchToCredits, useUsesCredits } from '../operations/payment';
import { ChatInput } from './ChatInput';
import { existingGamePromptPlaceholders, newGamePromptPlaceholders } from './promptPlaceholders';
import { SendingNotice, useCanPay } from './SendingNotice';

interface NewChatFormProps {
  /** There is no project, or a new one is going to replace it. */
  isForNewGame: boolean;
  rows: number;
  onStart: (message: { userRequest: string; attachmentIds: string[] }) => Promise<unknown>;
  controls?: ReactNode;
  ref?: Ref<HTMLTextAreaElement>;
}

/** Where the user types the first message of a chat. */
export function NewChatForm({ isForNewGame, rows, onStart, controls, ref }: NewChatFormProps) {
  const isSending = useAiChatsState((state) => getSendingState(state, newChatKey).isSending);
  const hasFailed = useAiChatsState((state) => !!getSendingState(state, newChatKey).lastSendError);
  const canPay = useCanPay();
  const [random] = useState(Math.random);
  /** Questions may come before the message is sent. */
  const [isStarting, setIsStarting] = useState(false);
  const [wasRefused, setWasRefused] = useState(false);
  const prompts = isForNewGame ? newGamePromptPlaceholders : existingGamePromptPlaceholders;
  return (
    <>
      <ChatInput
        ref={ref}
        chatKey={newChatKey}
        rows={rows}
        placeholder={
          isSending ? t('Thinking about your request...') : t(prompts[Math.floor(random * prompts.length)]!)
        }
        disabled={isSending || isStarting}
        isErrored={hasFailed}
        isThinking={isSending}
        canStop={false}
        canSend
        onSend={({ text, attachmentIds }) => {
          setWasRefused(!canPay);
          if (!canPay) return;
          setIsStarting(true);
          onStart({ userRequest: text, attachmentIds })
            .catch((error) => console.error('Failed to start chat:', error))
            .finally(() => setIsStarting(false));
        }}
        onStop={() => {}}
        controls={controls}
      />
      <SendingNotice chatKey={newChatKey} />
      {wasRefused && !canPay && <OutOfCredits />}
    </>
  );
}

function OutOfCredits() {
  const chats = useAiChats();
  const usesCredits = useUsesCredits();
  const { creditsDialogs } = stores;
  return usesCredits ? (
    <>
      <AiAvatar size={24} sad />
      <Text>{t("You've ran out of Varnoth Credits.")}</Text>
      <TextButton
        primary
        label={t('Get credit packs')}
        onClick={() => creditsDialogs.openCreditsPackageDialog({ placementId: 'ai-requests' })}
      />
    </>
  ) : (
    <>
      <AiAvatar size={24} sad />
      <Text>
        {t("You've ran out of free AI requests.")} {t('Switch to Varnoth credits or keep building with AI.')}
      </Text>
      <TextButton primary label={t('Use Varnoth Credits')} onClick={() => switchToCredits(chats)} />
    </>
  );
}
