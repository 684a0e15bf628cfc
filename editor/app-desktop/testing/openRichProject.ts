import { cpSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { buildRichProject } from '@core/testing/richProject';
import type { LocalServers } from '@foundation/testing/openEditorPage';
import { openDesktopEditor } from './openDesktopEditor';
import { rememberStorage } from './shareProgram';

/** Missing files, scripts and extensions, settings to correct, and a 3D view whose scene was deleted while it started. */
const expectedError =
  /^Failed to load resource|the file is missing|There is no file|the server answered 404|assets\/javascript|there is no script|has no script|of the type Workshop::|What should be edited no longer exists|^project-invalid-settings-error/;

/** What must not change by only looking at a project. */
export const withoutEditorSettings = (project: unknown) =>
  JSON.parse(JSON.stringify(project, (key, value) => (key === 'editorSettings' ? undefined : value)));

/**
 * Opens the project that has something of everything in the built program. Its image is a real one; its other files,
 * and the extension that a script declares, are missing. `problems` collects what the pages log as errors.
 */
export async function openRichProject(servers: LocalServers = {}) {
  const home = mkdtempSync(join(tmpdir(), 'kelvaro-rich-'));
  const file = join(home, 'game', 'game.json');
  const project = buildRichProject();
  cpSync('app/www/templates/blank-2d/assets/star.png', join(home, 'game', 'assets', 'star.png'));
  project.getResourcesManager().getResource('image').setFile('assets/star.png');
  writeFileSync(file, JSON.stringify(project.save()));

  const editor = await openDesktopEditor({ folder: home, ...servers }, file);
  const { page } = editor;
  const problems: string[] = [];
  page.context().on('console', (message) => {
    if (message.type() === 'error' && !expectedError.test(message.text())) problems.push(message.text());
  });
  page.context().on('weberror', (error) => {
    const { stack, message } = error.error();
    problems.push(`Uncaught ${stack ?? message}`);
  });
  await page.setViewportSize({ width: 1400, height: 850 });
  // With the online services, there are lessons in place of the guide.
  if (!servers.servicesUrl) await page.locator('#kelvaro-guide-close').click();
  const close = async () => {
    await editor.close();
    rmSync(home, { recursive: true, force: true, maxRetries: 10 });
  };
  /** Returns what opens the project again as it is now, in a new page with what the browser has stored by now. */
  const rememberStart = async () => {
    const content = readFileSync(file);
    const loadAgain = await rememberStorage(editor);
    return async () => {
      writeFileSync(file, content);
      rmSync(`${file}.autosave`, { force: true });
      await loadAgain();
      await page.waitForSelector('#toolbar-preview-button').catch(async (cause) => {
        throw new Error(`The page only shows: ${await page.innerText('body')}`, { cause });
      });
      problems.length = 0;
    };
  };
  const readSaved = () => JSON.parse(readFileSync(file, 'utf8'));
  return { ...editor, close, file, problems, readSaved, rememberStart };
}
