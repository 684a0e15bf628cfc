import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createCoreLibrary } from '@core/initialize';
import { action, always, event } from '@core/testing/writeEvents';
import { chooseFile } from '@editor/app-desktop/testing/chooseFile';
import { type DesktopEditor, openDesktopEditor } from '@editor/app-desktop/testing/openDesktopEditor';
import { runPaletteCommand } from '@editor/app-desktop/testing/visitEditors';
import { afterAll, expect, test, vi } from 'vitest';

const home = mkdtempSync(join(tmpdir(), 'kelvaro-configuration-'));
let editor: DesktopEditor;
afterAll(async () => {
  await editor.close();
  rmSync(home, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
});

/** A game that places two objects, and shows where they are in the title of its page. */
function writeProject(): string {
  const project = new (createCoreLibrary().Project)();
  const scene = project.insertNewLayout('Level', 0);
  const group = scene.getObjects().getObjectGroups().insertNew('All', 0);
  for (const name of ['Hero', 'Coin']) {
    scene.getObjects().insertNewObject(project, 'Sprite', name, 0);
    scene.getInitialInstances().insertNewInitialInstance().setObjectName(name);
    scene.getObjects().getObject(name).getVariables().insertNew('Size', 0).setValue(2);
    group.addObject(name);
  }
  scene.getVariables().insertNew('Step', 0).setValue(7);
  const inlineCode = [
    "document.title = ['Hero', 'Coin'].map((name) => runtimeScene.getObjects(name).map(({ x, y }) => [x, y])).join(' ');",
  ];
  scene
    .getEvents()
    .load([
      always(action('SetX', 'All', '=', 'Step'), action('SetY', 'Coin', '=', 'Step * Coin.Size')),
      event('jsCode', [], [], { inlineCode }),
    ]);
  mkdirSync(join(home, 'game'));
  const file = join(home, 'game', 'game.json');
  writeFileSync(file, JSON.stringify(project.save()));
  return file;
}

test('events extracted into an imported extension play as before, also after their parameters and group changed', async () => {
  writeFileSync(join(home, 'Tools.json'), JSON.stringify({ name: 'Tools', eventsFunctions: [] }));
  vi.stubEnv('KELVARO_DIALOGS', 'windows');
  editor = await openDesktopEditor(home, writeProject());
  const { page } = editor;
  const choose = (name: string) => page.getByRole('menuitem', { name }).click();
  const getRow = (name: string) => page.getByRole('treeitem', { name, exact: true });
  await page.click('#tab-layout-events-Level-button');

  await page.getByText('Add condition').first().waitFor();
  await runPaletteCommand('Import extension...')(page);
  await chooseFile(editor, join(home, 'Tools.json'));

  // The dialog below only lists the extensions that the project has when it opens.
  await expect.poll(() => page.title()).toContain('*');
  // Waits until the window takes input again, after the file chooser.
  await page.locator('.conditions-container').first().click({ button: 'right' });
  await choose('Replace');
  await choose('Extract Events to a Function');
  await page.getByRole('dialog').getByRole('combobox').first().selectOption('Tools');
  await page.getByLabel('Sentence in Events Sheet').fill('Line up _PARAM1_ and _PARAM2_ at _PARAM3_');
  await page.getByRole('button', { name: 'Create', exact: true }).click();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await page.getByText('Line up').waitFor();

  await page.click('#main-toolbar-project-manager-button');
  await getRow('Tools').dblclick();
  await getRow('MyFunction').click();
  const step = page.getByRole('group', { name: 'Step' });
  await step.getByRole('button', { name: 'More actions' }).click();
  await choose('Move up');
  await step.getByPlaceholder('Enter the parameter name').fill('Gap');
  await page.keyboard.press('Enter');
  await page.getByRole('tab', { name: 'Object groups' }).click();
  await getRow('All').filter({ visible: true }).click();
  await page.keyboard.press('F2');
  await page.getByLabel('New name').fill('Both');
  await page.keyboard.press('Enter');
  await expect
    .poll(() => page.locator('.instruction-parameter:visible').allInnerTexts())
    .toEqual(expect.arrayContaining(['Both', 'Gap * Coin.Size']));
  expect(await page.locator('.instruction-invalid-parameter:visible').count()).toBe(0);

  await page.click('#toolbar-preview-button');
  const game = await editor.waitForPage((each) => each.url().startsWith('http://play-'));
  await expect.poll(() => game.title()).toBe('7,0 7,14');
});
