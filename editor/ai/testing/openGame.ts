import { spawn } from 'node:child_process';
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { patience } from '@core/testing/launchBrowser';
import {
  connectToBrowser,
  type DesktopEditor,
  getTestEnvironment,
  openDesktopEditor,
  waitFor,
} from '@editor/app-desktop/testing/openDesktopEditor';
import type { LocalServers } from '@foundation/testing/openEditorPage';
import { withoutPreloading } from '@foundation/testing/withoutPreloading';
import type { Page } from 'playwright-core';
import { connectWithKey, getPanel } from '../../../app/creatorPanel/testing/usePanel';

export interface OpenedGame extends DesktopEditor {
  /** All data of the program, and the project's file. */
  folder: string;
  file: string;
  readSaved(): string;
  /** Opens the project once more, in another window of the same program. */
  openSecondWindow(): Promise<Page>;
  /** Ends the program, and starts it again with the same project. */
  restart(): Promise<OpenedGame>;
}

/** Further windows have a browser storage of their own, and so another browser. */
async function openSecondWindow(folder: string, file: string): Promise<Page> {
  spawn(process.execPath, ['dist/app/main.js', file], { stdio: 'ignore', env: getTestEnvironment(folder) });
  const browser = await connectToBrowser(folder, 'persist-varnoth-window-1');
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
export async function openGame(
  servers: LocalServers = {},
  folder = mkdtempSync(join(tmpdir(), 'kelvaro-chat-')),
): Promise<OpenedGame> {
  const file = join(folder, 'game', 'game.json');
  const game = {
    vnVersion: '5.0.0',
    properties: { name: 'Small game', projectUuid },
    layouts: [{ name: 'Level' }],
  };
  mkdirSync(join(folder, 'game'), { recursive: true });
  try {
    writeFileSync(file, JSON.stringify(game), { flag: 'wx' });
  } catch {
    // It is opened once more.
  }
  const editor = await openDesktopEditor({ folder, ...servers }, file);
  await editor.page.setViewportSize({ width: 1500, height: 900 });
  return {
    ...editor,
    folder,
    file,
    readSaved: () => readFileSync(file, 'utf8'),
    openSecondWindow: () => openSecondWindow(folder, file),
    async restart() {
      await editor.close();
      return openGame(servers, folder);
    },
    async close() {
      await editor.close();
      rmSync(folder, { recursive: true, force: true, maxRetries: 10 });
    },
  };
}

export const openChat = (page: Page): Promise<void> => page.locator('#ask-ai-button').click();

export async function sendMessage(page: Page, text: string): Promise<void> {
  // The home page has one, too.
  const input = page.getByRole('textbox', { name: 'Ask AI' }).last();
  await input.fill(text);
  await input.press('Enter');
}

/** Connects the program to an AI provider, as the user does. */
export async function connectProvider(page: Page, provider: { url: string; key: string }): Promise<void> {
  const opener = page.locator('#project-game-chat');
  await opener.click();
  await connectWithKey(getPanel(page), provider);
  await page.locator('#ask-ai-button').waitFor();
  await opener.click();
}
