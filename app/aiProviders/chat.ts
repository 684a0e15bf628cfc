/** Services that speak the Chat Completions protocol. No error holds their answers, or the user's key. */
import type { ChatCompletionRequest, ChatReply, ChatToolCall } from '../channels';
import { limitTime, readBody } from '../requests';
import { ProviderError } from './ProviderError';

export interface ChatOptions {
  /** A base URL, or that of the chat completions. */
  endpoint?: string;
  key?: string;
  model?: string;
  stream?: boolean;
}

/** In characters. Of a stream, only what the model writes counts: the events around it are many times as long. */
const longestResponse = 1_000_000;
const longestModel = 160;

export const isKey = (key: unknown): key is string =>
  typeof key === 'string' && /^[\x21-\x7e]{4,2048}$/.test(key);

/** The URL of the chat completions. */
export function endpointUrl(endpoint: unknown): URL {
  if (typeof endpoint !== 'string' || !URL.canParse(endpoint))
    throw new Error('Enter a valid HTTPS endpoint.');
  const url = new URL(endpoint);
  if (url.protocol !== 'https:' || url.username || url.password || /[?#]/.test(url.href))
    throw new Error('Use an HTTPS endpoint without credentials or query parameters.');
  const path = url.pathname.replace(/\/+$/, '') || '/v1';
  url.pathname = path.endsWith('/chat/completions') ? path : `${path}/chat/completions`;
  return url;
}

/**
 * Has a model write the next message, which may call tools. `onText` gets all that it has written so far, while that is
 * streamed.
 */
export async function chat(
  { endpoint, key, model, stream }: ChatOptions,
  { messages, tools }: ChatCompletionRequest,
  signal: AbortSignal,
  onText: (text: string) => void = () => {},
): Promise<ChatReply> {
  const url = endpointUrl(endpoint);
  if (!isKey(key) || !model?.trim() || model.length > longestModel)
    throw new Error('Choose a model and check your API key.');
  const response = await fetch(url, {
    method: 'POST',
    redirect: 'error',
    signal,
    headers: { Authorization: `Bearer ${key}`, 'Content-Type': 'application/json' },
    body: JSON.stringify(
      {
        model: model.trim(),
        ...(stream && { stream }),
        messages,
        ...(tools.length > 0 && { tools }),
      },
      // Services refuse half an emoji, as in a text that was shortened, whenever the chat is sent again.
      (_, value) => (typeof value === 'string' ? value.toWellFormed() : value),
    ),
  }).catch(refuseConnection);
  if (!response.ok) throw await describeRefusal(response, signal);

  const reader = new ReplyReader(onText);
  try {
    const decoder = new TextDecoder();
    for await (const chunk of readBody(response, signal)) {
      reader.add(decoder.decode(chunk, { stream: true }));
      if (reader.length > longestResponse) break;
    }
  } catch {
    refuseConnection();
  }
  if (reader.length > longestResponse) throw new Error('API response too large.');
  return reader.finish();
}

function refuseConnection(): never {
  throw new ProviderError(
    'provider-unavailable',
    'Cannot reach the API. Check the endpoint, connection and timeout.',
  );
}

const tooLong =
  /context.{0,20}(length|window|size|limit)|too many (input )?tokens|(maximum|exceed).{0,40}tokens|tokens?.{0,40}exceed|(prompt|input|request|messages?).{0,20} too (long|large|many tokens)|reduce the length/i;

/** In characters, and in milliseconds: some services never end the text with which they refuse. */
const longestRefusal = 10_000;
const longestWaitForRefusal = 5000;

async function describeRefusal(response: Response, signal: AbortSignal): Promise<ProviderError> {
  const { status, body } = response;
  if (canBeAboutLength(status)) return nameRefusal(status, await readRefusal(response, signal));
  void body?.cancel().catch(() => {});
  return nameRefusal(status, '');
}

async function readRefusal(response: Response, signal: AbortSignal): Promise<string> {
  const decoder = new TextDecoder();
  let text = '';
  try {
    for await (const chunk of readBody(response, limitTime(signal, longestWaitForRefusal))) {
      text += decoder.decode(chunk, { stream: true });
      if (text.length > longestRefusal || tooLong.test(text)) break;
    }
  } catch {
    // It broke off, or took too long. What has arrived may say enough.
  }
  return text;
}

const canBeAboutLength = (status: number): boolean => status === 400 || status === 413;

function nameRefusal(status: number, text: string): ProviderError {
  // Services have no common code for a conversation that is too long: only their texts say so.
  if (canBeAboutLength(status) && tooLong.test(text))
    return new ProviderError('context-too-large', 'The conversation is too long for the model.');
  return new ProviderError(
    status === 429 || status >= 500 ? 'provider-unavailable' : `api-error-${status}`,
    `API error ${status}. ${getAdvice(status)}`,
  );
}

/** Routers have sent status 200 by the time that the service behind them refuses. They put its status into the answer. */
function describeError(error: unknown): ProviderError {
  const status = Number((error as { code?: unknown } | null)?.code);
  return status >= 400 && status < 600
    ? nameRefusal(status, JSON.stringify(error))
    : new ProviderError('provider-unavailable', getAdvice(500));
}

function getAdvice(status: number): string {
  if (status === 401 || status === 403) return 'Check your key and model access.';
  if (status === 402) return 'Your account has no credits left.';
  if (status === 429) return 'Check your quota and retry later.';
  return status >= 500
    ? 'The provider could not complete the request. Retry later or turn off streaming.'
    : 'Check your model and endpoint.';
}

/** Also a comment, or the empty line after an event. */
const otherFieldOfEvent = /^(event:|id:|retry:|:|$)/;

/** Reads a response as it arrives: a stream of events, or one JSON object if the service doesn't stream. */
class ReplyReader {
  /** The lines that are no events. */
  private body = '';
  /** The start of a line that isn't complete yet. */
  private lineStart = '';
  /** What was kept of the events. */
  private keptLength = 0;
  private text = '';
  private readonly calls: ChatToolCall[] = [];
  /** The call that the next part with the same index belongs to. */
  private readonly latestCalls = new Map<unknown, ChatToolCall>();
  /** What else the service streams, such as reasoning that it wants back. */
  private readonly others: Record<string, string> = {};
  private isCutShort = false;
  /** The service has said that nothing follows. */
  private hasEnded = false;
  private error: ProviderError | null = null;

  constructor(private readonly onText: (text: string) => void) {}

  get length(): number {
    return this.body.length + this.lineStart.length + this.keptLength;
  }

  add(chunk: string): void {
    // Only the new piece is searched: a long line can arrive in thousands of them.
    const [end = '', ...starts] = chunk.split('\n');
    this.lineStart += end;
    for (const start of starts) {
      this.readLine(this.lineStart.trim());
      this.lineStart = start;
    }
  }

  private readLine(line: string): void {
    if (line.startsWith('data:')) this.readEvent(line.slice('data:'.length));
    else if (!otherFieldOfEvent.test(line)) this.body += `${line}\n`;
  }

  finish(): ChatReply {
    this.add('\n');
    const isStreamed = this.text !== '' || this.calls.length > 0;
    const choice = isStreamed ? undefined : parseChoice(this.body);
    const error = this.error ?? findError(choice);
    if (error) throw error;
    if (this.isCutShort || choice?.finish_reason === 'length')
      throw new ProviderError(
        'completion-budget-exhausted',
        'The model stopped in the middle of its answer.',
      );
    if (isStreamed && !this.hasEnded)
      throw new ProviderError('provider-unavailable', 'The connection ended in the middle of the answer.');
    const message = isStreamed
      ? { ...this.others, content: this.text, tool_calls: this.calls }
      : choice?.message;
    const { content: givenContent, tool_calls: givenCalls, ...others } = message ?? {};
    const content = readContent(givenContent);
    const calls = Array.isArray(givenCalls) ? givenCalls.flatMap(readCall) : [];
    const hasCalls = calls.length > 0;
    if (content === null && !hasCalls) throw new Error('Expected a Chat Completions response.');
    return {
      ...others,
      role: 'assistant',
      content,
      ...(hasCalls && { tool_calls: calls }),
    };
  }

  private readEvent(json: string): void {
    this.hasEnded ||= json.trim() === '[DONE]';
    const choice = parseChoice(json);
    if (!choice) return;
    this.hasEnded ||= typeof choice.finish_reason === 'string';
    this.isCutShort ||= choice.finish_reason === 'length';
    this.error ??= findError(choice);
    const { content: added, tool_calls: parts, role: _, ...others } = choice.delta ?? {};
    for (const [name, text] of Object.entries(others))
      if (typeof text === 'string') {
        this.others[name] = (this.others[name] ?? '') + text;
        this.keptLength += text.length;
      }
    if (Array.isArray(parts)) for (const part of parts) this.addCallPart(part);
    const content = readContent(added);
    if (!content) return;
    this.text += content;
    this.keptLength += content.length;
    this.onText(this.text);
  }

  private addCallPart({ index, id, function: added, ...others }: ToolCallPart): void {
    let call = this.latestCalls.get(index);
    if (!call || (added?.name && isOtherCall(call, index, id))) {
      call = { type: 'function', id: '', function: { name: '', arguments: '' } };
      this.calls.push(call);
      this.latestCalls.set(index, call);
    }
    Object.assign(call, others, id && { id }, { type: 'function' });
    call.function.name += added?.name ?? '';
    call.function.arguments += added?.arguments ?? '';
    this.keptLength += [id, added?.name, added?.arguments, JSON.stringify(others)].join('').length;
  }
}

/**
 * Whether a part with a name begins another call. Services that send each call whole give none of them an index, or all
 * the same.
 */
const isOtherCall = (call: ChatToolCall, index?: number, id?: string): boolean =>
  index === undefined || (id && call.id ? id !== call.id : call.function.arguments !== '');

/** Models that reason can answer with a list, which has their thoughts too. */
function readContent(content: unknown): string | null {
  if (!Array.isArray(content)) return typeof content === 'string' ? content : null;
  return content.map((part) => (part?.type === 'text' ? String(part.text) : '')).join('');
}

/** Leaves out a call without a name. The chat keeps the others, and sends them again with each later request. */
function readCall(call: Partial<ChatToolCall> | null): ChatToolCall[] {
  const { name, arguments: args }: { name?: unknown; arguments?: unknown } = call?.function ?? {};
  if (typeof name !== 'string' || !name) return [];
  const json = typeof args === 'string' ? args : JSON.stringify(args ?? {});
  return [{ ...call, function: { ...call?.function, name, arguments: json } } as ChatToolCall];
}

interface ToolCallPart {
  index?: number;
  id?: string;
  function?: { name?: string; arguments?: string };
}

interface Choice {
  message?: Record<string, unknown>;
  delta?: Record<string, unknown>;
  finish_reason?: unknown;
  error?: unknown;
}

const findError = (choice?: Choice): ProviderError | null =>
  choice?.error || choice?.finish_reason === 'error' ? describeError(choice.error) : null;

/** Undefined for anything else, such as the events that keep a connection alive. */
function parseChoice(json: string): Choice | undefined {
  try {
    const { choices, error } = JSON.parse(json);
    return error ? { error } : choices?.[0];
  } catch {
    return undefined;
  }
}
