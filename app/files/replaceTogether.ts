import { randomUUID } from 'node:crypto';
import { access, constants, lstat, open, readdir, readFile, realpath, rmdir, stat } from 'node:fs/promises';
import { basename, dirname, join, relative } from 'node:path';
import type { FilesChange, NewerFilesChoice } from '../channels';
import { makeFolder } from './makeFolder';
import { remove, rename } from './moveAndRemove';
import { isAbandoned, removeAbandonedFiles, writer } from './partialFiles';
import { isFileOfProject } from './realPaths';
import { replaceFile, takePermissions } from './replaceFile';

/**
 * The remaining steps once a change is committed. Paths are relative to the main file's folder, which may have moved
 * since.
 */
interface Plan {
  /** Where the files go that are named 0, 1, 2... in the folder of the plan. */
  targets: string[];
  removed: string[];
  /** By path: the version of each file that the change replaces or removes. */
  versions: Record<string, string | undefined>;
}
const planName = 'plan.json';

/**
 * Changes files as one: whoever opens them finds all as they were or all changed, also when the process is killed in
 * the middle, the disk is full or a folder can't be written to. All of them are the project's own (`isFileOfProject`).
 *
 * What is new is written to a folder beside the main file. The moment when this folder gets its final name is the one
 * at which the change holds. From then on its files only have to be moved to their places: when that is cut short,
 * `finishReplacing` does the rest, before anybody reads them again.
 */
export const replaceTogether = (mainFile: string, change: FilesChange): Promise<void> =>
  inTurn(mainFile, () => replace(mainFile, change));

/**
 * Does what a killed process left undone. Usually there is nothing. When files have changed since, it returns them and
 * does nothing, unless the user has chosen what becomes of them.
 */
export const finishReplacing = (mainFile: string, choice?: NewerFilesChoice): Promise<string[]> =>
  inTurn(mainFile, async () => {
    await removeAbandonedFolders(mainFile);
    await removeAbandonedFiles(dirname(mainFile));
    // Where imports put the files of resources.
    await removeAbandonedFiles(join(dirname(mainFile), 'assets'), { recursive: true });
    return finish(mainFile, choice);
  });

/** A queue per main file: the last pending read or write of its files. */
const turns = new Map<string, Promise<unknown>>();

/** Several windows may have the same project open. */
async function inTurn<Result>(mainFile: string, act: () => Promise<Result>): Promise<Result> {
  const turn = (turns.get(mainFile) ?? Promise.resolve()).catch(() => {}).then(act);
  turns.set(mainFile, turn);
  try {
    return await turn;
  } finally {
    if (turns.get(mainFile) === turn) turns.delete(mainFile);
  }
}

async function replace(mainFile: string, { files, removed, followsLink }: FilesChange): Promise<void> {
  const foreignFiles = await filterAsync(files, async ({ path }) => !(await isFileOfProject(mainFile, path)));
  if (foreignFiles[0]) throw new Error(`${foreignFiles[0].path} is not in the folders of the project.`);
  const realMainFile = followsLink ? await realpath(mainFile).catch(() => mainFile) : mainFile;
  await finish(mainFile, 'keep', realMainFile);
  await setAside(getFinishedFolder(mainFile));
  const folder = dirname(mainFile);
  const unfinished = getUnfinishedFolder(mainFile);
  let plan: Plan;
  try {
    await removeAbandonedFolders(mainFile);
    await makeFolder(unfinished);
    // Modification times tell whether the project is newer than its autosave, so the main file is always written.
    const written = await filterAsync(files, async (file) => file.path === mainFile || !(await holds(file)));
    const writes = await Promise.allSettled(
      written.map(async ({ path, content }, index) => {
        // Once the change is committed, it is too late.
        await assertReplaceable(path === mainFile ? realMainFile : path);
        await writeAndVerify(join(unfinished, `${index}`), content, path);
      }),
    );
    // While others are still written, the folder can't be removed.
    const failure = writes.find(({ status }) => status === 'rejected');
    if (failure) throw (failure as PromiseRejectedResult).reason;
    const kept = new Set(await Promise.all(files.map(({ path }) => getIdentity(path))));
    const ownRemoved = await filterAsync(
      removed,
      async (path) => (await isFileOfProject(mainFile, path)) && !kept.has(await getIdentity(path)),
    );
    plan = await makePlan(
      folder,
      written.map(({ path }) => path),
      ownRemoved,
    );
    await writeAndVerify(join(unfinished, planName), JSON.stringify(plan));
    await rename(unfinished, getFinishedFolder(mainFile));
  } catch (error) {
    await remove(unfinished).catch(() => {});
    throw error;
  }
  await carryOut(mainFile, plan, realMainFile);
}

async function makePlan(folder: string, targets: string[], removed: string[]): Promise<Plan> {
  const toName = (path: string) => relative(folder, path);
  const versions = [...targets, ...removed].map(async (path) => [toName(path), await getVersion(path)]);
  return {
    targets: targets.map(toName),
    removed: removed.map(toName),
    versions: Object.fromEntries(await Promise.all(versions)),
  };
}

/** Only a save follows a link: a project from elsewhere could bring a plan along, and a link to any file. */
async function finish(
  mainFile: string,
  choice?: NewerFilesChoice,
  realMainFile = mainFile,
): Promise<string[]> {
  const finished = getFinishedFolder(mainFile);
  const plan = await readPlan(mainFile);
  if (!plan) {
    // The process may have been killed between the removal of the plan and that of its folder.
    await rmdir(finished).catch(() => {});
    return [];
  }
  const newerFiles = await findNewerFiles(mainFile, plan);
  if (newerFiles.length === 0 || choice === 'replace') await carryOut(mainFile, plan, realMainFile);
  else if (choice === 'keep') await setAside(finished);
  else return newerFiles;
  return [];
}

