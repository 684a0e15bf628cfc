/*
 * Shows the text of a user's message in a card, keeping the line breaks and spaces that were
 * typed.
 */
import type { AiUserMessage } from '@editor/services/generation';
import { Card } from '@ui/layout/Card';
import { Text } from '@ui/text/Text';
import { getUserRequestText } from '../model/aiRequest';

export const UserMessage = ({ message }: { message: AiUserMessage }) => (
  <Card>
    <Text noMargin style={{ whiteSpace: 'pre-wrap' }}>
      {getUserRequestText(message)}
    </Text>
  </Card>
);
