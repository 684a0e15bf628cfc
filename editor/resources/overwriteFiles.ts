import type { Project } from '@core/library';
import type { CancelableFiles } from '@editor/project/edits/cancelableFiles';
import { isURL } from '@editor/project/resourceUrls';
import { optionalRequire } from '@foundation/optionalRequire';
import { getLocalResourceFullPath, isPathInProjectFolder } from './localResourceFiles';
import { editResources } from './resourceEdits';
import { notifyResourceExternallyChanged } from './resourcesWatcher';

/** Null for what isn't overwritten: URLs and files elsewhere stay, and the resource gets another file. */
async function readOwnFile(project: Project, path: string): Promise<Uint8Array | null> {
  const fs = optionalRequire('fs')?.promises;
  if (!fs || !path || isURL(path) || !isPathInProjectFolder(project, path)) return null;
  return fs.readBytes(path).catch(() => null);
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

/** Runs what gives resources other files. In a dialog, Cancel puts the former ones back. */
export async function overwriteFiles<Result>(
  project: Project,
  resourceNames: readonly string[],
  dialog: CancelableFiles | undefined,
  overwrite: () => Promise<Result>,
): Promise<Result> {
  if (!dialog) return overwrite();
  const restore = await rememberFiles(project, resourceNames);
  const overwriting = overwrite();
  dialog.restoreOnCancel(async () => {
    await overwriting.catch(() => {});
    await restore();
  });
  return overwriting;
}
