import { readAnswerText, readResponse } from '@foundation/files/readResponse';
import type { Check } from './answers';

/** What an endpoint takes and answers. Both ends are typed by it: the editor here, and the local server in `services/`. */
export interface Endpoint {
  /** The endpoint answers even those who aren't signed in. */
  isPublic?: true;
  /** The answer sets or removes a cookie for the files of projects. */
  withCookies?: true;
  query?: object;
  body?: unknown;
  /** The type of content to ask for, where the service has others than JSON. */
  accept?: string;
  /** The answer is a list of which each entry counts, however many there are. */
  isWhole?: true;
  answer: Check<unknown>;
}

/** The type of a body or of a query. There is no value: `query: shape<{ last: number }>()`. */
export const shape = <Type>(): Type => undefined as Type;

type NamesIn<Path> = Path extends `${string}:${infer Name}/${infer Rest}`
  ? Name | NamesIn<Rest>
  : Path extends `${string}:${infer Name}`
    ? Name
    : never;
/** "/game/:gameId/comment/:id" has the arguments `gameId` and `id`. */
export type PathArguments<Route> = { [Name in NamesIn<Route>]: string };

type Given<Name extends string, Value> =
  Record<never, never> extends Value ? { [Key in Name]?: Value } : { [Key in Name]: Value };
/** What a caller gives. `User` is how a service knows who calls. */
export type CallOptions<Route, Description, User> = Given<'path', PathArguments<Route>> &
  (Description extends { query: infer Query } ? Given<'query', Query> : unknown) &
  (Description extends { body: infer Body } ? { body: Body } : unknown) &
  (Description extends { isPublic: true } ? { [Key in keyof User]?: User[Key] | null } : User);
export type AnswerOf<Description> = Description extends { answer: Check<infer Answer> } ? Answer : never;

/** The path of a route with its arguments. An id may come from a link that anybody can write: it must stay one segment. */
export const fillPath = (pattern: string, path: Record<string, string> = {}): string =>
  pattern.replace(/:(\w+)/g, (_, name: string) => encodeSegment(path[name] ?? ''));

/** "." and ".." would change the path even when they are encoded. */
function encodeSegment(value: string): string {
  if (['', '.', '..'].includes(value)) throw new Error(`"${value}" can't be an id.`);
  return encodeURIComponent(value);
}

/** For JSON: services refuse half an emoji, as in a text that was shortened. */
const toWellFormed = (_: string, value: unknown) =>
  typeof value === 'string' ? value.toWellFormed() : value;

export interface SentRequest {
  method: string;
  headers?: Record<string, string>;
  /** Sent as JSON. */
  body?: unknown;
  credentials?: 'include';
  signal?: AbortSignal;
  /** What it rejects with when the answer has no end. */
  tooLarge: Error;
  mostMegabytes?: number;
}

/** Sends the request of an endpoint. Returns what came back, also when the service refuses; rejects without an answer. */
export async function sendRequest(
  url: string,
  { headers, body, tooLarge, mostMegabytes, ...request }: SentRequest,
  send: typeof fetch = fetch,
): Promise<{ response: Response; data: unknown }> {
  const response = await send(url, {
    ...request,
    headers: { ...(body !== undefined && { 'Content-Type': 'application/json' }), ...headers },
    ...(body !== undefined && { body: JSON.stringify(body, toWellFormed) }),
  });
  return { response, data: await readAnswer(response, tooLarge, mostMegabytes) };
}

/** JSON mostly, but some services answer with a plain text, and invoices are files. */
export async function readAnswer(
  response: Response,
  tooLarge: Error,
  mostMegabytes?: number,
): Promise<unknown> {
  if (/^application\/(pdf|octet-stream)/.test(response.headers.get('Content-Type') ?? ''))
    return readResponse(response, tooLarge);
  const content = await readAnswerText(response, tooLarge, mostMegabytes);
  if (!content) return null;
  try {
    return JSON.parse(content);
  } catch {
    return content;
  }
}
