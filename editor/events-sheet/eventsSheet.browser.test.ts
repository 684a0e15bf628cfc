import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { openDesktopEditor } from '@editor/app-desktop/testing/openDesktopEditor';
import { expect, onTestFinished, test } from 'vitest';

test('events are written with the keyboard alone, and those of a missing extension are saved unchanged', async () => {
  const home = mkdtempSync(join(tmpdir(), 'kelvaro-sheet-'));
  const file = join(home, 'game.json');
  const unknown = { type: 'Gone::Event', settings: { speed: 3 } };
  writeFileSync(
    file,
    JSON.stringify({ vnVersion: '5.0.0', layouts: [{ name: 'Scene', events: [unknown] }] }),
  );
  const editor = await openDesktopEditor(home, file);
  onTestFinished(async () => {
    await editor.close();
    rmSync(home, { recursive: true, force: true });
  });
  const { page } = editor;
  const press = async (...keys: string[]) => {
    for (const key of keys) await page.keyboard.press(key);
  };
  const waitForFocus = (selector: string) => page.locator(`${selector}:focus`).waitFor();

  await page.getByRole('tab', { name: /Events/ }).click();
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
