/** An editor in a window of its own, in the real app. */
import { cpSync, mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import { openDesktopEditor } from './testing/openDesktopEditor';
import { openPalette } from './testing/visitEditors';

test('an events sheet works in a pop-out, and closing the window keeps what was typed', async () => {
  const home = mkdtempSync(join(tmpdir(), 'kelvaro-pop-out-'));
  cpSync('app/www/templates/cloud-hopper', join(home, 'game'), { recursive: true });
  const file = join(home, 'game', 'cloud-hopper.json');
  const editor = await openDesktopEditor(home, file);
  onTestFinished(async () => {
    await editor.close();
    rmSync(home, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
  });
  const { page } = editor;
  const eventsTab = page.locator('[data-type="layout-events"]');
  async function popOutEvents(): Promise<Page> {
    await eventsTab.click({ button: 'right' });
    await page.getByText('Pop out in a separate window (beta)').click();
    const opened = await editor.waitForPage(async (other) => (await other.title()).endsWith('(Events)'));
    await opened.setViewportSize({ width: 1200, height: 700 });
    await opened.getByText('At the beginning of the scene').waitFor();
    return opened;
  }

  const first = await popOutEvents();
  expect(await eventsTab.count()).toBe(0);
  await first.getByLabel('Pop back into main window').dispatchEvent('click');
  await expect.poll(() => first.isClosed()).toBe(true);

  // The palette has the window's own commands and the shared ones, but not those of the scene in the main window.
  const popOut = await popOutEvents();
  await openPalette(popOut);
  await popOut.getByRole('option', { name: /Save project as/ }).waitFor();
  expect(await popOut.getByRole('option', { name: /Choose and add an event/ }).count()).toBe(1);
  expect(await popOut.getByRole('option', { name: /Toggle grid/ }).count()).toBe(0);

  // A dialog of the frame opens where it was asked for.
  await popOut.getByRole('option', { name: /Show diagnostic report/ }).click();
  const dialog = popOut.getByRole('dialog', { name: 'Diagnostic report' });
  await dialog.waitFor();

  // It keeps the window open. The shell answers the browser's question, which Playwright must leave alone.
  popOut.on('dialog', () => {});
  await popOut.evaluate(() => window.close());
  await popOut.getByText('Close the dialog before closing its window.').waitFor();
  await dialog.getByText('Close').click();
  await popOut.locator('.MuiDialog-root').waitFor({ state: 'detached' });

  await popOut.getByText('"Cloud Hopper"').click();
  await popOut.locator('textarea:focus').fill('"Typed in a pop-out"');
  await popOut.evaluate(() => void setTimeout(() => window.close()));
  await expect.poll(() => popOut.isClosed()).toBe(true);
  await expect.poll(() => page.title()).toContain('*');
  await page.click('#toolbar-save-button');
  await expect.poll(() => readFileSync(file, 'utf8')).toContain('Typed in a pop-out');
  expect(await eventsTab.count()).toBe(0);
});
