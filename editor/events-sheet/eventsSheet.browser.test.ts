import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { eventTypes } from '@core/tables/eventTypes';
import { openDesktopEditor } from '@editor/app-desktop/testing/openDesktopEditor';
import { expect, onTestFinished, test } from 'vitest';

async function openSheet(events: object[], ...variables: object[]) {
  const home = mkdtempSync(join(tmpdir(), 'kelvaro-sheet-'));
  const file = join(home, 'game.json');
  writeFileSync(
    file,
    JSON.stringify({ vnVersion: '5.0.0', layouts: [{ name: 'Scene', events, variables }] }),
  );
  const editor = await openDesktopEditor(home, file);
  onTestFinished(async () => {
    await editor.close();
    rmSync(home, { recursive: true, force: true });
  });
  const session = await editor.page.context().newCDPSession(editor.page);
  await session.send('Emulation.setTouchEmulationEnabled', { enabled: true });
  await editor.page.getByRole('tab', { name: /Events/ }).click();
  return { file, page: editor.page, session };
}

test('events are written with the keyboard alone, and those of a missing extension are saved unchanged', async () => {
  const unknown = { type: 'Gone::Event', settings: { speed: 3 } };
  const { file, page } = await openSheet([unknown]);
  const press = async (...keys: string[]) => {
    for (const key of keys) await page.keyboard.press(key);
  };
  const waitForFocus = (selector: string) => page.locator(`${selector}:focus`).waitFor();

  await page.getByText('Unknown event of type Gone::Event').waitFor();
  await press('Shift+A', 'Tab', 'Enter');
  await waitForFocus('#search-bar');
  await page.keyboard.type('beginning of the scene');
  await page.getByRole('dialog').getByText('At the beginning of the scene').first().waitFor();
  await press('Enter');
  await page.locator('.MuiDialog-root:focus-within', { hasText: 'There is nothing to configure.' }).waitFor();
  await press('Control+Enter');
  await waitForFocus('#add-condition-button');
  await press('Shift+Tab', 'Space', 'j', 'Shift+D', 'Shift+W');
  await waitForFocus('input');
  await page.keyboard.type('Repeat');
  await press('Enter');
  await waitForFocus('[data-row-index="3"] .event-row');
  await press('Tab', 'Enter');
  await waitForFocus('#inline-popover textarea');
  await page.keyboard.type('12');
  await press('Control+S');
  await expect.poll(() => readFileSync(file, 'utf8')).toMatch(/"repeatExpression": ?"12"/);
  await press('Enter', 'Shift+Tab', 'Space', 'Alt+ArrowRight', 'Shift+C');
  await waitForFocus('#comment-title');
  await page.keyboard.type('Twelve times');
  await press('Escape');
  await page.getByRole('button', { name: /^Save/ }).first().press('Enter');

  await expect
    .poll(() => JSON.parse(readFileSync(file, 'utf8')).layouts[0].events)
    .toMatchObject([
      unknown,
      {
        conditions: [{ type: { inverted: true } }],
        events: [{ conditions: [] }, { comment: 'Twelve times' }, { repeatExpression: '12' }],
      },
    ]);
});

test('a wheel or finger scrolls past a code event, and an event can be dragged from one end of a long sheet to the other', async () => {
  const standard = (name: string) => ({
    type: eventTypes.standard,
    actions: [{ type: { value: `Gone::${name}` } }, { type: { value: 'Gone::More' } }],
  });
  const { page, session } = await openSheet([
    standard('First'),
    { type: eventTypes.jsCode, inlineCode: '// A line\n'.repeat(50) },
    ...Array.from({ length: 60 }, () => standard('Other')),
  ]);
  const scroller = page.locator('.events-scroller');
  const getTop = () => scroller.evaluate(({ scrollTop }) => scrollTop);
  const getHiddenHeight = () =>
    scroller.evaluate(({ scrollTop, clientHeight, scrollHeight }) => scrollHeight - clientHeight - scrollTop);

  await page.locator('.code-area .view-line').first().hover();
  await page.mouse.wheel(0, 50);
  await expect.poll(getTop).toBeGreaterThan(0);
  await page.mouse.wheel(0, -50);
  await expect.poll(getTop).toBe(0);

  const code = (await page.locator('.code-area').boundingBox())!;
  for (const [type, distance] of [
    ['touchStart', 0],
    ['touchMove', 30],
    ['touchMove', 80],
  ] as const)
    await session.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: [{ x: code.x + 200, y: code.y + 100 - distance }],
    });
  // A finger that rests before it is lifted doesn't leave the sheet scrolling.
  await page.waitForTimeout(200);
  await session.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  await expect.poll(getTop).toBeGreaterThan(0);
  await page.mouse.wheel(0, -500);
  await expect.poll(getTop).toBe(0);

  await page.locator('[data-row-index="0"] .move-handle').hover();
  await page.mouse.down();
  const { x, y, height } = (await scroller.boundingBox())!;
  await page.mouse.move(x + 200, y + height - 5, { steps: 5 });
  await expect.poll(getHiddenHeight).toBeLessThan(1);
  await page.mouse.up();
  const dropped = page.locator('[data-row-index="61"]', { hasText: 'First' });
  await dropped.waitFor();
  await page.keyboard.press('Delete');
  await dropped.waitFor({ state: 'detached' });
});

