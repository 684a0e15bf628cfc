/*
 * Opens the sprite dialog by a double click on a Plant instance, edits it and then reads the saved
 * project. The first test edits points and collision masks on one frame and compares it with a
 * frame of another animation. The second removes an animation and checks that the instance's
 * animation number follows. Both save repeatedly until the result appears, because a save can come
 * before the change.
 */
import { shareProgram } from '@editor/app-desktop/testing/shareProgram';
import { expect, test } from 'vitest';
import { openSceneEditor } from '../testing/openSceneEditor';

const open = shareProgram(openSceneEditor);

test('a point and a mask that are dragged or typed on one frame of a sprite reach all its frames', async () => {
  const editor = await open([{ name: 'Plant', x: 400, y: 300, customSize: true, width: 200, height: 200 }]);
  const { page } = editor;
  const click = (name: string) => page.getByRole('button', { name, exact: true }).last().click();
  // Drags the last handle, which is the one just added. The target is measured from the corner of
  // the handle's box, while the drag starts where `hover` left the pointer.
  async function dragHandleRight(): Promise<void> {
    const handle = page.locator('circle[data-handle]').last();
    await handle.hover();
    const { x, y } = (await handle.boundingBox())!;
    await page.mouse.down();
    await page.mouse.move(x + 70, y + 7);
    await page.mouse.up();
  }

  await page.mouse.dblclick(...(await editor.locate(405, 302)));
  await click('Edit points');
  await click('Add a point');
  await dragHandleRight();
  await click('Apply');
  await click('Edit collision masks');
  await click('Use a custom collision mask');
  await click('Add a vertex');
  await dragHandleRight();
  const firstX = page.getByLabel('X', { exact: true }).first();
  await firstX.selectText();
  await page.keyboard.type('18');
  // Checked before Apply, so that a field that rewrites its text during typing fails here and not
  // later in the saved mask.
  expect(await firstX.inputValue()).toBe('18');
  await click('Apply');
  // The first Apply confirms the masks, and the second the sprite dialog that they were opened
  // from.
  await click('Apply');

  const readPlant = () =>
    editor.readSavedProject().layouts[0].objects.find(({ name }: { name: string }) => name === 'Plant');
  await expect
    .poll(async () => {
      await page.keyboard.press('Control+s');
      return readPlant().adaptCollisionMaskAutomatically;
    })
    .toBe(false);
  // The first frame of each of the first two animations: the edits were made on one, and the other
  // must have received them.
  const [edited, other] = [0, 1].map((index) => readPlant().animations[index].directions[0].sprites[0]);
  expect(edited.points[0].x).toBeGreaterThan(0);
  // One vertex was added, so the custom mask started with four.
  expect(edited.customCollisionMask[0]).toHaveLength(5);
  expect(edited.customCollisionMask[0][0].x).toBe(18);
  // Apart from the image, the whole frame must be equal, which covers the points and the mask
  // together.
  expect(other).toEqual({ ...edited, image: other.image });
});

test('instances show the same animation after another one was deleted', async () => {
  const startingWith = (value: number) => [{ name: 'animation', value }];
  const editor = await open([{ name: 'Plant', x: 400, y: 300, numberProperties: startingWith(1) }]);
  const { page } = editor;
  await page.mouse.dblclick(...(await editor.locate(405, 302)));
  // The instance shows animation 1, and the one before it is removed. The same animation is then
  // number 0, which is what the instance must have saved.
  await page.getByRole('button', { name: 'Remove the animation' }).first().click();
  await page.getByRole('button', { name: 'Remove', exact: true }).click();
  await page.getByRole('button', { name: 'Apply', exact: true }).click();
  await expect
    .poll(async () => {
      await page.keyboard.press('Control+s');
      return editor.readSavedScene().instances[0]!['numberProperties'];
    })
    .toEqual(startingWith(0));
});
