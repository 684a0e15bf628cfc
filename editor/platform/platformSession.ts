import { useSyncExternalStore } from 'react';

/** Somebody who signed in to the games platform with a wallet. */
export interface PlatformSession {
  /** Only ever in memory, in requests, and in the desktop's own record. */
  readonly token: string;
  readonly wallet: string;
  /** Null until the user chose one. */
  readonly nickname: string | null;
  /** The platform that gave the token: no other one gets it. */
  readonly apiUrl: string;
}
type Listener = (session: PlatformSession | null) => void;

let current: PlatformSession | null = null;
const listeners = new Set<Listener>();

export const getPlatformSession = (apiUrl: string): PlatformSession | null =>
  current?.apiUrl === apiUrl ? current : null;

export function setPlatformSession(session: PlatformSession | null): void {
  current = session;
  for (const listener of [...listeners])
    try {
      listener(session);
    } catch (error) {
      console.error('A listener of the platform session failed:', error);
    }
}
/** Returns the function that removes the listener. */
export function subscribeToPlatformSession(listener: Listener): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

export const usePlatformSession = (apiUrl: string): PlatformSession | null =>
  useSyncExternalStore(subscribeToPlatformSession, () => getPlatformSession(apiUrl));
