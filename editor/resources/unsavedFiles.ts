/**
 * The last save of a local project refers to its files, so they are never overwritten: new content, such as a drawing, gets
 * a file of its own, which takes the place of the former one with the next save. Whoever doesn't save, or loses the editor
 * in a crash, finds the former one.
 */
import type { Project, Resource } from '@core/library';
import { replaceResourceFile } from '@editor/project/replaceResourceFile';
import { optionalRequire } from '@foundation/optionalRequire';
import { getProjectFolder } from './localResourceFiles';
import { notifyResourceExternallyChanged } from './resourcesWatcher';

interface FormerFile {
  path: string;
  /** Another program may change it before the save: then both files stay. */
  digest: string;
}

/** By the path of the new file. */
const formerFiles = new WeakMap<Project, Map<string, FormerFile>>();

/** Returns where new content for a file belongs until the save. */
export async function choosePathUntilSave(
  project: Project,
  path: string,
  chooseFreePath: () => string,
): Promise<string> {
  const fs = optionalRequire('fs')!.promises;
  const unsavedFiles = formerFiles.get(project) ?? new Map<string, FormerFile>();
  formerFiles.set(project, unsavedFiles);
  if (unsavedFiles.has(path) || !(await fs.exists(path))) return path;
  const digest = await fs.getDigest([path]);
  const newPath = chooseFreePath();
  unsavedFiles.set(newPath, { path, digest });
  return newPath;
}

/** For a project of which there is a copy beside it: that one refers to the new files, too, so they stay where they are. */
export const keepUnsavedFiles = (project: Project): void => void formerFiles.delete(project);

function findResourcesOfFile(project: Project, path: string): Resource[] {
  const { basename, resolve } = optionalRequire('path')!;
  const [folder, name] = [getProjectFolder(project), basename(path)];
  // Resolving the paths of thousands is slow.
  return project
    .getResourcesManager()
    .resources.filter(({ file }) => file.endsWith(name) && resolve(folder, file) === path);
}

async function moveFile(project: Project, path: string, newPath: string): Promise<void> {
  const resources = findResourcesOfFile(project, path);
  await optionalRequire('fs')!.promises.rename(path, newPath);
  const file = optionalRequire('path')!.relative(getProjectFolder(project), newPath);
  for (const resource of resources) replaceResourceFile(resource, resource.getFile(), file);
  notifyResourceExternallyChanged({ identifier: file });
}

/** Saves a project with its new files in the place of the former ones. If that fails, all are back where they were. */
export async function saveWithNewFiles<Result>(
  project: Project,
  save: () => Promise<Result>,
): Promise<Result> {
  const unsavedFiles = formerFiles.get(project);
  if (!unsavedFiles?.size) return save();
  const fs = optionalRequire('fs')!.promises;
  const newFiles = [...unsavedFiles];
  const outdatedPaths: string[] = [];
  const undoSteps: (() => Promise<void>)[] = [];
  for (const [newPath, { path, digest }] of newFiles) {
    if (findResourcesOfFile(project, newPath).length === 0) {
      // It was canceled.
      outdatedPaths.push(newPath);
      continue;
    }
    if (findResourcesOfFile(project, path).length > 0 || digest !== (await fs.getDigest([path]))) continue;
    const formerPath = `${newPath}.former`;
    try {
      await fs.copy(path, formerPath);
      await moveFile(project, newPath, path);
    } catch (error) {
      console.warn(`Unable to replace ${path}, so ${newPath} stays:`, error);
      await fs.remove(formerPath).catch(() => {});
      continue;
    }
    outdatedPaths.push(formerPath);
    undoSteps.push(async () => {
      await moveFile(project, path, newPath);
      await fs.rename(formerPath, path);
    });
  }

  const warn = (error: unknown) => console.warn('Unable to tidy up after a save:', error);
  try {
    const result = await save();
    for (const [newPath] of newFiles) unsavedFiles.delete(newPath);
    for (const path of outdatedPaths) await fs.remove(path).catch(warn);
    return result;
  } catch (error) {
    for (const undo of undoSteps) await undo().catch(warn);
    throw error;
  }
}
