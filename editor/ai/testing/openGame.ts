/*
 * Starts the built desktop program on a small game in a temporary folder, and gives tests the
 * steps that they share. openGame writes the game and returns the editor extended with ways to
 * read the file, open a second window, return to a remembered start and clean up. The other
 * functions act on a page of that editor. The program must be built beforehand, and the path to it
 * is relative to the working directory.
 */
import { spawn } from 'node:child_process';
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { patience } from '@core/testing/launchBrowser';
import {
  connectToBrowser,
  getTestEnvironment,
  openDesktopEditor,
  waitFor,
} from '@editor/app-desktop/testing/openDesktopEditor';
import { openRestartable, rememberStorage } from '@editor/app-desktop/testing/shareProgram';
import { withoutPreloading } from '@foundation/testing/withoutPreloading';
import type { Page } from 'playwright-core';
import { connectWithKey, getPanel } from '../../../app/creatorPanel/testing/usePanel';

/** Further windows have a browser storage of their own, and so another browser. */
async function openSecondWindow(folder: string, file: string): Promise<Page> {
  // Uses the environment of the same folder as the first window. The output is ignored, since the
  // page is reached through the browser connection.
  spawn(process.execPath, ['dist/app/main.js', file], { stdio: 'ignore', env: getTestEnvironment(folder) });
  const browser = await connectToBrowser(folder, 'persist-varnoth-window-1');
  // The page may not exist yet right after connecting, so it is looked for until its address ends
  // with the editor's file.
  const page = await waitFor(() =>
    browser
      .contexts()
      .flatMap((context) => context.pages())
      .find((each) => each.url().endsWith('/index.html')),
  );
  page.setDefaultTimeout(patience);
  await withoutPreloading(page);
  await page.setViewportSize({ width: 1500, height: 900 });
  return page;
}

export const projectUuid = 'c0ffee00-0000-4000-8000-000000000000';

/** Opens a small game, with one scene named "Level", in the built program. */
export async function openGame() {
  // A new folder for each call keeps games and settings of parallel tests apart.
  const folder = mkdtempSync(join(tmpdir(), 'kelvaro-chat-'));
  const file = join(folder, 'game', 'game.json');
  const content = JSON.stringify({
    vnVersion: '5.0.0',
    properties: { name: 'Small game', projectUuid },
    layouts: [{ name: 'Level' }],
  });
  // writeFileSync doesn't create missing folders.
  mkdirSync(join(folder, 'game'));
  writeFileSync(file, content);
  // The size is set in here, so that it also holds for a program opened again.
  const editor = await openRestartable(async () => {
    const opened = await openDesktopEditor(folder, file);
    await opened.page.setViewportSize({ width: 1500, height: 900 });
    return opened;
  });
  // Taken before Object.assign puts the new close on this same object; otherwise that one would
  // call itself without end.
  const { close } = editor;
  return Object.assign(editor, {
    folder,
    // Reads from the disk at each call, so it shows what has been saved and not what is open.
    readSaved: () => readFileSync(file, 'utf8'),
    openSecondWindow: () => openSecondWindow(folder, file),
    // Works in two steps: the first call remembers the browser storage, and the function it
    // returns goes back to that as often as needed.
    async rememberStart() {
      const loadAgain = await rememberStorage(editor);
      return async () => {
        // The file must be restored and the autosave removed before loading, or the editor would
        // find the changes of the previous test.
        writeFileSync(file, content);
        rmSync(`${file}.autosave`, { force: true });
        await loadAgain();
        await editor.page.getByRole('tab', { name: 'Level', exact: true }).waitFor();
      };
    },
    async close() {
      // The program has to end first, as it may still use the folder. The retries below help where
      // files stay locked for a moment.
      await close();
      rmSync(folder, { recursive: true, force: true, maxRetries: 10 });
    },
  });
}

export type OpenedGame = Awaited<ReturnType<typeof openGame>>;

export const openChat = (page: Page): Promise<void> => page.locator('#ask-ai-button').click();

export async function sendMessage(page: Page, text: string): Promise<void> {
  // The home page has one, too.
  const input = page.getByRole('textbox', { name: 'Ask AI' }).last();
  await input.fill(text);
  await input.press('Enter');
}

/** Connects the program to an AI provider, as the user does. */
export async function connectProvider(page: Page, provider: { url: string; key: string }): Promise<void> {
  // The same button opens the panel and, clicked again at the end, closes it. The chat button is
  // awaited between, as it shows that the connection has been noticed.
  const opener = page.locator('#project-game-chat');
  await opener.click();
  await connectWithKey(getPanel(page), provider);
  await page.locator('#ask-ai-button').waitFor();
  await opener.click();
}
