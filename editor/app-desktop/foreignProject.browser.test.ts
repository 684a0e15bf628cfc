/** A project from a stranger, in the whole program. */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { openDesktopEditor } from './testing/openDesktopEditor';

test('its game gets a file outside of its folder only after the user has confirmed it', async () => {
  const home = mkdtempSync(join(tmpdir(), 'kelvaro-person-'));
  const projectFile = join(home, 'game', 'game.json');
  mkdirSync(join(home, 'game'));
  writeFileSync(join(home, 'secret.json'), '"secret"');
  writeFileSync(join(home, 'game', 'plain'), '1');
  const resources = [
    { kind: 'json', name: 'loot', file: '../secret.json' },
    { kind: 'json', name: 'folder', file: '..' },
    { kind: 'json', name: '..', file: 'plain' },
  ];
  // With code in it, a game gets all resources.
  const events = [{ type: 'BuiltinCommonInstructions::JsCode', inlineCode: ['window.isPlaying = true;'] }];
  writeFileSync(
    projectFile,
    JSON.stringify({ vnVersion: '5.0.0', resources: { resources }, layouts: [{ name: 'Scene', events }] }),
  );
  const editor = await openDesktopEditor(home, projectFile);
  onTestFinished(async () => {
    await editor.close();
    rmSync(home, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
  });

  for (const [answer, status] of [
    ['Leave them out', 404],
    ['Include them', 200],
  ] as const) {
    await editor.page.click('#toolbar-preview-button');
    await editor.page.getByText(join(home, 'secret.json')).waitFor();
    await editor.page.getByRole('button', { name: answer }).click();
    const game = await editor.waitForPage((page) => page.url().startsWith('http://play.localhost'));
    await game.waitForFunction('window.isPlaying');
    await expect
      .poll(() => game.evaluate('fetch("assets/secret.json").then(({ status }) => status)'))
      .toBe(status);
  }
});
