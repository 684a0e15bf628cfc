/**
 * What the model gets of a chat. Each answer is paid for with all that is sent, so pictures and results of tools are left
 * out when newer ones have taken their place. The chat itself keeps them.
 */
import type { ChatMessage, ChatToolCall } from '@app/channels';
import { parseJsonObject } from '../model/aiRequest';

/** In characters. Results become old by so many at a time: what a provider has cached ends at the first change. */
const resultsPerStep = 50_000;
/** In characters. Its beginning says what was done. */
const longestOldResult = 500;

export const hasImages = ({ role, content }: ChatMessage): boolean =>
  role === 'user' && Array.isArray(content) && content.some(({ type }) => type === 'image_url');

/** Screenshots that tools have made. Messages of the user begin with their text. */
export const isOnlyImages = (message: ChatMessage | undefined): boolean =>
  message?.role === 'user' &&
  Array.isArray(message.content) &&
  message.content.every(({ type }) => type === 'image_url');

export const withoutImages = (message: ChatMessage): ChatMessage =>
  message.role === 'user' && Array.isArray(message.content)
    ? {
        ...message,
        content: message.content.map((part) =>
          part.type === 'image_url' ? { type: 'text', text: '(a picture that is not sent)' } : part,
        ),
      }
    : message;

const shortenOldResult = (text: string): string =>
  text.length > longestOldResult
    ? `${text.slice(0, longestOldResult)}… (an old result, cut: call the tool again if you need the rest)`
    : text;

/** Many providers read the arguments of earlier calls with each request, and refuse a chat in which they can't. */
function withReadableArguments(message: ChatMessage): ChatMessage {
  if (message.role !== 'assistant' || !message.tool_calls) return message;
  const makeReadable = (call: ChatToolCall): ChatToolCall => {
    const { name, arguments: json } = call.function;
    return parseJsonObject(json)
      ? call
      : { ...call, function: { name, arguments: JSON.stringify(json ? { unreadable: json } : {}) } };
  };
  return { ...message, tool_calls: message.tool_calls.map(makeReadable) };
}

const getResultLength = (message: ChatMessage): number =>
  message.role === 'tool' ? message.content.length : 0;

/** Keeps the latest screenshots, the pictures that the user attached last, and the latest results of tools. */
export function getSentMessages(messages: readonly ChatMessage[]): ChatMessage[] {
  const withPictures = messages.filter(hasImages);
  const shown = [
    withPictures.findLast(isOnlyImages),
    withPictures.findLast((message) => !isOnlyImages(message)),
  ];
  const allLength = messages.reduce((sum, message) => sum + getResultLength(message), 0);
  const oldLength = (Math.floor(allLength / resultsPerStep) - 1) * resultsPerStep;
  // The model has yet to read the results after that, however many it has asked for at once.
  const lastMessage = messages.findLastIndex((message) => message.role !== 'tool' && !isOnlyImages(message));
  let length = 0;
  return messages.map((message, index) => {
    length += getResultLength(message);
    if (message.role === 'tool' && length <= oldLength && index < lastMessage)
      return { ...message, content: shortenOldResult(message.content) };
    return hasImages(message) && !shown.includes(message)
      ? withoutImages(message)
      : withReadableArguments(message);
  });
}
