/*
 * Drives the scene editor through its page the way a user would, and judges the dialogs by what a
 * save writes to the project. Before a test runs, `beforeEach` opens an editor with one Ground
 * instance at 400, 300 and puts it in `editor`, which the helpers read at the time they are
 * called. The tests change an object, insert a new one and handle a group, and confirm or cancel
 * on the way. What must not change is checked as closely as what must.
 */
import { shareProgram } from '@editor/app-desktop/testing/shareProgram';
import { beforeEach, expect, test } from 'vitest';
import { openSceneEditor } from '../testing/openSceneEditor';

const open = shareProgram(openSceneEditor);
let editor: Awaited<ReturnType<typeof open>>;
beforeEach(async () => {
  editor = await open([{ name: 'Ground', x: 400, y: 300 }]);
});

/**
 * Of several buttons with the same exact name, the last in the document is clicked.
 * `cancelChanges` relies on this, as its dialog and its question both have a Cancel button.
 */
const click = (name: string) => editor.page.getByRole('button', { name, exact: true }).last().click();
const openTab = (name: string) => editor.page.getByRole('tab', { name, exact: true }).click();
const choose = (text: string) => editor.page.getByText(text, { exact: true }).last().click();
/**
 * Matches an object that has at least these properties, so that the tests need not list the
 * others.
 */
const named = (name: string, rest = {}) => expect.objectContaining({ name, ...rest });

/**
 * The first Cancel raises the question, and the second answers it. The wait between them matters:
 * before the question is there, the second click would hit the first button again. The last wait
 * keeps the next step from starting while the question is still in the page.
 */
async function cancelChanges(): Promise<void> {
  const question = editor.page.getByText('Cancel your changes?');
  await click('Cancel');
  await question.waitFor();
  await click('Cancel');
  await question.waitFor({ state: 'detached' });
}

/**
 * Saves again at each attempt, because a single save could come before the change has reached the
 * project. `read` is called after the key press and picks the part to compare, by default the
 * first scene.
 */
const expectSaved = (read = () => editor.readSavedProject().layouts[0]) =>
  expect.poll(async () => {
    await editor.page.keyboard.press('Control+s');
    return read();
  });

test('Cancel leaves no trace of the changes to an object, and Apply keeps them all', async () => {
  const { page } = editor;
  async function openObject(): Promise<void> {
    await page.mouse.dblclick(...(await editor.locate(440, 320)));
    await page.waitForSelector('#object-name');
  }
  async function changeObject(): Promise<void> {
    await openObject();
    await page.fill('#object-name', 'Water');
    await openTab('Behaviors');
    await click('Add a behavior');
    await choose('Draggable object');
    await openTab('Effects');
    await click('Add an effect');
    await choose('Glow');
    await openTab('Variables');
    await click('Add variable');
  }
  /** The instance shows that the save has happened. */
  async function moveAndSave(x: number) {
    await page.mouse.click(...(await editor.locate(440, 320)));
    await page.keyboard.press('ArrowRight');
    await expectSaved().toMatchObject({ instances: [{ x }] });
    // The position differs between two calls by design, so the instances are left out and the rest
    // of the scene can be compared with `toEqual`.
    return { ...editor.readSavedProject().layouts[0], instances: [] };
  }

  // The arrow key moves Ground by 1, from 400 to 401, and to 402 in the second call. A new
  // position each time is what tells a fresh save from the one before.
  const before = await moveAndSave(401);
  await changeObject();
  await cancelChanges();
  expect(await moveAndSave(402)).toEqual(before);

  await changeObject();
  await click('Apply');
  // The name was taken.
  await expectSaved().toMatchObject({
    instances: [{ name: 'Water2' }],
    objects: expect.arrayContaining([
      named('Water2', {
        behaviors: expect.arrayContaining([named('Platform'), named('Draggable')]),
        effects: [named('Glow')],
        variables: [named('Variable')],
      }),
    ]),
  });
});

test('a new object gets its first instance on Apply, and Cancel keeps the undo steps', async () => {
  const { page } = editor;
  async function insertObject(): Promise<void> {
    await page.mouse.click(...(await editor.locate(800, 500)), { button: 'right' });
    await choose('Insert new...');
    await choose('Text');
    await page.waitForSelector('#object-name');
  }
  // The new instance is expected exactly where the context menu was opened, at 800, 500. Ground is
  // at 401 because of the arrow key below, which gives the undo history a step from before the
  // dialog.
  const [ground, text] = [named('Ground', { x: 401 }), named('NewText', { x: 800, y: 500 })];
  await page.mouse.click(...(await editor.locate(440, 320)));
  await page.keyboard.press('ArrowRight');

  await insertObject();
  await click('Apply');
  await expectSaved().toMatchObject({ instances: [ground, text] });
  // One undo takes back the inserted instance and nothing more: Ground stays at 401.
  await page.keyboard.press('Control+z');
  await expectSaved().toMatchObject({ instances: [ground] });

  await insertObject();
  await click('Cancel');
  // After a cancelled insertion the same key undoes the move instead, back to 400. Had the dialog
  // left a step of its own or cleared the history, Ground would still be at 401.
  await page.keyboard.press('Control+z');
  await expectSaved().toMatchObject({ instances: [named('Ground', { x: 400 })] });
});

test('a group is created with a variable, duplicated, renamed, made global and deleted', async () => {
  const { page } = editor;
  const objects = ['Ground', 'Water'];
  await page.click('#toolbar-open-object-groups-panel-button');
  await page.click('#add-new-group-button');
  await page.fill('#group-name', 'Level parts');
  for (const name of objects) {
    await page.click('#group-object-selector');
    await page.getByRole('option', { name, exact: true }).click();
  }
  await click('Create');
  await click('Add variable');
  await click('Apply');
  // The space in the typed name is saved as an underscore. The variable that was added in the
  // group's dialog is looked for on both member objects, not on the group.
  await expectSaved().toMatchObject({
    objectsGroups: [{ name: 'Level_parts', objects }],
    objects: expect.arrayContaining(objects.map((name) => named(name, { variables: [named('Variable')] }))),
  });

  // Cancel brings the member back: the copy below has both.
  await page.getByText('Level_parts').dblclick();
  await click('remove');
  await page.getByText('of the same kind').waitFor();
  await cancelChanges();

  // The click selects the group, which the shortcut then duplicates. The copy's name is at once
  // open for editing, so the input in the list is the one to fill.
  await choose('Level_parts');
  await page.keyboard.press('Control+d');
  await page.locator('#objects-groups-list input').fill('Terrain');
  await page.keyboard.press('Enter');
  const list = page.locator('#objects-groups-list');
  // Dropping the copy on Walkers brings up the question that "Set as global" answers. The move is
  // sent in several steps, so that the list sees the pointer travel and not just arrive.
  await list.getByText('Terrain').dragTo(list.getByText('Walkers'), { steps: 5 });
  await click('Set as global');
  // Global groups are read from the project itself and not from its first scene, and Terrain is
  // expected to be the first of them.
  await expectSaved(() => editor.readSavedProject().objectsGroups[0]).toMatchObject({
    name: 'Terrain',
    objects,
  });

  await choose('Level_parts');
  await page.keyboard.press('Delete');
  await click('Confirm');
  // Deleting the group leaves the instance of its member in the scene. No group remains there,
  // since the copy has moved to the project.
  await expectSaved().toMatchObject({ objectsGroups: [], instances: [{ name: 'Ground' }] });
});
