/*
 * Crashes the page of a real desktop editor twice and gives each answer that the test knows for
 * the box that follows. The first answer reopens the project, whose autosave has been made newer
 * by then and is offered. The second leads to the start page. Each crash hands on a new page, and
 * the next step has to work with that one.
 */
import { cpSync, mkdtempSync, rmSync, utimesSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { onTestFinished, test, vi } from 'vitest';
import { openDesktopEditor } from './testing/openDesktopEditor';

test('a window whose page has crashed says so, and opens what was saved automatically', async () => {
  vi.stubEnv('KELVARO_DIALOGS', 'windows');
  const folder = mkdtempSync(join(tmpdir(), 'kelvaro-crash-'));
  const projectFile = join(folder, 'game.json');
  cpSync('app/www/templates/blank-2d/blank-2d.json', projectFile);
  cpSync(projectFile, `${projectFile}.autosave`);
  utimesSync(projectFile, 1, 1);
  // Only reopened projects ask.
  utimesSync(`${projectFile}.autosave`, 1, 1);
  const editor = await openDesktopEditor(folder, projectFile);
  onTestFinished(async () => {
    vi.unstubAllEnvs();
    await editor.close();
    rmSync(folder, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
  });
  const crash = async (page: Page, answer: string) => {
    // Going to this address ends the page's process, so goto rejects, which is expected here.
    await page.goto('chrome://crash').catch(() => {});
    const box = await editor.waitForPage((each) => each.url().startsWith('http://dialog.localhost'));
    await box.getByText('has stopped working').waitFor();
    // The box closes before it has answered.
    void box
      .getByRole('button', { name: answer })
      .click()
      .catch(() => {});
    // The page that crashed is ruled out by identity, since an address alone may not tell it from
    // its successor.
    return editor.waitForPage((each) => each !== page && each.url().endsWith('/index.html'));
  };
  await editor.page.waitForSelector('#toolbar-preview-button');
  // The autosave is now 99 seconds newer than the project file, 100 against 1.
  utimesSync(`${projectFile}.autosave`, 100, 100);
  const second = await crash(editor.page, 'Reopen the project');
  await second.getByRole('button', { name: 'Kelvaro auto-save' }).click();
  await second.waitForSelector('#toolbar-preview-button');

  const third = await crash(second, 'Start without a project');
  await third.waitForSelector('#start-template-cloud-hopper');
});
