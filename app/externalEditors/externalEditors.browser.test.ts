/*
 * Opens external editors from the editor page of a running application and checks what comes back
 * to that page. A request made in the page stays pending while the test finds the new window by
 * its title and clicks a button there; the outcome then settles the request. The tests share one
 * application and one editor page, set up once.
 */
import { cpSync } from 'node:fs';
import { join } from 'node:path';
import { patience } from '@core/testing/launchBrowser';
import type { ShellWindow } from '@shell/api';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { ExternalEditorInput } from '../channels';
import { openTestApplication, type TestApplication } from '../testing/openTestApplication';

let application: TestApplication;
let editorPage: ShellWindow;
beforeAll(async () => {
  application = await openTestApplication();
  cpSync('dist/www/external', join(application.folder, 'external'), { recursive: true });
  editorPage = await vi.waitUntil(() => application.getEditors()[0], patience);
});
afterAll(() => application.remove());

/** Opens an external editor, and clicks a button of its header bar once it shows the input. */
async function openAndClick(key: string, input: ExternalEditorInput, button: string): Promise<unknown> {
  const request = `desktopShell.invoke('${key.toLowerCase()}-load', ${JSON.stringify(input)})`;
  // Not awaited yet: it settles only after the button below is clicked, so waiting here would
  // hang.
  const answer = editorPage.webContents.executeJavaScript(request);
  // For Tessel and an input named Something new, the title has to end in "(Tessel) - Something
  // new".
  const find = () =>
    application.windows.getAll().find((window) => window.getTitle().endsWith(`(${key}) - ${input.name}`));
  await expect.poll(find).toBeDefined();
  const { webContents } = find()!;
  // An external editor's page gets the window service alone, while an editor window is given five.
  expect(await webContents.executeJavaScript('Object.keys(desktopShell.services).join()')).toBe('window');
  // Its page closes before it could answer.
  webContents
    .executeJavaScript(
      `[...document.querySelectorAll('button')].find((b) => b.textContent === '${button}').click()`,
    )
    .catch(() => {});
  return answer;
}

test.each([
  ['Tessel', '.png', 'data:image/png;base64,'],
  ['Chirp', '.wav', 'data:audio/wav;base64,'],
  ['Parley', '.json', 'data:application/json;base64,'],
])('what is made in %s comes back to the editor page', async (key, extension, start) => {
  const input = { name: 'Something new', resources: [] };
  const output = await openAndClick(key, input, 'Save');
  expect(output).toMatchObject({
    baseNameForNewResources: 'Something new',
    resources: [{ extension, dataUrl: expect.stringContaining(start) }],
  });
  expect(await openAndClick(key, input, 'Cancel')).toBeNull();
});

test('a large drawing has arrived before its window closes', async () => {
  // Only the length leaves the page, not the data. A null output stays null and fails the
  // comparison at the end.
  const answer = editorPage.webContents.executeJavaScript(
    `desktopShell.invoke('tessel-load', { name: 'Large', resources: [] })
      .then((output) => output && output.resources[0].dataUrl.length)`,
  );
  const find = () => application.windows.getAll().find((window) => window.getTitle().endsWith('- Large'));
  await expect.poll(find).toBeDefined();
  // The replaced toDataURL returns 50,000,000 characters after its prefix, so the size doesn't
  // depend on what is drawn.
  const save = `
    HTMLCanvasElement.prototype.toDataURL = () => 'data:image/png;base64,' + 'A'.repeat(50_000_000);
    [...document.querySelectorAll('button')].find((b) => b.textContent === 'Save').click();`;
  find()!
    .webContents.executeJavaScript(save)
    .catch(() => {});
  expect(await answer).toBeGreaterThan(50_000_000);
});
