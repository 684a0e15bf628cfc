import type { Resource } from '@core/library';

type MoveListener = (resource: Resource, formerFile: string, file: string) => void;

const listeners = new Set<MoveListener>();

/** Tells what transfers do to resources from what users do to them. Returns the function that unsubscribes. */
export function subscribeToMovedFiles(listener: MoveListener): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/** For transfers that have already given the resource its new file. */
export function reportMovedFile(...move: Parameters<MoveListener>): void {
  for (const listener of listeners) listener(...move);
}

/**
 * Once a copy of the former file is elsewhere, the resource names that. Transfers take a while: meanwhile, it may have been
 * deleted, or have got another file. Returns false then.
 */
export function replaceResourceFile(resource: Resource, formerFile: string, file: string): boolean {
  const isCurrent = resource.isAlive && resource.getFile() === formerFile;
  if (isCurrent) {
    resource.setFile(file);
    reportMovedFile(resource, formerFile, file);
  }
  return isCurrent;
}
