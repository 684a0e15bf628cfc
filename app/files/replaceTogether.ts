import { access, constants, open, readFile, rename, rm, rmdir, stat } from 'node:fs/promises';
import { dirname, isAbsolute, join, relative } from 'node:path';
import type { FilesChange } from '../channels';
import { makeFolder } from './makeFolder';

/** What is left to do once a change holds. Paths begin at the main file's folder, which may have moved since. */
interface Plan {
  /** Where the files go that are named 0, 1, 2... in the folder of the plan. */
  targets: string[];
  removed: string[];
}
const planName = 'plan.json';

/**
 * Changes files as one: whoever opens them finds all as they were or all changed, also when the process is killed in
 * the middle, the disk is full or a folder can't be written to. All of them lie in the main file's folder, or below.
 *
 * What is new is written to a folder beside the main file. The moment when this folder gets its final name is the one
 * at which the change holds. From then on its files only have to be moved to their places: when that is cut short,
 * `finishReplacing` does the rest, before anybody reads them again.
 */
export const replaceTogether = (mainFile: string, change: FilesChange): Promise<void> =>
  inTurn(mainFile, () => replace(mainFile, change));

/** Does what a killed process left undone. Usually there is nothing. */
export const finishReplacing = (mainFile: string): Promise<void> =>
  inTurn(mainFile, async () => {
    await finish(mainFile);
    // Where nothing can be removed, it is in nobody's way.
    await removeAll(getUnfinishedFolder(mainFile)).catch(() => {});
  });

/** By the main file: the last of those who read or change its files. */
const turns = new Map<string, Promise<void>>();

/** Several windows may have the same project open. */
async function inTurn(mainFile: string, act: () => Promise<void>): Promise<void> {
  const turn = (turns.get(mainFile) ?? Promise.resolve()).catch(() => {}).then(act);
  turns.set(mainFile, turn);
  try {
    await turn;
  } finally {
    if (turns.get(mainFile) === turn) turns.delete(mainFile);
  }
}

async function replace(mainFile: string, { files, removed }: FilesChange): Promise<void> {
  await finish(mainFile);
  const folder = dirname(mainFile);
  const unfinished = getUnfinishedFolder(mainFile);
  try {
    // A process that was killed may have left some.
    await removeAll(unfinished);
    await makeFolder(unfinished);
    // Times tell whether the project is newer than its autosave, so the main file is always written.
    const isNeeded = await Promise.all(
      files.map(async (file) => file.path === mainFile || !(await holds(file))),
    );
    const written = files.filter((_file, index) => isNeeded[index]);
    await Promise.all(
      written.map(async ({ path, content }, index) => {
        // Once the change holds, it is too late.
        await assertReplaceable(path);
        await writeAndVerify(join(unfinished, `${index}`), content);
      }),
    );
    const plan: Plan = {
      targets: written.map(({ path }) => relative(folder, path)),
      removed: removed.map((path) => relative(folder, path)),
    };
    await writeAndVerify(join(unfinished, planName), JSON.stringify(plan));
    await rename(unfinished, getFinishedFolder(mainFile));
  } catch (error) {
    await removeAll(unfinished).catch(() => {});
    throw error;
  }
  await finish(mainFile);
}

/** Moves the files of a change that holds to their places. */
async function finish(mainFile: string): Promise<void> {
  const finished = getFinishedFolder(mainFile);
  const planText = await readFile(join(finished, planName), 'utf8').catch(ignoreMissing);
  // The process may have been killed between the removal of the plan and that of its folder.
  if (planText === undefined) return rmdir(finished).catch(() => {});
  const { targets, removed } = readPlan(planText);
  for (const [index, target] of targets.entries())
    await rename(join(finished, `${index}`), join(dirname(mainFile), target)).catch(ignoreMissing);
  await Promise.all(removed.map((path) => rm(join(dirname(mainFile), path), { force: true })));
  await removeAll(finished);
}

const getUnfinishedFolder = (mainFile: string): string => `${mainFile}.saving`;
const getFinishedFolder = (mainFile: string): string => `${mainFile}.saved`;

const removeAll = (path: string): Promise<void> => rm(path, { recursive: true, force: true });

function ignoreMissing(error: NodeJS.ErrnoException): undefined {
  if (error.code !== 'ENOENT') throw error;
}

/** A project from elsewhere may bring such a file along: nothing outside of its folder is touched. */
function readPlan(text: string): Plan {
  const isInside = (path: string): boolean => !isAbsolute(path) && !path.split(/[\\/]/).includes('..');
  const plan = JSON.parse(text) as Plan;
  return [...plan.targets, ...plan.removed].every(isInside) ? plan : { targets: [], removed: [] };
}

async function holds({ path, content }: FilesChange['files'][number]): Promise<boolean> {
  const size = await stat(path).then((stats) => stats.size, ignoreMissing);
  return size === Buffer.byteLength(content) && isSame(await readFile(path), content);
}

const isSame = (written: Buffer, content: string | Uint8Array): boolean =>
  typeof content === 'string' ? written.toString() === content : written.equals(content);

/** Rejects with the reason when no file can be written there. Makes the folder that it goes to. */
export async function assertReplaceable(path: string): Promise<void> {
  await makeFolder(dirname(path));
  await access(dirname(path), constants.W_OK);
  await access(path, constants.W_OK).catch(ignoreMissing);
}

async function writeAndVerify(path: string, content: string | Uint8Array): Promise<void> {
  const file = await open(path, 'w');
  try {
    await file.writeFile(content);
    await file.sync();
  } finally {
    await file.close();
  }
  const written = await readFile(path);
  if (written.length === 0) throw new Error('Written file is empty, did the write fail?');
  if (!isSame(written, content))
    throw new Error('Written file is not containing the expected content, did the write fail?');
}
