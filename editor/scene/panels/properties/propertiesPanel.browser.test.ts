/*
 * Drives the properties panel in a real page, from clicks on the canvas to the saved project. The
 * first test follows one instance through editing, undo, its object's panel and deletion, so its
 * steps depend on the selection and position left by the earlier ones. The second covers the
 * panels of the scene and of an object group. Results are read back from what was saved, which
 * shows that a field changed the project and not just its own text.
 */
import { shareProgram } from '@editor/app-desktop/testing/shareProgram';
import { expect, test } from 'vitest';
import { openSceneEditor } from '../../testing/openSceneEditor';

const open = shareProgram(openSceneEditor);

test('the fields edit the selected instance, and undo takes back one field; its object is one click away', async () => {
  // The instance covers x 600 to 700 and y 300 to 350. Its ratio of 2 to 1 is kept, which decides
  // the height expected below.
  const editor = await open([
    { name: 'Ground', x: 600, y: 300, customSize: true, width: 100, height: 50, keepRatio: true },
  ]);
  const { page } = editor;
  const errors: Error[] = [];
  // Errors thrown in the page don't fail the test by themselves, so they are gathered here and
  // compared with an empty list at the end.
  page.on('pageerror', (error) => errors.push(error));
  // Polling calls this again on each try, so a save that came too early is followed by another
  // one.
  const save = async () => {
    await page.keyboard.press('Control+s');
    return editor.readSavedScene().instances;
  };

  // The centre of the instance: 600 + 100 / 2 and 300 + 50 / 2.
  await page.mouse.click(...(await editor.locate(650, 325)));
  // Enter commits each field as a change of its own, X first, so undo takes back Width before X.
  for (const [id, text] of Object.entries({ X: '500', Width: '50' })) {
    await page.fill(`#instance-properties-editor #${id}`, text);
    await page.keyboard.press('Enter');
  }
  // Halving the width from 100 to 50 halves the height from 50 to 25.
  await expect.poll(save).toMatchObject([{ x: 500, width: 50, height: 25 }]);

  // Not the text in the field, which still has the focus.
  await page.keyboard.press('Control+z');
  // One undo brings back width and height together, since a single field changed both, and leaves
  // x at 500.
  await expect.poll(save).toMatchObject([{ x: 500, width: 100, height: 50 }]);
  // The instance's panel has given way to that of the scene.
  await page.keyboard.press('Control+z');
  await expect.poll(save).toMatchObject([{ x: 600 }]);
  // Redo puts the instance back at x 500, where the clicks below expect it.
  await page.keyboard.press('Control+y');
  await expect.poll(save).toMatchObject([{ x: 500 }]);

  // Within the moved instance, which now covers x 500 to 600 and y 300 to 350. The old centre at
  // 650 would miss it.
  await page.mouse.click(...(await editor.locate(520, 310)));
  await page.getByRole('button', { name: 'Edit object', exact: true }).click();
  await page.locator('#object-properties-editor #remove-behavior').first().waitFor();

  // Cancel makes the behaviors anew.
  const behaviors = page.getByRole('region', { name: 'Behaviors' });
  await behaviors.getByRole('button', { name: 'Open the full editor' }).click();
  await page.getByRole('button', { name: 'Cancel', exact: true }).click();
  // Folding is stored on the behavior itself, so seeing the item fold shows that the panel works
  // with the new behavior and not with the one it drew first.
  await behaviors.getByRole('button', { name: 'Platform', expanded: true }).click();
  await behaviors.getByRole('button', { name: 'Platform', expanded: false }).waitFor();

  // The instance inherits a variable that is added to its object.
  const objectVariables = page.getByRole('region', { name: 'Object Variables' });
  // Relies on a new variable having the focus in its name field, so it must directly follow the
  // click on Add.
  const rename = async (name: string) => {
    await objectVariables.locator('input:focus').fill(name);
    await page.keyboard.press('Enter');
  };
  await objectVariables.getByRole('button', { name: 'Add', exact: true }).click();
  await rename('Grip');
  // A spot outside the instance drops the selection. The click after it selects the instance again
  // and brings back its panel in place of the object's.
  await page.mouse.click(...(await editor.locate(700, 100)));
  await page.mouse.click(...(await editor.locate(520, 310)));
  // The panel of the scene, which was shown before, has such a button too.
  await page
    .locator('#instance-properties-editor')
    .getByRole('button', { name: 'Open the full editor' })
    .click();
  // The name may be shown as plain text or as the value of an input, and either will do.
  await page
    .locator('#instance-variables-dialog')
    .getByText('Grip')
    .or(page.locator('#instance-variables-dialog input[value=Grip]'))
    .first()
    .waitFor();

  // The panel doesn't read an instance that was just deleted.
  await page.keyboard.press('Escape');
  // The closing dialog could still catch the next click, so wait until it has left the page.
  await page.waitForSelector('#instance-variables-dialog', { state: 'detached' });
  // Elsewhere on the instance, or it could be a double click.
  await page.mouse.click(...(await editor.locate(570, 320)));
  await page.keyboard.press('Delete');
  await page.waitForSelector('#scene-properties-editor');
  expect(errors).toEqual([]);
});

test('without a selection the panel edits the scene; for a group, all its members', async () => {
  const editor = await open([]);
  const { page } = editor;
  const save = async () => {
    await page.keyboard.press('Control+s');
    return editor.readSavedProject();
  };
  // The same steps serve the scene and the group, as both lists are regions told apart by their
  // title.
  const addVariable = async (region: string, name: string) => {
    const section = page.getByRole('region', { name: region });
    await section.getByRole('button', { name: 'Add', exact: true }).click();
    await section.locator('input:focus').fill(name);
    await page.keyboard.press('Enter');
  };

  await page.locator('#scene-properties-editor').getByRole('button', { name: 'Properties' }).click();
  // The first component exceeds the range of a colour and is expected to be saved as 255, while
  // the 2 stays as typed.
  await page.fill('#BackgroundColor', '300;2;3');
  await page.keyboard.press('Enter');
  await addVariable('Scene Variables', 'Wind');
  await expect
    .poll(async () => (await save()).layouts[0])
    .toMatchObject({
      r: 255,
      v: 2,
      variables: expect.arrayContaining([expect.objectContaining({ name: 'Wind' })]),
    });

  await page.click('#toolbar-open-object-groups-panel-button');
  await page.locator('#objects-groups-list').getByText('Walkers').click();
  await addVariable('Object Variables', 'Mood');
  // Bridge joins after Mood was added to the group, so finding Mood on it below shows that a new
  // member receives the group's variables.
  await page.selectOption('#add-object-to-group', 'Bridge');
  const getMoody = async () =>
    ((await save()).objects as { name: string; variables: { name: string }[] }[])
      .filter(({ variables }) => variables.some(({ name }) => name === 'Mood'))
      .map(({ name }) => name);
  // Sorting makes the comparison independent of the order of the objects in the project.
  await expect
    .poll(async () => (await getMoody()).sort())
    .toEqual(['Bridge', 'Frog', 'Ladybug', 'Mouse', 'Slime', 'Snail', 'Worm']);
});
