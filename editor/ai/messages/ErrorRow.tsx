/*
 * Shows the message of a failed request, with a button to retry if canRetryAiRequest allows it,
 * and renders nothing in any other status.
 */
import type { AiRequest } from '@editor/services/generation';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Text } from '@ui/text/Text';
import { useAiChats } from '../AiChats';
import { canRetryAiRequest } from '../model/aiRequest';
import { retryChatRequest } from '../operations/retryChatRequest';

/** Why the last turn of the AI failed. */
export function ErrorRow({ aiRequest }: { aiRequest: AiRequest }) {
  const chats = useAiChats();
  // This return must stay below useAiChats, because hooks have to run on each render.
  if (aiRequest.status !== 'error') return null;
  return (
    <div style={{ padding: '0 8px' }}>
      <Text color="error">{aiRequest.error?.message}</Text>
      {canRetryAiRequest(aiRequest) && (
        <FlatButton label={t('Retry')} onClick={() => void retryChatRequest(chats, aiRequest.id)} />
      )}
    </div>
  );
}
