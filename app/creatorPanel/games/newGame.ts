/** Folders and identities of the games that the panel writes. */
import { randomUUID } from 'node:crypto';
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { StoredProject } from './Games';

/** App stores refuse it, so the editor asks makers for a name of their own when they publish. */
const packagePrefix = 'com.example.kelvaro';

export function identify(project: StoredProject, name: string, description: string): void {
  const projectUuid = randomUUID();
  const packageName = `${packagePrefix}.game${projectUuid.replaceAll('-', '')}`;
  Object.assign(project.properties, { name, description, projectUuid, packageName, templateSlug: '' });
}

/** Fills a new folder, which doesn't stay if that fails. Returns the path of the game's project. */
export async function writeGameFolder(
  workspace: string,
  prefix: string,
  write: (folder: string) => Promise<StoredProject>,
): Promise<string> {
  await mkdir(workspace, { recursive: true });
  const folder = await mkdtemp(join(workspace, prefix));
  try {
    const file = join(folder, 'game.json');
    await writeFile(file, JSON.stringify(await write(folder), null, 2));
    return file;
  } catch (error) {
    await rm(folder, { recursive: true, force: true });
    throw error;
  }
}
