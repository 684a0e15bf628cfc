import { randomUUID } from 'node:crypto';
import {
  cpSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { LocalServers } from '@foundation/testing/openEditorPage';
import { openDesktopEditor, trustProjects } from './openDesktopEditor';
import { endSaves, rememberStorage } from './shareProgram';

/** Puts a project with its files into an empty folder, as "game.json". */
type WriteProject = (folder: string) => void;

/** Writes a starter game, after a change to its content. */
export const copyTemplate =
  (template: string, change?: (project: ReturnType<typeof JSON.parse>) => void): WriteProject =>
  (folder) => {
    const file = join(folder, 'game.json');
    cpSync(join('app/www/templates', template), folder, { recursive: true });
    renameSync(join(folder, `${template}.json`), file);
    const project = JSON.parse(readFileSync(file, 'utf8'));
    change?.(project);
    writeFileSync(file, JSON.stringify(project));
  };

/**
 * Writes a project with an id of its own: the program remembers by it whether a project is trusted, and its tabs.
 */
export const writeProject = (folder: string, content: object): void =>
  writeFileSync(
    join(folder, 'game.json'),
    JSON.stringify({ vnVersion: '5.0.0', properties: { projectUuid: randomUUID() }, ...content }),
  );

/**
 * Opens a project in the built program. All data is in the folder `home`, and the project in "game" there. Tests that
 * share the program each write a project of their own.
 */
export async function openProject(write: WriteProject, servers: LocalServers = {}) {
  const home = mkdtempSync(join(tmpdir(), 'kelvaro-project-'));
  const folder = join(home, 'game');
  mkdirSync(folder);
  write(folder);
  const editor = await openDesktopEditor({ folder: home, ...servers }, join(folder, 'game.json'));
  const { page } = editor;
  await page.setViewportSize({ width: 1400, height: 850 });
  await page.waitForSelector('#toolbar-preview-button');
  return {
    ...editor,
    home,
    readProject: () => JSON.parse(readFileSync(join(folder, 'game.json'), 'utf8')),
    async rememberStart() {
      const loadAgain = await rememberStorage(editor);
      return async (writeNext: WriteProject) => {
        for (const other of editor.getPages()) if (other !== page) await other.close();
        await endSaves(page);
        for (const name of readdirSync(folder)) rmSync(join(folder, name), { recursive: true });
        writeNext(folder);
        trustProjects(join(home, 'data'), [join(folder, 'game.json')]);
        await loadAgain();
        await page.waitForSelector('#toolbar-preview-button');
      };
    },
    async close() {
      await editor.close();
      rmSync(home, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
    },
  };
}
