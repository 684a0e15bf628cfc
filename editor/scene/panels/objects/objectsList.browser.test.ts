/*
 * Follows one text object through the real user interface, from its creation to its deletion, and
 * checks the result in the saved project. Each test gets a fresh editor with an empty scene. The
 * steps rely on focus and selection left by the previous ones, so their order matters.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { openSceneEditor } from '../../testing/openSceneEditor';

let editor: Awaited<ReturnType<typeof openSceneEditor>>;
beforeEach(async () => {
  editor = await openSceneEditor([]);
});
afterEach(() => editor.close());

/**
 * Each attempt saves again before it reads the first layout, so a change that lands late is picked
 * up by a later attempt.
 */
const expectSavedScene = () =>
  expect.poll(async () => {
    await editor.page.keyboard.press('Control+s');
    return editor.readSavedProject().layouts[0];
  });

test('an object is created, dropped on the canvas, renamed, put in a folder and deleted', async () => {
  const { page } = editor;
  const list = page.locator('#objects-list');
  const rename = async (name: string) => {
    await list.locator('input').fill(name);
    await page.keyboard.press('Enter');
  };
  await page.click('#add-new-object-button');
  await page.click('#object-item-TextObject--Text');
  await page.getByRole('button', { name: 'Apply' }).click();

  await list.locator('[data-object-name="NewText"]').hover();
  await page.mouse.down();
  // The intermediate moves make it a drag with several mouse events rather than one jump.
  await page.mouse.move(...(await editor.locate(600, 300)), { steps: 5 });
  await page.mouse.up();
  await page.locator('#instance-properties-editor').waitFor();
  await list.getByText('NewText').click();
  await page.keyboard.press('F2');
  await rename('Top score');
  // The new folder is already being renamed when it appears, so no F2 is needed here. The object's
  // name is saved as "Top_score", with the space replaced.
  await page.keyboard.press('Control+g');
  await rename('Texts');
  await expectSavedScene().toMatchObject({
    instances: [{ name: 'Top_score', x: 600, y: 300 }],
    objectsFolderStructure: {
      children: expect.arrayContaining([{ folderName: 'Texts', children: [{ objectName: 'Top_score' }] }]),
    },
  });

  await page.keyboard.press('Delete');
  await page.getByRole('button', { name: 'Confirm' }).click();
  // An empty array matches only an empty array, so this shows that the instance on the canvas went
  // with its object.
  await expectSavedScene().toMatchObject({ instances: [] });
});
