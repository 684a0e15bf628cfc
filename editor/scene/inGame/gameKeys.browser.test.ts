import { cpSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type DesktopEditor, openDesktopEditor } from '@editor/app-desktop/testing/openDesktopEditor';
import type { Frame } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';

let folder: string;
let desktop: DesktopEditor;
let game: Frame;

beforeAll(async () => {
  folder = mkdtempSync(join(tmpdir(), 'game-keys-'));
  cpSync('app/www/templates/blank-2d', join(folder, 'game'), { recursive: true });
  const file = join(folder, 'game', 'blank-2d.json');
  const project = JSON.parse(readFileSync(file, 'utf8'));
  // As it was left: the game starts as soon as the project opens.
  Object.assign(project.layouts[0], {
    editorSettings: { gameEditorMode: 'embedded-game' },
    objects: [{ name: 'Box', type: 'Scene3D::Cube3DObject', content: { width: 99, height: 99, depth: 99 } }],
    instances: [{ name: 'Box', x: 0, y: 0, persistentUuid: 'box' }],
  });
  writeFileSync(file, JSON.stringify(project));
  const shortcuts = ['OPEN_PROJECT_PROPERTIES: F9', 'OPEN_PROJECT_RESOURCES: KeyN', 'OPEN_SETUP_GRID: KeyK'];
  writeFileSync(
    join(folder, 'game', 'varnoth-settings.yaml'),
    `shortcuts:\n${shortcuts.map((line) => `  ${line}\n`).join('')}`,
  );
  desktop = await openDesktopEditor(folder, file);
  const frame = desktop.page.frameLocator('iframe[title="Game Preview"]');
  await frame.getByLabel('Move').waitFor();
  game = (await desktop.page
    .locator('iframe[title="Game Preview"]')
    .elementHandle()
    .then((element) => element?.contentFrame()))!;
});
afterAll(async () => {
  await desktop?.close();
  rmSync(folder, { recursive: true, force: true, maxRetries: 10 });
});

const focusGame = async () => {
  const hole = (await desktop.page.locator('#instances-editor-embedded-game-frame-hole').boundingBox())!;
  await desktop.page.mouse.click(hole.x + hole.width / 2, hole.y + hole.height / 2);
};
const press = (keys: string) => desktop.page.keyboard.press(keys);
const getDialogs = () => desktop.page.getByRole('dialog').allInnerTexts();

test('a game presses no shortcut of the editor, whatever it sends or dispatches', async () => {
  await focusGame();
  await game.evaluate(`{
    const payload = { keyCode: 120, ctrlKey: false, metaKey: false, altKey: false, shiftKey: false };
    parent.postMessage(JSON.stringify({ command: 'handleKeyboardShortcutFromInGameEditor', payload }), '*');
    document.body.dispatchEvent(new KeyboardEvent('keydown', { keyCode: 120, bubbles: true }));
  }`);
  // The user's letters also move the camera: they only do what editing a scene needs.
  await press('n');
  await press('k');
  await expect.poll(getDialogs).toEqual([expect.stringContaining('Grid')]);
  // It takes the keyboard from the game a moment after it opens.
  await desktop.page.waitForFunction(() => document.activeElement?.closest('.MuiDialog-root'));
  await press('Escape');
  await expect.poll(getDialogs).toEqual([]);
});

test("the user's keys in a game reach the editor, and none reloads or closes its window", async () => {
  await focusGame();
  await game.evaluate(`{
    isStopped = [];
    addEventListener('keydown', (event) => {
      // Later listeners get nothing.
      if (event.key !== 'F9') event.stopImmediatePropagation();
      setTimeout(() => isStopped.push(event.defaultPrevented));
    }, true);
  }`);
  for (const keys of ['F5', 'Control+r', 'Control+w']) await press(keys);
  await expect.poll(() => game.evaluate('isStopped.filter(Boolean).length')).toBe(3);
  await press('F9');
  await expect.poll(getDialogs).toEqual([expect.stringContaining('Properties')]);
});
