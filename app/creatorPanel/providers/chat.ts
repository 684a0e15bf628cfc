/** Services that speak the Chat Completions protocol. No error holds their answers, or the user's key. */

export interface ChatMessage {
  role: 'user';
  content: string;
}

export interface ChatOptions {
  /** A base URL, or that of the chat completions. */
  endpoint?: string;
  key?: string;
  model?: string;
  stream?: boolean;
}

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

/** Has a model write the next message. `onText` gets all that it has written so far, while that is streamed. */
export async function chat(
  { endpoint, key, model, stream }: ChatOptions,
  messages: ChatMessage[],
  signal: AbortSignal,
  onText: (text: string) => void,
): Promise<string> {
  const url = endpointUrl(endpoint);
  if (!isKey(key) || !model?.trim() || model.length > longestModel)
    throw new Error('Choose a model and check your API key.');
  const response = await fetch(url, {
    method: 'POST',
    redirect: 'error',
    signal,
    headers: { Authorization: `Bearer ${key}`, 'Content-Type': 'application/json' },
    body: JSON.stringify({ model: model.trim(), ...(stream && { stream }), messages }),
  }).catch(refuseConnection);
  if (!response.ok) {
    await response.body?.cancel();
    throw new Error(`API error ${response.status}. ${getAdvice(response.status)}`);
  }

  const reader = new ReplyReader(onText);
  try {
    const decoder = new TextDecoder();
    for await (const chunk of response.body ?? []) {
      reader.add(decoder.decode(chunk, { stream: true }));
      if (reader.body.length > longestResponse) break;
    }
  } catch {
    refuseConnection();
  }
  if (reader.body.length > longestResponse) throw new Error('API response too large.');
  return reader.finish();
}

function refuseConnection(): never {
  throw new Error('Cannot reach the API. Check the endpoint, connection and timeout.');
}

function getAdvice(status: number): string {
  if (status === 401 || status === 403) return 'Check your key and model access.';
  if (status === 429) return 'Check your quota and retry later.';
  return status >= 500
    ? 'The provider could not complete the request. Retry later or turn off streaming.'
    : 'Check your model and endpoint.';
}

/** Reads a response as it arrives: a stream of events, or one JSON object if the service doesn't stream. */
class ReplyReader {
  body = '';
  private text = '';
  /** Where the first line begins that isn't complete yet. */
  private next = 0;

  constructor(private readonly onText: (text: string) => void) {}

  add(chunk: string): void {
    this.body += chunk;
    for (let end = this.body.indexOf('\n', this.next); end >= 0; end = this.body.indexOf('\n', this.next)) {
      this.readLine(this.body.slice(this.next, end).trim());
      this.next = end + 1;
    }
  }

  finish(): string {
    this.add('\n');
    const reply = this.text || parseChoice(this.body)?.message?.content;
    if (typeof reply !== 'string') throw new Error('Expected a Chat Completions response.');
    return reply;
  }

  private readLine(line: string): void {
    const delta = line.startsWith('data:') && parseChoice(line.slice('data:'.length))?.delta?.content;
    if (typeof delta !== 'string' || !delta) return;
    this.text += delta;
    this.onText(this.text);
  }
}

interface Choice {
  message?: { content?: unknown };
  delta?: { content?: unknown };
}

/** Undefined for anything else, such as the events that keep a connection alive. */
function parseChoice(json: string): Choice | undefined {
  try {
    return JSON.parse(json)?.choices?.[0];
  } catch {
    return undefined;
  }
}
