/*
 * Keeps a set of listeners for each event and calls them synchronously, in order of subscription;
 * adding the same function twice registers it once.
 */
import type { Subscribe } from './api';

type Listener = (...args: never) => void;

export class Emitter<Events extends Record<string, unknown[]>> {
  private readonly listeners = new Map<keyof Events, Set<Listener>>();

  readonly on: Subscribe<Events> = (event, listener) => {
    const listeners = this.listeners.get(event) ?? new Set();
    this.listeners.set(event, listeners.add(listener));
    return () => void listeners.delete(listener);
  };

  has(event: keyof Events): boolean {
    return (this.listeners.get(event)?.size ?? 0) > 0;
  }

  emit<Name extends keyof Events>(event: Name, ...args: Events[Name]): void {
    // Iterates over a copy, so listeners may subscribe or unsubscribe during the call.
    for (const listener of [...(this.listeners.get(event) ?? [])])
      (listener as (...args: Events[Name]) => void)(...args);
  }
}
