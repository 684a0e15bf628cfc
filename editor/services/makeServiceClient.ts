import { readAnswerText, readResponse } from '@foundation/files/readResponse';
import { getServiceUrl, type ServiceName } from '@foundation/services/serviceUrls';
import { UnexpectedAnswer, WebApiError } from '@foundation/services/WebApiError';
import type { Check } from './answers';

/** For JSON: services refuse half an emoji, as in a text that was shortened. */
const toWellFormed = (_: string, value: unknown) =>
  typeof value === 'string' ? value.toWellFormed() : value;

/** Somebody who is signed in. */
export interface Session {
  readonly userId: string;
  /** Rejects once this user isn't signed in any more. */
  getAuthorizationHeader(): Promise<string>;
}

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

type CallOptions<Route, Description> = Given<'path', PathArguments<Route>> &
  (Description extends { query: infer Query } ? Given<'query', Query> : unknown) &
  (Description extends { body: infer Body } ? { body: Body } : unknown) &
  (Description extends { isPublic: true } ? { session?: Session | null } : { session: Session }) & {
    signal?: AbortSignal;
    /** From the page before. */
    nextPage?: string;
  };

export interface ServiceClient<Endpoints> {
  <Route extends keyof Endpoints & string>(
    route: Route,
    ...options: Record<never, never> extends CallOptions<Route, Endpoints[Route]>
      ? [options?: CallOptions<Route, Endpoints[Route]>]
      : [options: CallOptions<Route, Endpoints[Route]>]
  ): Promise<Endpoints[Route] extends { answer: Check<infer Answer> } ? Answer : never>;
  endpoints: Endpoints;
}

interface AnyOptions {
  path?: Record<string, string>;
  query?: object;
  body?: unknown;
  session?: Session | null;
  signal?: AbortSignal;
  nextPage?: string;
}

const longestWaitMs = 30_000;
/** Screens show the whole list, or search it at each key. Longer ones come in pages. */
const mostEntries = 5000;

/**
 * Makes the client of one service from the table of its endpoints: `userApi('GET /user/:id', { path: { id }, session })`.
 * It rejects with a `WebApiError` when the service refuses, and with another error when there is no answer.
 */
export function makeServiceClient<Endpoints extends Record<string, Endpoint>>(
  service: ServiceName,
  endpoints: Endpoints,
): ServiceClient<Endpoints> {
  const apiName = `${service[0]!.toUpperCase()}${service.slice(1)} API`;

  const call = async (route: string, options: AnyOptions = {}): Promise<unknown> => {
    const { body, session, signal } = options;
    const [method = '', pattern = ''] = route.split(' ');
    const endpointName = `${pattern.replace(/:(\w+)/g, '{$1}')} of ${apiName}`;
    const baseUrl = getServiceUrl(service);
    if (!baseUrl) throw new Error(`There is no ${apiName} in this editor.`);

    const headers: Record<string, string> = {};
    const { accept, withCookies, isWhole } = endpoints[route]!;
    if (accept) headers['Accept'] = accept;
    if (body !== undefined) headers['Content-Type'] = 'application/json';
    if (session) headers['Authorization'] = await session.getAuthorizationHeader();
    const timeout = AbortSignal.timeout(longestWaitMs);
    const response = await fetch(getUrl(baseUrl, pattern, options), {
      method,
      headers,
      ...(withCookies && { credentials: 'include' }),
      signal: signal ? AbortSignal.any([signal, timeout]) : timeout,
      ...(body !== undefined && { body: JSON.stringify(body, toWellFormed) }),
    });
    const data = await readAnswer(
      response,
      new UnexpectedAnswer(`The response from endpoint ${endpointName} is too large.`),
    );
    if (!response.ok) {
      const { code, data: details, message } = Object(data) as Record<string, unknown>;
      throw new WebApiError(
        endpointName,
        response.status,
        typeof code === 'string' ? code : null,
        typeof details === 'object' ? details : null,
        typeof message === 'string' ? message : null,
      );
    }
    try {
      const answer = endpoints[route]!.answer(data, getNextPage(response, baseUrl));
      return Array.isArray(answer) && !isWhole ? answer.slice(0, mostEntries) : answer;
    } catch (error) {
      if (!(error instanceof UnexpectedAnswer)) throw error;
      throw new UnexpectedAnswer(
        `Invalid response from endpoint ${endpointName}, was expecting ${error.message}.`,
      );
    }
  };
  return Object.assign(call, { endpoints }) as ServiceClient<Endpoints>;
}

function getUrl(
  baseUrl: string,
  pattern: string,
  { path = {}, query = {}, session, nextPage }: AnyOptions,
): string {
  if (nextPage) {
    if (!isBelow(baseUrl, nextPage))
      throw new Error('The next page of a list must come from the same service.');
    const url = new URL(nextPage);
    if (!session || url.searchParams.has('userId')) return nextPage;
    url.searchParams.set('userId', session.userId);
    return url.href;
  }
  // An id may come from a link that anybody can write: it must stay one segment of the path.
  const place = pattern.replace(/:(\w+)/g, (_, name: string) => encodeSegment(path[name] ?? ''));
  const parameters = new URLSearchParams();
  for (const [name, value] of Object.entries(query))
    if (value !== undefined) parameters.set(name, String(value));
  // Who acts, also where the path names somebody else.
  if (session) parameters.set('userId', session.userId);
  return `${baseUrl}${place}${parameters.size > 0 ? `?${parameters}` : ''}`;
}

/** "." and ".." would change the path even when they are encoded. */
function encodeSegment(value: string): string {
  if (['', '.', '..'].includes(value)) throw new Error(`"${value}" can't be an id.`);
  return encodeURIComponent(value);
}

const isBelow = (baseUrl: string, url: string): boolean =>
  URL.canParse(url) && new URL(url).href.startsWith(`${new URL(baseUrl).href}/`);

function getNextPage(response: Response, baseUrl: string): string | null {
  const [, url] = /<([^<>]+)>; *rel="next"/.exec(response.headers.get('Link') ?? '') ?? [];
  return url && isBelow(baseUrl, url) ? url : null;
}

/** JSON mostly, but some services answer with a plain text, and invoices are files. */
async function readAnswer(response: Response, tooLarge: Error): Promise<unknown> {
  if (/^application\/(pdf|octet-stream)/.test(response.headers.get('Content-Type') ?? ''))
    return readResponse(response, tooLarge);
  const content = await readAnswerText(response, tooLarge);
  if (!content) return null;
  try {
    return JSON.parse(content);
  } catch {
    return content;
  }
}
