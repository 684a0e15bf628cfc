import type { DesktopLoginStart } from '../endpoints';
import type { PlatformApiClient } from '../PlatformApiClient';
import type { PlatformSession } from '../platformSession';

interface PollOptions {
  signal: AbortSignal;
  /** In milliseconds. */
  interval: number;
  deadline?: number;
  /** Whether a failure ends the sign-in. All others may pass. */
  isOver(failure: unknown): boolean;
}

/** Resolves once another device has approved the sign-in; with null when it is over without that. */
export async function pollSignIn(
  api: PlatformApiClient,
  started: DesktopLoginStart,
  { signal, interval, deadline = Number.POSITIVE_INFINITY, isOver }: PollOptions,
): Promise<PlatformSession | null> {
  while (Date.now() < deadline) {
    await new Promise((resolve) => setTimeout(resolve, interval));
    if (signal.aborted) return null;
    try {
      const { status, token, wallet, nickname = null } = await api.pollDesktopLogin(started);
      if (status === 'complete' && token && wallet) return { token, wallet, nickname, apiUrl: api.baseUrl };
    } catch (failure) {
      if (isOver(failure)) return null;
    }
  }
  return null;
}
