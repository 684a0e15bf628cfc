/**
 * The last save of a local project refers to its files, so they are never overwritten: new content, such as a drawing, gets
 * a file of its own. Once a save refers to that, it takes the name of the former one, which nobody needs any more. Whenever
 * the editor ends, what was saved last has all its files.
 */
import type { Project, Resource } from '@core/library';
import { areFilesOverwritten } from '@editor/project/edits/cancelableFiles';
import { hasOpenDrafts } from '@editor/project/edits/edit';
import { waitForProjectUses } from '@editor/project/projectUses';
import { replaceResourceFile } from '@editor/project/replaceResourceFile';
import { optionalRequire } from '@foundation/optionalRequire';
import { getProjectFolder } from './localResourceFiles';
import { notifyResourceExternallyChanged } from './resourcesWatcher';

interface NewFile {
  path: string;
  /** Its own path if it was discarded. */
  formerPath: string;
  /** Another program may change the former file before the save: then both stay. */
  formerDigest: string;
}

/** Those since the last save. */
const newFiles = new WeakMap<Project, NewFile[]>();
const getNewFiles = (project: Project): readonly NewFile[] => newFiles.get(project) ?? [];

/** Returns where new content for a file belongs until the save. */
export async function choosePathUntilSave(
  project: Project,
  path: string,
  chooseFreePath: () => string,
): Promise<string> {
  const fs = optionalRequire('fs')!.promises;
  if (getNewFiles(project).some((file) => file.path === path) || !(await fs.exists(path))) return path;
  const formerDigest = await fs.getDigest([path]);
  const newPath = chooseFreePath();
  newFiles.set(project, [...getNewFiles(project), { path: newPath, formerPath: path, formerDigest }]);
  return newPath;
}

/** For a drawing that no resource has any more. Until the save, an autosave may need its file. */
export function removeWithNextSave(project: Project, path: string): void {
  newFiles.set(project, [...getNewFiles(project), { path, formerPath: path, formerDigest: '' }]);
}

/** Projects whose file was also saved alone, to be put beside these files later. */
const savedAlone = new WeakSet<Project>();
/** From now on, none of the project's files is renamed or removed. */
export const keepNewFiles = (project: Project): void => void savedAlone.add(project);

/** A copy was saved, maybe beside the project: it refers to the new files, which are no longer overwritten then. */
export const settleNewFiles = (project: Project): void =>
  void newFiles.set(
    project,
    // What was discarded is still removed with the next save.
    getNewFiles(project).filter(({ path, formerPath }) => path === formerPath),
  );

function findResourcesOfFile(project: Project, path: string): Resource[] {
  const { basename, resolve } = optionalRequire('path')!;
  const [folder, name] = [getProjectFolder(project), basename(path)];
  // Resolving the paths of thousands is slow.
  return project
    .getResourcesManager()
    .resources.filter(({ file }) => file.endsWith(name) && resolve(folder, file) === path);
}

const isUsed = (project: Project, path: string): boolean => findResourcesOfFile(project, path).length > 0;

/** Leaves out the files that other projects in the folder refer to: copies and former versions of this one. */
async function withoutSharedFiles(project: Project, files: readonly NewFile[]): Promise<NewFile[]> {
  const fs = optionalRequire('fs')!.promises;
  const { basename, join } = optionalRequire('path')!;
  const [folder, ownName] = [getProjectFolder(project), basename(project.getProjectFile())];
  let ownFiles = [...files];
  for (const { name, isFile } of await fs.readFolder(folder)) {
    // With the autosaves of others.
    if (!isFile || !/\.json/i.test(name) || name.startsWith(ownName)) continue;
    const text = await fs.readText(join(folder, name));
    ownFiles = ownFiles.filter(
      ({ path, formerPath }) => ![path, formerPath].some((file) => text.includes(basename(file))),
    );
  }
  return ownFiles;
}

/** An open dialog may put back the files that it found, and its changes aren't to be saved yet. */
const isDialogOpen = (): boolean => hasOpenDrafts() || areFilesOverwritten();

async function takeFormerNames(
  project: Project,
  files: readonly NewFile[],
  unsaved: ReadonlySet<NewFile>,
  save: () => Promise<void>,
): Promise<void> {
  if (isDialogOpen() || savedAlone.has(project)) return;
  const fs = optionalRequire('fs')!.promises;
  const isDiscarded = (path: string) => files.some((file) => file.path === path && file.formerPath === path);
  const canceled: NewFile[] = [];
  const copied: NewFile[] = [];
  for (const file of await withoutSharedFiles(project, files)) {
    const { path, formerPath, formerDigest } = file;
    if (isUsed(project, formerPath) || isDiscarded(formerPath)) {
      if (unsaved.has(file)) canceled.push(file);
    } else if (
      isUsed(project, path) &&
      // Resources that shared a file may have different ones now.
      !copied.some((other) => other.formerPath === formerPath) &&
      formerDigest === (await fs.getDigest([formerPath]))
    ) {
      // Unlike a copy, this is on the disk when it returns.
      await fs.write(formerPath, await fs.readBytes(path));
      copied.push(file);
    }
  }
  // Meanwhile a dialog may have opened, or a picture have been drawn again.
  const renamed = isDialogOpen() ? [] : copied.filter(({ path }) => isUsed(project, path));
  for (const { path, formerPath } of renamed) {
    const file = optionalRequire('path')!.relative(getProjectFolder(project), formerPath);
    for (const resource of findResourcesOfFile(project, path))
      replaceResourceFile(resource, resource.getFile(), file);
    notifyResourceExternallyChanged({ identifier: file });
  }
  if (renamed.length > 0) await saveWithNewFiles(project, save);
  // A preview may still copy them. By then, new drawings can have their names.
  void waitForProjectUses(project)
    .then(() => {
      const unused = [...canceled, ...renamed].filter(
        ({ path }) => !project.isAlive || !isUsed(project, path),
      );
      return Promise.all(unused.map(({ path }) => fs.remove(path)));
    })
    .catch((error) => console.warn('Unable to remove files that are no longer used:', error));
}

/** Saves a project, then gives its new files the names of the former ones, and saves that, too. */
export async function saveWithNewFiles(project: Project, save: () => Promise<void>): Promise<void> {
  const files = getNewFiles(project);
  // The save refers to all others, also when something new is drawn while it runs.
  const unsaved = new Set(files.filter(({ path }) => !isUsed(project, path)));
  // What is drawn from now on belongs to the next save.
  newFiles.delete(project);
  try {
    await save();
  } catch (error) {
    newFiles.set(project, [...files, ...getNewFiles(project)]);
    throw error;
  }
  if (files.length > 0)
    await takeFormerNames(project, files, unsaved, save).catch((error) =>
      console.warn('Unable to replace former files, so the new ones stay beside them:', error),
    );
}
