/** Notifies editors of external changes to resource files. */
import { ResourcesLoader } from './ResourcesLoader';

export interface ResourceChange {
  /** The file: on the desktop, its path. */
  identifier: string;
}

type Callback = (change: ResourceChange) => void;

const callbacks = new Map<string, Callback>();
let nextCallbackId = 1;

export function registerOnResourceExternallyChangedCallback(callback: Callback): string {
  const id = String(nextCallbackId++);
  callbacks.set(id, callback);
  return id;
}

export function unregisterOnResourceExternallyChangedCallback(id: string): void {
  callbacks.delete(id);
}

export function notifyResourceExternallyChanged(change: ResourceChange): void {
  ResourcesLoader.burstAllUrlsCache();
  for (const callback of [...callbacks.values()]) callback(change);
}
