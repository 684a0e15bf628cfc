import type { PlatformSession } from '../platformSession';

const storageKey = 'kelvaro_desktop_session_v1';

/** The sign-in of an earlier run, if it was on this platform. */
export function readStoredDesktopSession(apiUrl: string): PlatformSession | null {
  try {
    const stored = JSON.parse(localStorage.getItem(storageKey) ?? 'null');
    const { token, wallet, nickname } = stored ?? {};
    if (typeof token !== 'string' || typeof wallet !== 'string' || stored.apiUrl !== apiUrl) return null;
    return { token, wallet, nickname: typeof nickname === 'string' ? nickname : null, apiUrl };
  } catch {
    return null;
  }
}
export function writeStoredDesktopSession(session: PlatformSession | null): void {
  try {
    if (session) localStorage.setItem(storageKey, JSON.stringify(session));
    else localStorage.removeItem(storageKey);
  } catch {
    // Without storage, the user signs in again in the next run.
  }
}