test('after clicks on the toolbar, the project manager and the search panel, keys do what they are meant for', async () => {
  const { file, page } = await openSheet([
    {
      type: eventTypes.repeat,
      repeatExpression: '1',
      conditions: [],
      actions: [{ type: { value: 'SetNumberVariable' }, parameters: ['Coins', '+', '1'] }],
    },
    { type: eventTypes.comment, comment: 'Old' },
  ]);
  const { keyboard } = page;
  const expectSaved = async (repeatExpression: string, comment: string) => {
    await page.locator('#toolbar-save-button').click();
    await expect
      .poll(() => JSON.parse(readFileSync(file, 'utf8')).layouts[0].events)
      .toMatchObject([{ repeatExpression }, { comment }]);
  };

  await page.getByText('Repeat').locator('[tabindex="0"]').click();
  await page.locator('#inline-popover textarea:focus').fill('12');
  await expectSaved('12', 'Old');
  await page.getByText('Old').click();
  await page.locator('#comment-title:focus').fill('New');
  await expectSaved('12', 'New');
  await keyboard.press('Control+z');
  await page.getByText('Old').waitFor();
  await page.locator('#main-toolbar-project-manager-button').click();
  await page.locator('#project-manager-drawer-close').click();
  await page.getByRole('tab', { name: /Events/ }).click();
  await keyboard.press('Control+z');
  await expectSaved('1', 'Old');

  await page.getByText('Old').click();
  for (const key of ['Escape', 'Space', 'Control+f']) await keyboard.press(key);
  const searchField = page.locator('#events-editor input:focus');
  await searchField.waitFor();
  const tab = page.getByRole('tab', { name: 'Search in event sentences' });
  await tab.click();
  await tab.click();
  await keyboard.type('d');
  await expect.poll(() => searchField.inputValue()).toBe('d');
  await searchField.fill('coins: add 1');
  await keyboard.press('Enter');
  await page.getByText('1 results').waitFor();
  await tab.focus();
  // Any other edit would leave nothing to redo.
  for (const key of ['d', 'Control+a', 'Delete', 'Control+y', 'Control+y']) await keyboard.press(key);
  await expectSaved('12', 'New');
});

test('a variable that is renamed from a dialog or a popover keeps its new name when that is closed', async () => {
  const { page } = await openSheet(
    [
      {
        type: eventTypes.forEachChildVariable,
        iterableVariable: 'Box',
        variables: [{ name: 'Lives', type: 'number', value: 3 }],
        actions: [{ type: { value: 'SetNumberVariable' }, parameters: ['Score', '+', 'Score * 2'] }],
      },
    ],
    { name: 'Score', type: 'number', value: 1 },
    { name: 'Box', type: 'array', children: [] },
  );
  const rename = async (name: string, newName: string) => {
    await page.locator(`[data-node-id="${name}"] input`).first().fill(newName);
    await page.locator('#apply-button').click();
    await page.locator('#apply-button').waitFor({ state: 'detached' });
  };

  await page.getByText('Change the variable').dblclick({ position: { x: 3, y: 3 } });
  await page.getByRole('button', { name: 'Edit variables...' }).click();
  await rename('Score', 'Points');
  await page.locator('#ok-button').click();
  await page.getByText('Change the variable Points: add Points * 2').waitFor();

  await page.getByRole('button', { name: 'Box' }).click();
  await page.getByText('Edit variables...').click();
  await rename('Box', 'Crate');
  await page.locator('#inline-popover').getByRole('textbox').press('Escape');
  await page.locator('#inline-popover').waitFor({ state: 'detached' });
  await page.getByText('For every child in Crate').waitFor();

  await page.getByText('Lives').dblclick();
  await rename('Lives', 'Tries');
  await page.getByText('Tries').waitFor();
  // What was clicked is gone, but the keys still reach the sheet.
  await page.keyboard.press('Control+Z');
  await page.getByText('Lives').waitFor();
});
