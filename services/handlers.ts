import type { Check, Page } from '@editor/services/answers';
import type { PathArguments } from '@editor/services/endpoints';
import type { State } from './state';

/** What a handler throws to refuse a call. Screens react to the code. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly code?: string,
    readonly data?: object,
  ) {
    super(code);
  }
}

export function refuse(status: number, code?: string, data?: object): never {
  throw new Refusal(status, code, data);
}

/** What the client has sent to an endpoint. */
export interface Sent<Route, Description> {
  path: PathArguments<Route>;
  query: Description extends { query: infer Query }
    ? { [Name in keyof Query]?: string }
    : Record<string, never>;
  body: Description extends { body: infer Body } ? (Body extends Blob ? Buffer : Body) : undefined;
}

interface Call<Route, Description, User> extends Sent<Route, Description> {
  /** Who calls. */
  userId: User;
  state: State;
  /** Where this server is. */
  siteUrl: string;
  /** Null removes it. Browsers then send it for everything below the path. */
  setCookie(name: string, value: string | null, path: string): void;
}

/** A handler returns the whole of a list that comes in pages: the server cuts it. */
export type Result<Description> = Description extends { answer: Check<infer Answer> }
  ? Answer extends Page<infer Item>
    ? Item[]
    : Answer extends void
      ? unknown
      : Answer extends Blob
        ? Uint8Array
        : Answer
  : never;

type Handle<Route, Description, User> = (
  call: Call<Route, Description, User>,
) => Result<Description> | Promise<Result<Description>>;

/**
 * One function for each endpoint of a service, typed by the editor's client. Whoever isn't signed in is refused before
 * it runs, except where the endpoint is public.
 */
export type Handlers<Client extends { endpoints: object }> = {
  [Route in keyof Client['endpoints']]: Client['endpoints'][Route] extends { isPublic: true }
    ? { public: Handle<Route, Client['endpoints'][Route], string | null> }
    : Handle<Route, Client['endpoints'][Route], string>;
};
