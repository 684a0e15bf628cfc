import type { Project, Resource } from '@core/library';
import type { CancelableFiles } from '@editor/project/edits/cancelableFiles';
import { isURL } from '@editor/project/resourceUrls';
import { optionalRequire } from '@foundation/optionalRequire';
import { getAllResources } from './getAllResources';
import { getLocalResourceFullPath, isPathInProjectFolder } from './localResourceFiles';
import { editResources, findUnusedResources, removeResources } from './resourceEdits';
import { notifyResourceExternallyChanged } from './resourcesWatcher';
import { removeWithNextSave } from './unsavedFiles';

const isOwnFile = (project: Project, path: string): boolean =>
  !!optionalRequire('fs') && !!path && !isURL(path) && isPathInProjectFolder(project, path);

/** Null for what isn't overwritten: URLs and files elsewhere stay, and the resource gets another file. */
async function readOwnFile(project: Project, path: string): Promise<Uint8Array | null> {
  if (!isOwnFile(project, path)) return null;
  return optionalRequire('fs')!
    .promises.readBytes(path)
    .catch(() => null);
}

/** Returns the function that puts the files back, with all that the resources said of them. */
async function rememberFiles(project: Project, resourceNames: readonly string[]) {
  const resources = project.getResourcesManager();
  const former = await Promise.all(
    [...new Set(resourceNames)]
      .filter((name) => resources.hasResource(name))
      .map(async (name) => {
        const resource = resources.getResource(name);
        const record = resource.save();
        const path = getLocalResourceFullPath(project, name);
        return { resource, record, path, content: await readOwnFile(project, path) };
      }),
  );
  return async () => {
    // A file that belongs to the last save wasn't touched: the resource has got another one.
    for (const { resource, record, path, content } of former)
      if (content && resource.isAlive && resource.getFile() === record.file)
        await optionalRequire('channels')!.invoke('local-file-save-from-arraybuffer', content, path);
    // The project may be closed by now.
    const restored = project.isAlive ? former.filter(({ resource }) => resource.isAlive) : [];
    if (restored.length === 0) return;
    editResources(project, () => {
      for (const { resource, record } of restored) resource.load({ ...record, name: resource.getName() });
    });
    for (const { record } of restored) notifyResourceExternallyChanged({ identifier: record.file });
  };
}

/** Unless something else uses them by now. */
function discardResources(project: Project, resources: readonly Resource[]): void {
  const present = project.isAlive ? resources.filter((resource) => resource.isAlive) : [];
  if (present.length === 0) return;
  const unused = new Set(findUnusedResources(project, [...new Set(present.map(({ kind }) => kind))]));
  const names = present.map((resource) => resource.getName()).filter((name) => unused.has(name));
  const paths = names.map((name) => getLocalResourceFullPath(project, name));
  removeResources(project, names);
  for (const path of paths) if (isOwnFile(project, path)) removeWithNextSave(project, path);
}

/**
 * Runs what gives resources other files, or adds some. In a dialog, Cancel puts the former files back, and removes those
 * resources of the result that are new.
 */
export async function overwriteFiles<Result>(
  project: Project,
  resourceNames: readonly string[],
  dialog: CancelableFiles | undefined,
  overwrite: () => Promise<Result>,
  getNames: (result: Result) => readonly string[],
): Promise<Result> {
  if (!dialog) return overwrite();
  const restore = await rememberFiles(project, resourceNames);
  const formerResources = new Set(getAllResources(project.getResourcesManager()));
  const overwriting = overwrite();
  const findNewResources = (result: Result): Resource[] => {
    const names = new Set(getNames(result));
    const resources = project.isAlive ? getAllResources(project.getResourcesManager()) : [];
    return resources.filter((resource) => names.has(resource.name) && !formerResources.has(resource));
  };
  const adding = overwriting.then(findNewResources).catch(() => []);
  dialog.restoreOnCancel(async () => {
    const newResources = await adding;
    await restore();
    discardResources(project, newResources);
  });
  return overwriting;
}
