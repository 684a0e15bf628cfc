/** The files of resources on this computer. In a browser, resources only have addresses. */
import type { Project, Resource } from '@core/library';
import { isURL } from '@editor/project/resourceUrls';
import { optionalRequire } from '@foundation/optionalRequire';

/** Empty for a resource that isn't there; addresses stay what they are. */
export function getLocalResourceFullPath(project: Project, resourceName: string): string {
  const resources = project.getResourcesManager();
  if (!resources.hasResource(resourceName)) return '';
  const file = resources.getResource(resourceName).getFile();
  const path = optionalRequire('path');
  return path && !isURL(file) ? path.resolve(path.dirname(project.getProjectFile()), file) : file;
}

export const isPathInProjectFolder = (project: Project, path: string): boolean =>
  path.includes(optionalRequire('path')!.dirname(project.getProjectFile()));

/** "error" for a file that is missing, "warning" for one that isn't in the project's folder. */
export type ResourceFilePathStatus = '' | 'error' | 'warning';

function getStatus(project: Project, file: string, isMissing: boolean): ResourceFilePathStatus {
  if (isMissing) return 'error';
  return isPathInProjectFolder(project, file) ? '' : 'warning';
}

/** The page stands still for the answer: whoever has many resources asks for all of them below. */
export function getResourceFilePathStatus(project: Project, resourceName: string): ResourceFilePathStatus {
  const fs = optionalRequire('fs');
  const file = getLocalResourceFullPath(project, resourceName);
  return !fs || !file || isURL(file) ? '' : getStatus(project, file, !fs.exists(file));
}

/** By the name of the resource. Those whose file is an address, or that have none, are left out. */
export async function getResourceFilePathStatuses(
  project: Project,
): Promise<Map<string, ResourceFilePathStatus>> {
  const fs = optionalRequire('fs')?.promises;
  const names = project.getResourcesManager().getAllResourceNames();
  const files = names
    .toJSArray()
    .map((name) => [name, getLocalResourceFullPath(project, name)] as const)
    .filter(([, file]) => file && !isURL(file));
  names.delete();
  if (!fs) return new Map();
  const missing = new Set(await fs.findMissing(files.map(([, file]) => file)));
  return new Map(files.map(([name, file]) => [name, getStatus(project, file, missing.has(file))]));
}

/** Where the file of a resource belongs that an external editor made: until then, only this page has it. */
export function parseLocalFilePathFromResourceMetadata(resource: Resource): {
  localFilePath: string | null;
  extension: string | null;
} {
  const getText = (value: unknown): string | null => (typeof value === 'string' ? value : null);
  try {
    const metadata = JSON.parse(resource.getMetadata() || '{}');
    return {
      localFilePath: getText(metadata?.localFilePath),
      extension: getText(metadata?.extension),
    };
  } catch {
    console.warn(`Malformed metadata for resource with name ${resource.getName()} - ignoring it.`);
    return { localFilePath: null, extension: null };
  }
}
