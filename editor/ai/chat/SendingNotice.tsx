import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { t } from '@foundation/i18n';
import { Text } from '@ui/text/Text';
import { useAiChatsState } from '../AiChats';
import { ChatInUse } from '../ChatService';
import { getSendingState } from '../operations/aiRequestStorage';
import { canSendAiRequest, getAiLimits, useUsesCredits } from '../operations/payment';
import { AiUsageIndicator } from './AiUsageIndicator';

/** Whether the user's usage lets them send a message. */
export function useCanPay(): boolean {
  const limits = useAuthenticatedUser((user) => user.limits);
  const usesCredits = useUsesCredits();
  const isOnline = useAiChatsState(({ access }) => access === 'online service');
  return !isOnline || canSendAiRequest(getAiLimits(limits), usesCredits);
}

/** What is below the input: who pays, or what went wrong. */
export function SendingNotice({ chatKey, contextUsedRatio }: { chatKey: string; contextUsedRatio?: number }) {
  const error = useAiChatsState((state) => getSendingState(state, chatKey).lastSendError);
  const access = useAiChatsState((state) => state.access);
  if (error)
    return (
      <Text noMargin size="body-small" color="error">
        {error instanceof ChatInUse
          ? t('Another window is at work in this chat. Go on there, or wait until it has ended.')
          : t('An error happened when sending your request, please try again.')}
      </Text>
    );
  return access === 'own provider' ? (
    <Text noMargin size="body-small" color="secondary">
      {t('Your AI provider bills your account for each answer.')}
    </Text>
  ) : (
    <div>
      <AiUsageIndicator contextUsedRatio={contextUsedRatio} />
    </div>
  );
}
