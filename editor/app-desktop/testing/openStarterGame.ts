import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { onTestFinished } from 'vitest';
import { type DesktopEditor, openDesktopEditor } from './openDesktopEditor';

/** Creates a game from a template, in a program and a home folder that only this test has. */
export async function openStarterGame(): Promise<{ editor: DesktopEditor; home: string }> {
  const home = mkdtempSync(join(tmpdir(), 'kelvaro-person-'));
  const editor = await openDesktopEditor(home);
  onTestFinished(async () => {
    await editor.close();
    rmSync(home, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
  });
  const { page } = editor;
  await page.click('#start-template-cloud-hopper');
  await page.getByLabel('Project name').fill('Moon');
  await page.click('#create-project-button');
  await page.waitForSelector('#toolbar-preview-button');
  return { editor, home };
}