/** Moves the files of a committed change into place. */
async function carryOut(
  mainFile: string,
  { targets, removed }: Plan,
  realMainFile = mainFile,
): Promise<void> {
  const finished = getFinishedFolder(mainFile);
  for (const [index, target] of targets.entries()) {
    const place = target === basename(mainFile) ? realMainFile : join(dirname(mainFile), target);
    const source = join(finished, `${index}`);
    // One that is gone was moved before.
    if (await look(source)) await move(source, place);
  }
  try {
    await Promise.all(removed.map((path) => remove(join(dirname(mainFile), path))));
    await remove(finished);
  } catch {
    // All is saved. With the plan still there, the next opening or save removes the rest.
  }
}

/** A link can lead to another disk. */
async function move(source: string, destination: string): Promise<void> {
  try {
    await rename(source, destination);
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EXDEV') throw error;
    const content = await readFile(source);
    await replaceFile(destination, (file) => file.writeFile(content));
  }
}

/** The files that the rest of a plan would replace or remove, and that are no longer those that it recorded. */
async function findNewerFiles(mainFile: string, { targets, removed, versions }: Plan): Promise<string[]> {
  const finished = getFinishedFolder(mainFile);
  const waiting = await filterAsync(targets, async (_, index) => !!(await look(join(finished, `${index}`))));
  return filterAsync([...waiting, ...removed], async (name) => {
    const version = await getVersion(join(dirname(mainFile), name));
    return version !== undefined && version !== versions[name];
  });
}

/** Null unless there is a plan that a save could have written: a project from elsewhere may bring anything along. */
async function readPlan(mainFile: string): Promise<Plan | null> {
  const finished = getFinishedFolder(mainFile);
  const planFile = join(finished, planName);
  try {
    if (!(await lstat(finished)).isDirectory() || !(await lstat(planFile)).isFile()) return null;
    const { targets, removed, versions } = JSON.parse(await readFile(planFile, 'utf8')) as Plan;
    const paths = [targets, removed].flatMap((names) => names.map((name) => join(dirname(mainFile), name)));
    const sources = targets.map((_, index) => join(finished, `${index}`));
    const checks = await Promise.all([
      ...paths.map((path) => isFileOfProject(mainFile, path)),
      ...paths.map(async (path) => !(await look(path))?.isDirectory()),
      ...sources.map(async (path) => (await look(path))?.isFile() ?? true),
    ]);
    return checks.every(Boolean) ? { targets, removed, versions: { ...versions } } : null;
  } catch {
    return null;
  }
}

/** Frees a name without deleting what has it, which may be the only copy of some work. */
const setAside = (path: string): Promise<void> =>
  rename(path, `${path}-${randomUUID().slice(0, 8)}`).catch(ignoreMissing);

const look = (path: string) => lstat(path).catch(ignoreMissing);

async function getVersion(path: string): Promise<string | undefined> {
  const stats = await look(path);
  return stats && `${stats.mtimeMs}-${stats.size}`;
}

/** Where the disk ignores case, `Menu.json` and `menu.json` are the same file. */
async function getIdentity(path: string): Promise<string | undefined> {
  const stats = await lstat(path, { bigint: true }).catch(ignoreMissing);
  return stats && `${stats.dev}-${stats.ino}`;
}

async function filterAsync<Item>(
  items: Item[],
  isKept: (item: Item, index: number) => Promise<boolean>,
): Promise<Item[]> {
  const kept = await Promise.all(items.map(isKept));
  return items.filter((_item, index) => kept[index]);
}

/** Another instance may be saving the same project. */
const getUnfinishedFolder = (mainFile: string): string => `${mainFile}.saving-${writer}`;
const getFinishedFolder = (mainFile: string): string => `${mainFile}.saved`;

/** Leftovers that can't be removed are harmless. */
async function removeAbandonedFolders(mainFile: string): Promise<void> {
  const beginning = `${basename(mainFile)}.saving`;
  const names = await readdir(dirname(mainFile)).catch(() => []);
  await Promise.allSettled(
    names.map(async (name) => {
      if (!name.startsWith(beginning)) return;
      const path = join(dirname(mainFile), name);
      const isOfSave = (await readdir(path)).every((file) => /^(\d+|plan\.json)$/.test(file));
      if (isOfSave && (await isAbandoned(path, name.slice(beginning.length + 1)))) await remove(path);
    }),
  );
}

function ignoreMissing(error: NodeJS.ErrnoException): undefined {
  if (error.code !== 'ENOENT') throw error;
}

async function holds({ path, content }: FilesChange['files'][number]): Promise<boolean> {
  const size = await stat(path).then((stats) => stats.size, ignoreMissing);
  return size === Buffer.byteLength(content) && isSame(await readFile(path), content);
}

const isSame = (written: Buffer, content: string | Uint8Array): boolean =>
  typeof content === 'string' ? written.toString() === content : written.equals(content);

/** Rejects with the reason when no file can be written there. Creates its folder. */
export async function assertReplaceable(path: string): Promise<void> {
  await makeFolder(dirname(path));
  await access(dirname(path), constants.W_OK);
  await access(path, constants.W_OK).catch(ignoreMissing);
}

async function writeAndVerify(
  path: string,
  content: string | Uint8Array,
  /** It takes the place of this one. */
  replaced?: string,
): Promise<void> {
  const file = await open(path, 'w');
  try {
    await file.writeFile(content);
    if (replaced) await takePermissions(file, replaced);
    await file.sync();
  } finally {
    await file.close();
  }
  const written = await readFile(path);
  if (written.length === 0) throw new Error('Written file is empty, did the write fail?');
  if (!isSame(written, content))
    throw new Error('Written file is not containing the expected content, did the write fail?');
}
