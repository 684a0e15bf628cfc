import type { AiChats } from '../AiChats';
import { getUserRequestText } from '../model/aiRequest';

/** How far back the user is in the first prompts of their chats, and what they had typed before. */
const positions = new WeakMap<AiChats, { index: number; typedText: string }>();

export const resetNavigation = (chats: AiChats): void => void positions.delete(chats);

/** Returns the text to show in place of the current one, or null to leave that. */
export function handleNavigateHistory(
  chats: AiChats,
  direction: 'up' | 'down',
  currentText: string,
): string | null {
  const texts = [...chats.store.getState().aiRequestSummaries.values()]
    .sort((a, b) => b.updatedAt.localeCompare(a.updatedAt))
    .map(({ firstUserMessage }) => (firstUserMessage ? getUserRequestText(firstUserMessage) : ''))
    .filter(Boolean);
  const { index, typedText } = positions.get(chats) ?? { index: -1, typedText: currentText };
  const next = direction === 'up' ? Math.min(index + 1, texts.length - 1) : index - 1;
  if (next === index || next < -1) return null;
  if (next === -1) resetNavigation(chats);
  else positions.set(chats, { index: next, typedText });
  return next === -1 ? typedText : texts[next]!;
}
