import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { eventTypes } from '@core/tables/eventTypes';
import { openDesktopEditor } from '@editor/app-desktop/testing/openDesktopEditor';
import { expect, onTestFinished, test } from 'vitest';

test('the keyboard leads from the diagnostic report and the global search to events, and moves them between sheets', async () => {
  const home = mkdtempSync(join(tmpdir(), 'kelvaro-sheets-'));
  const file = join(home, 'game.json');
  const action = { type: { value: 'SetNumberVariable' }, parameters: ['Score', '=', 'abs(-2)'] };
  const layouts = [
    { name: 'Title', events: [{ type: eventTypes.jsCode, inlineCode: '// Needle' }] },
    { name: 'Level', events: [{ type: eventTypes.standard, conditions: [], actions: [action] }] },
  ];
  const variables = [{ name: 'Score', type: 'number', value: 0 }];
  writeFileSync(file, JSON.stringify({ vnVersion: '5.0.0', variables, layouts }));
  const editor = await openDesktopEditor(home, file);
  onTestFinished(async () => {
    await editor.close();
    rmSync(home, { recursive: true, force: true });
  });
  const { page } = editor;
  const sheet = page.locator('#events-editor[data-active]');
  const countRows = () => sheet.locator('.event-row').count();
  const press = async (...keys: string[]) => {
    for (const key of keys) await page.keyboard.press(key);
  };

  await page.getByRole('tab', { name: /Events/ }).press('Enter');
  await sheet.waitFor();
  await press('F7');
  await page.getByText('scene: Level').press('Enter');
  await sheet.locator('.search-focus .instruction-invalid-parameter').waitFor();
  await sheet.locator(':focus').waitFor();

  await press('Control+f');
  await sheet.locator('input:focus').fill('abs');
  await page.getByPlaceholder('Text to replace in parameters').fill('Abs');
  await press('Enter', 'Escape');
  await expect.poll(() => sheet.locator('.instruction-invalid-parameter').count()).toBe(0);
  await sheet.locator('.events-scroller:focus').waitFor();
  await press('Control+a', 'Control+x');
  await expect.poll(countRows).toBe(0);

  await press('Control+Shift+F');
  await page.getByPlaceholder('Search in all event sheets...').fill('needle');
  await press('Enter');
  await page.getByRole('button', { name: 'JavaScript: // Needle' }).press('Enter');
  await sheet.locator('.search-focus .monaco-editor textarea').first().press('Escape');
  await sheet.locator('.event-row:focus').waitFor();
  await press('Space', 'Control+v');
  await sheet.getByText('Abs(-2)').waitFor();
  await press('Control+z');
  await expect.poll(countRows).toBe(1);
  await press('Control+y');
  await expect.poll(countRows).toBe(2);
});
