/** The dialogs of the project manager, in the real app. */
import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { openStarterGame } from './testing/openStarterGame';

test('variables and icons made by keyboard and mouse are saved with the game', async () => {
  const { editor, home } = await openStarterGame();
  const { page } = editor;
  await page.click('#main-toolbar-project-manager-button');

  /** Types into the fields of a new row, from its name on. A type is chosen by its first letter. */
  const addRow = async (button: string, ...texts: string[]) => {
    await page.getByRole('button', { name: button }).click();
    for (const text of texts) {
      await page.keyboard.type(text);
      await page.keyboard.press('Tab');
    }
  };
  await page.getByText('Global variables', { exact: true }).click();
  await addRow('Add variable', 'Player', 'S');
  await addRow('Add child', 'Alive', 'B');
  await addRow('Add variable', 'Speed', 'N', '12.5');
  await page.locator('[data-node-id="Speed"] .handle').hover();
  await page.mouse.down();
  for (const x of [100, 110, 120])
    await page.locator('[data-node-id="Player$.$Alive"]').hover({ position: { x, y: 20 } });
  await page.mouse.up();
  expect(await page.title()).not.toContain('*');
  await page.click('#apply-button');
  await expect.poll(() => page.title()).toContain('*');

  await page.getByText('Properties & Icons').click();
  await page.getByRole('tab', { name: 'Icons' }).click();
  await page.setInputFiles(
    '#project-properties-dialog input[type=file]',
    'app/www/templates/cloud-hopper/preview.png',
  );
  await expect
    .poll(() => page.getByLabel('Desktop icon (512x512 px)').inputValue())
    .toBe('desktop-icon-512.png');
  await page.click('#apply-button');
  await page.waitForSelector('#project-properties-dialog', { state: 'detached' });
  await page.keyboard.press('Control+S');
  await page.getByText('Project properly saved').waitFor();

  const folder = join(home, 'Documents', 'Kelvaro projects', 'My project');
  const { variables, properties } = JSON.parse(readFileSync(join(folder, 'Moon.json'), 'utf8'));
  expect(variables.at(-1)).toMatchObject({
    name: 'Player',
    children: [
      { name: 'Alive', type: 'boolean' },
      { name: 'Speed', value: 12.5 },
    ],
  });
  expect(properties.platformSpecificAssets['desktop-icon-512']).toBe('desktop-icon-512.png');
  expect(existsSync(join(folder, 'assets', 'desktop-icon-512.png'))).toBe(true);
});
