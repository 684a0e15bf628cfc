import type { AiChats } from '../AiChats';
import { getUserRequestText } from '../model/aiRequest';

interface Position {
  /** The input in which the user walks. */
  chatKey: string;
  /** How far back they are in the first prompts of their chats. */
  index: number;
  /** What was in the input before. */
  typedText: string;
}

const positions = new WeakMap<AiChats, Position>();

export const resetNavigation = (chats: AiChats): void => void positions.delete(chats);

/** Returns the text to show in place of the current one, or null to leave that. */
export function handleNavigateHistory(
  chats: AiChats,
  chatKey: string,
  direction: 'up' | 'down',
  currentText: string,
): string | null {
  const texts = [...chats.store.getState().aiRequestSummaries.values()]
    .sort((a, b) => b.updatedAt.localeCompare(a.updatedAt))
    .map(({ firstUserMessage }) => (firstUserMessage ? getUserRequestText(firstUserMessage) : ''))
    .filter(Boolean);
  const position = positions.get(chats);
  // What was typed in another chat stays there.
  const { index, typedText } =
    position?.chatKey === chatKey ? position : { index: -1, typedText: currentText };
  const next = direction === 'up' ? Math.min(index + 1, texts.length - 1) : index - 1;
  if (next === index || next < -1) return null;
  if (next === -1) resetNavigation(chats);
  else positions.set(chats, { chatKey, index: next, typedText });
  return next === -1 ? typedText : texts[next]!;
}
