import { getServiceUrl, type ServiceName } from '@foundation/services/serviceUrls';
import { UnexpectedAnswer, WebApiError } from '@foundation/services/WebApiError';
import { type AnswerOf, type CallOptions, type Endpoint, fillPath, sendRequest } from './endpoints';

/**
 * Somebody who is signed in, until they leave. Whoever acts for a user takes it once, before the first `await`: then nothing
 * is done for the next one.
 */
export interface Session {
  readonly userId: string;
  /** Rejects once the user has left, also when they are back by then. */
  getAuthorizationHeader(): Promise<string>;
}

type Options<Route, Description> = CallOptions<Route, Description, { session: Session }> & {
  signal?: AbortSignal;
  /** From the page before. */
  nextPage?: string;
};

export interface ServiceClient<Endpoints> {
  <Route extends keyof Endpoints & string>(
    route: Route,
    ...options: Record<never, never> extends Options<Route, Endpoints[Route]>
      ? [options?: Options<Route, Endpoints[Route]>]
      : [options: Options<Route, Endpoints[Route]>]
  ): Promise<AnswerOf<Endpoints[Route]>>;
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
    if (session) headers['Authorization'] = await session.getAuthorizationHeader();
    const timeout = AbortSignal.timeout(longestWaitMs);
    const { response, data } = await sendRequest(getUrl(baseUrl, pattern, options), {
      method,
      headers,
      body,
      ...(withCookies && { credentials: 'include' }),
      signal: signal ? AbortSignal.any([signal, timeout]) : timeout,
      tooLarge: new UnexpectedAnswer(`The response from endpoint ${endpointName} is too large.`),
    });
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
  { path, query = {}, session, nextPage }: AnyOptions,
): string {
  if (nextPage) {
    if (!isBelow(baseUrl, nextPage))
      throw new Error('The next page of a list must come from the same service.');
    const url = new URL(nextPage);
    if (!session || url.searchParams.has('userId')) return nextPage;
    url.searchParams.set('userId', session.userId);
    return url.href;
  }
  const parameters = new URLSearchParams();
  for (const [name, value] of Object.entries(query))
    if (value !== undefined) parameters.set(name, String(value));
  // Who acts, also where the path names somebody else.
  if (session) parameters.set('userId', session.userId);
  return `${baseUrl}${fillPath(pattern, path)}${parameters.size > 0 ? `?${parameters}` : ''}`;
}

const isBelow = (baseUrl: string, url: string): boolean =>
  URL.canParse(url) && new URL(url).href.startsWith(`${new URL(baseUrl).href}/`);

function getNextPage(response: Response, baseUrl: string): string | null {
  const [, url] = /<([^<>]+)>; *rel="next"/.exec(response.headers.get('Link') ?? '') ?? [];
  return url && isBelow(baseUrl, url) ? url : null;
}
