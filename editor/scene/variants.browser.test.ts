/*
 * Runs the desktop editor on a project in a temporary folder and checks, in the saved file, which
 * edits of a child object reach both variants of a custom object and which stay in one. The steps
 * build on each other: an effect added in the default variant is expected in both, then the
 * variable is changed in the named one, first through the object group and then through the
 * dialog. Because of that, their order matters.
 */
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createCoreLibrary } from '@core/initialize';
import { openDesktopEditor } from '@editor/app-desktop/testing/openDesktopEditor';
import { expect, onTestFinished, test } from 'vitest';

/**
 * Both variants have the same child, group and layer, so the value of `Size` is what tells them
 * apart: 1 in the default variant, 2 in "Dark".
 */
const makeVariant = (size: number) => ({
  objects: [
    { name: 'Label', type: 'TextObject::Text', variables: [{ name: 'Size', type: 'number', value: size }] },
  ],
  objectsGroups: [{ name: 'Texts', objects: ['Label'] }],
  layers: [{ name: '' }],
});
const button = {
  name: 'Button',
  defaultVariant: makeVariant(1),
  variants: [{ name: 'Dark', ...makeVariant(2) }],
};

/**
 * "Start" names no variant and so stands for the default one, while "Quit" uses "Dark". Returns
 * the path of the project file.
 */
function writeProject(home: string): string {
  // Loading and saving through the core library turns this short description into a complete
  // project, as the editor would write it.
  const project = new (createCoreLibrary().Project)();
  project.load({
    eventsFunctionsExtensions: [{ name: 'Kit', eventsBasedObjects: [button] }],
    layouts: [
      {
        name: 'Level',
        objects: [
          { name: 'Start', type: 'Kit::Button' },
          { name: 'Quit', type: 'Kit::Button', variant: 'Dark' },
        ],
      },
    ],
  });
  // `writeFileSync` doesn't create folders, so this one has to exist first.
  mkdirSync(join(home, 'game'));
  const file = join(home, 'game', 'game.json');
  writeFileSync(file, JSON.stringify(project.save()));
  return file;
}

test("a named variant has its own values of its children's effects and variables", async () => {
  const home = mkdtempSync(join(tmpdir(), 'kelvaro-variants-'));
  const file = writeProject(home);
  const { page, close } = await openDesktopEditor(home, file);
  onTestFinished(async () => {
    await close();
    // Comes after closing, as the editor may still hold files in there. The retries give the
    // system time to release them.
    rmSync(home, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
  });
  await page.setViewportSize({ width: 1400, height: 850 });
  const panel = page.locator('#object-properties-editor:visible');
  const effects = panel.getByRole('region', { name: 'Effects' });
  async function selectObject(name: string): Promise<void> {
    await page.locator(`[data-object-name="${name}"]:visible`).click();
    // The click returns before the panel has necessarily changed. Without this wait, the next step
    // could act on the object selected before.
    await expect.poll(() => panel.getByLabel('Name', { exact: true }).inputValue()).toBe(name);
  }
  async function openVariantOf(name: string, tab: string): Promise<void> {
    // Opening a variant leaves its own tab in front, so the second call has to return to the scene
    // to find its objects.
    await page.getByRole('tab', { name: 'Level', exact: true }).click();
    await selectObject(name);
    await panel.getByRole('button', { name: 'Edit variant' }).click();
    // Both variants have a "Label", so the right tab must be in front before it is selected.
    await page.getByRole('tab', { name: tab, selected: true }).waitFor();
    await selectObject('Label');
  }
  const expectSavedChildren = () =>
    expect.poll(async () => {
      // Saves again at each attempt, so an edit that reaches the project a little late is still
      // written.
      await page.keyboard.press('Control+s');
      const [kit] = JSON.parse(readFileSync(file, 'utf8')).eventsFunctionsExtensions;
      const [{ defaultVariant, variants }] = kit.eventsBasedObjects;
      // The default variant comes first, then the named ones, each reduced to its only child. Here
      // that gives the "Label" of the default variant and that of "Dark".
      return [defaultVariant, ...variants].map(({ objects }) => objects[0]);
    });

  await openVariantOf('Start', 'Button (Object)');
  await effects.getByRole('button', { name: 'Add', exact: true }).click();
  await page.getByText('Glow', { exact: true }).click();
  const glowing = { effects: [{ name: 'Glow' }] };
  // Only the default variant was edited, yet both must have the effect. `toMatchObject` ignores
  // other fields, but the lengths of the lists must agree.
  await expectSavedChildren().toMatchObject([glowing, glowing]);

  await openVariantOf('Quit', 'Dark');
  await effects.getByRole('button', { name: 'Hide effect' }).click();
  await effects.getByRole('button', { name: 'Show effect' }).waitFor();
  const labels = await effects.getByRole('button').evaluateAll((all) => all.map((each) => each.ariaLabel));
  // The full list shows that "Dark" has this one effect, and that it is now hidden, as its button
  // offers to show it.
  expect(labels).toEqual(['Effects', 'Open the full editor', 'Glow', 'Show effect', 'Choose a color']);

  await page.click('#toolbar-open-object-groups-panel-button:visible');
  await page.locator('#objects-groups-list:visible').getByText('Texts').click();
  const size = page.locator('#object-group-properties-editor:visible').getByLabel('Variable value');
  // The tab of "Dark" is still open, so the group must show 2 and not the 1 of the default
  // variant. Waiting for it also keeps `fill` from coming too early.
  await expect.poll(() => size.inputValue()).toBe('2');
  await size.fill('3');
  await page.keyboard.press('Enter');
  const sized = (value: number) => ({ variables: [{ name: 'Size', value }] });
  // The default variant keeps its 1, which shows that the edit of the group stayed in "Dark".
  await expectSavedChildren().toMatchObject([sized(1), sized(3)]);

  await page
    .getByRole('region', { name: 'Object Variables' })
    .getByRole('button', { name: 'Open the full editor' })
    .click();
  const dialog = page.getByRole('dialog');
  await dialog.getByLabel('Variable value').fill('4');
  await dialog.getByRole('button', { name: 'Apply' }).click();
  // The same holds for the dialog: 3 becomes 4 in "Dark", and the default variant is still at 1.
  await expectSavedChildren().toMatchObject([sized(1), sized(4)]);
});
