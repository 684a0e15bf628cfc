import type { Resource } from '@core/library';

/**
 * Once a copy of the former file is elsewhere, the resource names that. Transfers take a while: meanwhile, it may have been
 * deleted, or have got another file. Returns false then.
 */
export function replaceResourceFile(resource: Resource, formerFile: string, file: string): boolean {
  const isCurrent = resource.isAlive && resource.getFile() === formerFile;
  if (isCurrent) resource.setFile(file);
  return isCurrent;
}
