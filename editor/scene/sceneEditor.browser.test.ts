import { shareProgram } from '@editor/app-desktop/testing/shareProgram';
import { expect, onTestFinished, test } from 'vitest';
import { openSceneEditor } from './testing/openSceneEditor';

const open = shareProgram(openSceneEditor);
let editor: Awaited<ReturnType<typeof open>>;

/** Its origin is its top left corner. */
const block = (x: number, y: number) => ({ name: 'Ground', x, y, customSize: true, width: 100, height: 50 });

async function expectSaved(scene: object): Promise<void> {
  await expect
    .poll(async () => {
      await editor.page.keyboard.press('Control+s');
      return editor.readSavedScene();
    })
    .toMatchObject(scene);
}

test('the mouse and the keyboard edit instances, and each undo takes back one gesture', async () => {
  editor = await open([block(400, 300), block(600, 300)]);
  const { mouse, keyboard } = editor.page;
  const drag = async (from: [number, number], to: [number, number], beforeRelease?: () => Promise<void>) => {
    await mouse.move(...(await editor.locate(...from)));
    await mouse.down();
    await mouse.move(...(await editor.locate(...to)), { steps: 3 });
    await beforeRelease?.();
    await mouse.up();
  };

  await drag([720, 370], [380, 280]);
  await drag([420, 320], [420, 420]);
  await drag([420, 420], [700, 200], () => keyboard.press('Escape'));
  // The handle at the bottom right.
  await drag([710, 460], [860, 510]);
  await expectSaved({
    instances: [
      { x: 400, y: 400, width: 150, height: 100 },
      { x: 700, y: 400, width: 150, height: 100 },
    ],
  });

  await mouse.click(...(await editor.locate(400, 100)));
  await keyboard.down('Control');
  await drag([450, 450], [450, 250]);
  await keyboard.up('Control');
  // The handle above it.
  await drag([475, 164], [600, 250]);
  await keyboard.press('Shift+ArrowRight');
  await expectSaved({ instances: [{ x: 405, y: 200, angle: 90 }, { x: 700 }, { x: 400, y: 400, angle: 0 }] });

  for (let step = 0; step < 4; step++) await keyboard.press('Control+z');
  await expectSaved({ instances: [block(400, 400), block(600, 400)] });

  await mouse.click(...(await editor.locate(450, 425)));
  // In an open list, keys aren't those of the canvas, even with the pointer there.
  const layers = editor.page.getByRole('combobox', { name: 'Layer' });
  await layers.press('Enter');
  await keyboard.press('Delete');
  // After a click on one that can't be chosen, no option has the focus.
  await layers.evaluate((select: HTMLSelectElement) => {
    select.options[0]!.disabled = true;
  });
  await editor.page.getByRole('option').first().click({ force: true });
  for (const key of ['Control+z', 'Escape']) await keyboard.press(key);
  await editor.page.locator('#instance-properties-editor #X').fill('444');
  await editor.page.locator('#toolbar-save-button').click();
  await expectSaved({ instances: [block(444, 400), block(600, 400)] });
  await keyboard.press('Control+z');
  await expectSaved({ instances: [block(400, 400), block(600, 400)] });
});

test('fingers edit, pinch and open the menu in a small window at 150%', async () => {
  editor = await open([block(600, 300)]);
  const { page } = editor;
  const session = await page.context().newCDPSession(page);
  onTestFinished(() => session.detach());
  await session.send('Emulation.setDeviceMetricsOverride', {
    width: 500,
    height: 800,
    deviceScaleFactor: 1.5,
    mobile: false,
  });
  await page.waitForSelector('#swipeable-drawer-container');
  await expect
    .poll(() => page.locator('#instances-editor-canvas canvas').first().getAttribute('width'))
    .toBe('750');
  type Point = [number, number];
  type Touch = [type: 'touchStart' | 'touchMove' | 'touchEnd', ...points: Point[]];
  /** Sends all before it waits: on a slow machine, a finger would else rest until the menu opens. */
  const touch = async (...touches: Touch[]) => {
    const [left, top] = await editor.locate(0, 0);
    await Promise.all(
      touches.map(([type, ...points]) =>
        session.send('Input.dispatchTouchEvent', {
          type,
          touchPoints: points.map(([x, y], id) => ({ x: left + x, y: top + y, id })),
        }),
      ),
    );
  };

  // The browser may still take that long between two of them: the menu only opens where it is meant to.
  await page.evaluate(() => {
    const start = window.setTimeout;
    const startOthers = (callback: () => void, delay?: number) =>
      start(callback, delay === 600 && !('canRest' in window) ? 1e9 : delay);
    Object.assign(window, { setTimeout: startOthers });
  });
  await touch(['touchStart', [650, 325]], ['touchMove', [650, 385]], ['touchEnd']);
  await page.evaluate('window.canRest = true');
  await touch(['touchStart', [650, 385]]);
  await page.getByRole('menuitem', { name: 'Duplicate' }).waitFor();
  await page.evaluate('delete window.canRest');
  await touch(['touchEnd']);
  await page.getByRole('menuitem', { name: 'Duplicate' }).click();

  // The second finger takes back what the first one has dragged.
  await touch(
    ['touchStart', [640, 390]],
    ['touchMove', [620, 390]],
    ['touchStart', [620, 390], [720, 390]],
    ['touchMove', [570, 390], [770, 390]],
    ['touchEnd'],
  );
  await expectSaved({
    instances: [block(600, 360), block(610, 370)],
    editorSettings: { zoomFactor: expect.closeTo(2) },
  });
});
