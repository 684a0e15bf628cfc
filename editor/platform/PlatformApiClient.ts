import { isPlatformGameId } from './platformNames';

/** The only error that the client raises. Its message is shown as it is. */
export class PlatformApiError extends Error {
  override readonly name = 'PlatformApiError';

  constructor(
    /** Of the answer; 0 when nothing was sent, or nothing came back. */
    readonly status: number,
    readonly code: string,
    message: string,
  ) {
    super(message);
  }
}
export const isSessionEnded = (error: unknown): boolean =>
  error instanceof PlatformApiError && error.status === 401;

export interface PlatformGame {
  id: string;
  name: string;
  /** The wallet that put the game on the platform. */
  creator: string;
}
export interface GamePublication {
  /** The URL of the page where everybody can play it. */
  website: string;
}
export interface SignInResult {
  token: string;
  wallet: string;
  nickname?: string | null;
}
export interface PlatformAccount {
  wallet: string;
  nickname?: string | null;
}
export interface DesktopLoginStart {
  code: string;
  /** Stays with the device that started the sign-in. */
  secret: string;
}
export interface DesktopLoginStatus extends Partial<SignInResult> {
  status: string;
}

/** How the request of a method is sent. */
interface Call {
  method?: 'GET' | 'POST' | 'PUT' | 'DELETE';
  token?: string;
  body?: object;
}

const refuse = (code: string, message: string): never => {
  throw new PlatformApiError(0, code, message);
};
function gamePath(gameId: string, suffix = ''): string {
  if (!isPlatformGameId(gameId)) refuse('bad_game_id', 'The game ID is not valid.');
  return `/v1/games/${gameId.toLowerCase()}${suffix}`;
}

interface ClientOptions {
  baseUrl: string;
  fetchImpl?: typeof fetch;
}

/** The games platform: it signs users in with their wallets, and keeps their games' tokens, publications and economies. */
export function createPlatformApiClient({
  baseUrl,
  fetchImpl = (...request) => fetch(...request),
}: ClientOptions) {
  const url = baseUrl.replace(/\/+$/, '');

  async function request<Answer>(path: string, { method = 'GET', token, body }: Call = {}): Promise<Answer> {
    const headers = {
      ...(body && { 'content-type': 'application/json' }),
      ...(token !== undefined && { authorization: `Bearer ${token}` }),
    };
    const response = await fetchImpl(url + path, {
      method,
      headers,
      body: body && JSON.stringify(body),
    }).catch(() =>
      refuse('unreachable', 'The platform cannot be reached. Check your connection and try again.'),
    );
    const answer = await response.json().catch(() => null);
    if (response.ok) return answer;
    const { code = 'error', message = 'The platform answered with an error.' } = answer?.error ?? {};
    throw new PlatformApiError(response.status, String(code), String(message));
  }
  const post = <Answer>(path: string, body: object, token?: string) =>
    request<Answer>(path, { method: 'POST', token, body });
  const drop = async (answer: Promise<unknown>): Promise<void> => void (await answer);

  return {
    baseUrl: url,

    // --- Signing in

    prepareSignIn: async (body: { address: string; chainId: number; domain: string; uri: string }) =>
      post<{ message: string }>('/v1/auth/nonce', body),
    verifySignIn: async (body: { message: string; signature: string }) =>
      post<SignInResult>('/v1/auth/verify', body),
    getMe: async (token: string) => request<PlatformAccount>('/v1/me', { token }),
    setNickname: async (token: string, nickname: string) =>
      request<PlatformAccount>('/v1/me', { method: 'PUT', token, body: { nickname } }),
    signOut: async (token: string) => drop(request('/v1/auth/logout', { method: 'POST', token })),
    startDesktopLogin: async () => post<DesktopLoginStart>('/v1/auth/desktop/start', {}),
    completeDesktopLogin: async (token: string, code: string) =>
      post<unknown>('/v1/auth/desktop/complete', { code }, token),
    pollDesktopLogin: async (started: DesktopLoginStart) =>
      post<DesktopLoginStatus>('/v1/auth/desktop/poll', { code: started.code, secret: started.secret }),

    // --- Games

    registerGame: async (token: string, body: { name: string; projectUuid: string }) =>
      post<PlatformGame & { alreadyRegistered: boolean }>('/v1/games', body, token),
    getGame: async (gameId: string) => request<PlatformGame>(gamePath(gameId)),
    getPublication: async (gameId: string) => request<GamePublication>(gamePath(gameId, '/publication')),
  };
}
export type PlatformApiClient = ReturnType<typeof createPlatformApiClient>;
