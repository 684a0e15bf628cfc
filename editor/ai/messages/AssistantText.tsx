import type { AiAssistantContent, AiFunctionCall } from '@editor/services/generation';
import { Text } from '@ui/text/Text';

/** What the AI has written, or a summary of what it thought. */
export const AssistantText = ({ part }: { part: Exclude<AiAssistantContent, AiFunctionCall> }) => (
  <Text
    color={part.type === 'reasoning' ? 'secondary' : undefined}
    style={{ whiteSpace: 'pre-wrap', padding: '0 8px' }}
  >
    {part.type === 'reasoning' ? part.summary.text : part.text}
  </Text>
);
