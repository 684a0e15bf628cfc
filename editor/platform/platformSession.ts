import { useSyncExternalStore } from 'react';

/** Somebody who signed in to a games platform with a wallet. */
export interface PlatformSession {
  /** Only ever in memory, in requests, and in the desktop's own record. */
  readonly token: string;
  readonly wallet: string;
  /** Null until the user chose one. */
  readonly nickname: string | null;
  /** The platform that gave the token: no other one gets it. */
  readonly apiUrl: string;
}
type Listener = () => void;

/** A project can have a platform of its own: signing in there, or being refused there, leaves the others alone. */
const sessions = new Map<string, PlatformSession>();
const listeners = new Set<Listener>();

export const getPlatformSession = (apiUrl: string): PlatformSession | null => sessions.get(apiUrl) ?? null;

export function setPlatformSession(session: PlatformSession): void {
  sessions.set(session.apiUrl, session);
  notify();
}
/** Whether nobody has signed out, or in as somebody else, since. */
export const isCurrentSession = ({ apiUrl, token }: PlatformSession): boolean =>
  sessions.get(apiUrl)?.token === token;

export function endPlatformSession(session: PlatformSession): void {
  if (!isCurrentSession(session)) return;
  sessions.delete(session.apiUrl);
  notify();
}
function notify(): void {
  for (const listener of [...listeners])
    try {
      listener();
    } catch (error) {
      console.error('A listener of the platform session failed:', error);
    }
}
/** Returns the function that removes the listener. */
function subscribeToPlatformSession(listener: Listener): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

export const usePlatformSession = (apiUrl: string): PlatformSession | null =>
  useSyncExternalStore(subscribeToPlatformSession, () => getPlatformSession(apiUrl));
