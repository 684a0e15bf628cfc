/**
 * What the model gets of a chat. Each answer is paid for with all that is sent, so pictures and results of tools are left
 * out when newer ones have taken their place.
 */
import type { ChatMessage, ChatToolCall } from '@app/channels';
import { parseJsonObject } from '../model/aiRequest';

/**
 * In characters, also for models that take little text. Results become old by so many at a time: what a provider has cached
 * ends at the first change.
 */
const [usualStep, shortStep] = [50_000, 4000];
/** In characters. Its beginning says what was done. */
const longestOldResult = 250;

const hasImages = ({ role, content }: ChatMessage): boolean =>
  role === 'user' && Array.isArray(content) && content.some(({ type }) => type === 'image_url');

/** Screenshots that tools have made. Messages of the user begin with their text. */
const isOnlyImages = (message: ChatMessage | undefined): boolean =>
  message?.role === 'user' &&
  Array.isArray(message.content) &&
  message.content.every(({ type }) => type === 'image_url');

const withoutImages = (message: ChatMessage): ChatMessage =>
  message.role === 'user' && Array.isArray(message.content)
    ? {
        ...message,
        content: message.content.map((part) =>
          part.type === 'image_url' ? { type: 'text', text: '(a picture that is not sent)' } : part,
        ),
      }
    : message;

const standardFields = new Set(['role', 'content', 'tool_calls', 'id', 'type', 'function']);

const findOtherFields = (messages: readonly ChatMessage[]): Set<string> =>
  new Set(
    messages
      .flatMap((message) =>
        message.role === 'assistant' ? [message, ...(message.tool_calls ?? [])].flatMap(Object.keys) : [],
      )
      .filter((name) => !standardFields.has(name)),
  );

interface Variant {
  messages: ChatMessage[];
  /** Some providers want back all that they sent, such as reasoning. Others refuse what they don't know, even their own. */
  refusedFields: ReadonlySet<string>;
}

/** What to send, and what instead if the provider refuses that. */
export function getVariants(messages: ChatMessage[], refusedFields: ReadonlySet<string>): Variant[] {
  const variants = [messages];
  // Some providers take no message of the user right after the results of tools.
  if (isOnlyImages(messages.at(-1))) variants.push(messages.slice(0, -1));
  if (messages.some(hasImages)) variants.push(messages.map(withoutImages));
  // The next provider may want what the last one has refused, or refuse more.
  const choices = [refusedFields, findOtherFields(messages), new Set<string>()].filter(
    ({ size }, index, all) => all.findIndex((each) => each.size === size) === index,
  );
  return choices.flatMap((each) => variants.map((variant) => ({ messages: variant, refusedFields: each })));
}

const shortenOldResult = (text: string): string =>
  text.length > longestOldResult
    ? `${text.slice(0, longestOldResult)}… (an old result, cut: call the tool again if you need the rest)`
    : text;

function withoutFields<Value extends object>(value: Value, names: ReadonlySet<string>): Value {
  return Object.fromEntries(Object.entries(value).filter(([name]) => !names.has(name))) as Value;
}

/** Many providers read the arguments of earlier calls with each request, and refuse a chat in which they can't. */
function toReadable(message: ChatMessage, refusedFields: ReadonlySet<string>): ChatMessage {
  if (message.role !== 'assistant') return message;
  const makeReadable = (call: ChatToolCall): ChatToolCall => {
    const { name, arguments: json } = call.function;
    return parseJsonObject(json)
      ? call
      : { ...call, function: { name, arguments: JSON.stringify(json ? { unreadable: json } : {}) } };
  };
  const calls = message.tool_calls?.map((call) => withoutFields(makeReadable(call), refusedFields));
  return { ...withoutFields(message, refusedFields), ...(calls && { tool_calls: calls }) };
}

/**
 * Where the results end that the model has acted on: it has written events since, and told the user that it was done. By
 * the next message, providers have mostly forgotten what they had cached.
 */
function findUsedResults(messages: readonly ChatMessage[]): number {
  const end = messages.findLastIndex((message) => message.role === 'assistant' && !message.tool_calls);
  return messages.findLastIndex(
    (message, index) =>
      index < end &&
      message.role === 'assistant' &&
      message.tool_calls?.some((call) => call.function.name === 'generate_events'),
  );
}

const getResultLength = (message: ChatMessage): number =>
  message.role === 'tool' ? message.content.length : 0;

/** Screenshots go along until the model has said what it saw, but with no more requests than these. */
const requestsWithScreenshots = 2;

/** Leaves the latest screenshots and the pictures that the user attached last. No later request has the others. */
export function withoutOldPictures(messages: readonly ChatMessage[]): ChatMessage[] {
  const screenshots = messages.findLastIndex(isOnlyImages);
  const answers = messages.slice(screenshots).filter(({ role }) => role === 'assistant');
  const areSeen = answers.length >= requestsWithScreenshots || answers.some(({ content }) => content);
  const shown = [
    !areSeen && messages[screenshots],
    messages.findLast((message) => hasImages(message) && !isOnlyImages(message)),
  ];
  return messages.map((message) =>
    hasImages(message) && !shown.includes(message) ? withoutImages(message) : message,
  );
}

/** Keeps the latest pictures and the latest results of tools. */
export function getSentMessages(
  messages: readonly ChatMessage[],
  {
    refusedFields = new Set(),
    isShort = false,
  }: { refusedFields?: ReadonlySet<string>; isShort?: boolean } = {},
): ChatMessage[] {
  const resultsPerStep = isShort ? shortStep : usualStep;
  const allLength = messages.reduce((sum, message) => sum + getResultLength(message), 0);
  const oldLength = (Math.floor(allLength / resultsPerStep) - 1) * resultsPerStep;
  // The model has yet to read the results after that, however many it has asked for at once.
  const lastMessage = messages.findLastIndex((message) => message.role !== 'tool' && !isOnlyImages(message));
  const used = findUsedResults(messages);
  let length = 0;
  return withoutOldPictures(messages).map((message, index) => {
    length += getResultLength(message);
    const isOld = index < used || (length <= oldLength && index < lastMessage);
    if (message.role === 'tool' && isOld) return { ...message, content: shortenOldResult(message.content) };
    return toReadable(message, refusedFields);
  });
}
