import {
  findAccessibilityProblems,
  accessibilityRules as rules,
} from '@foundation/testing/findAccessibilityProblems';
import { waitForAnimations } from '@foundation/testing/waitForAnimations';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { builtInThemes } from '../themes/builtInThemes';
import { type Gallery, openGallery } from './openGallery';

let gallery: Gallery;
beforeAll(async () => {
  gallery = await openGallery();
});
afterAll(() => gallery.close());

/** Accessibility violations in all widgets, and errors logged while rendering them. */
async function findProblems(theme: string, options: Parameters<typeof findAccessibilityProblems>[2]) {
  const page = await gallery.open({ theme, rows: 20 });
  const problems: string[] = [];
  page.on('console', (message) => {
    // Avatars come from a service that may be unreachable.
    const isProblem = message.type() === 'error' && !message.text().startsWith('Failed to load resource');
    if (isProblem) problems.push(message.text());
  });
  page.on('pageerror', (error) => problems.push(String(error)));
  problems.push(...(await findAccessibilityProblems(page, 'main', options)));
  await page.context().close();
  return problems;
}

test('every control has an accessible name and role', async () => {
  // The colours of every theme have their own test.
  const options = { rules: { ...rules, 'color-contrast': { enabled: false } } };
  expect(await findProblems('Vacuum', options)).toEqual([]);
});

test.each([...builtInThemes.keys()])('everything has enough contrast in %s', async (theme) => {
  expect(await findProblems(theme, { runOnly: ['color-contrast'] })).toEqual([]);
});

const press = (name: string) => (page: Page) =>
  page.getByRole('button', { name, exact: true }).first().click();

test.each<[what: string, section: string, open: (page: Page) => Promise<void>]>([
  ['a dialog', 'dialogs', press('Dialog')],
  ['a question', 'dialogs', press('Deletion')],
  ['a modal that loads', 'dialogs', press('LoaderModal')],
  ['a menu', 'lists', press('More choices')],
  ['a colour chooser', 'choices', press('Choose a color')],
  ['a list of suggestions', 'fields', (page) => page.getByRole('combobox', { name: 'Object' }).fill('')],
])('%s has names and roles, and can be read', async (_what, section, open) => {
  const page = await gallery.open({ section });
  await open(page);
  await page.locator('body > [role=presentation], :popover-open').waitFor();
  // What fades in is faint at first.
  await waitForAnimations(page);
  expect(await findAccessibilityProblems(page, 'body', { rules })).toEqual([]);
  await page.context().close();
});

test('a press in a frame closes a colour chooser', async () => {
  const page = await gallery.open({ section: 'choices' });
  await page.evaluate(() => {
    const frame = document.createElement('iframe');
    frame.style.cssText = 'position: fixed; right: 0; bottom: 0; width: 100px; height: 100px';
    document.body.append(frame);
  });
  await press('Choose a color')(page);
  await page.getByRole('slider', { name: 'Color' }).click();
  expect(await page.locator(':popover-open').count()).toBe(1);
  await page.locator('iframe').click();
  await expect.poll(() => page.locator(':popover-open').count()).toBe(0);
  await page.context().close();
});

test('after a color is chosen, a press on a field goes on with typing there', async () => {
  const page = await gallery.open({ section: 'fields' });
  const field = page.getByLabel('Background');
  const colorBefore = await field.inputValue();
  await press('Choose a color')(page);
  await page.getByRole('slider', { name: 'Color' }).click();
  await expect.poll(() => field.inputValue()).not.toBe(colorBefore);
  await field.click();
  await expect.poll(() => page.locator(':popover-open').count()).toBe(0);
  await page.keyboard.press('ControlOrMeta+A');
  await page.keyboard.type('1;2;3');
  expect(await field.inputValue()).toBe('1;2;3');
  await page.context().close();
});

test('a long option makes no field higher, and a small window shows its list beside the field', async () => {
  const page = await gallery.open({ section: 'compact-fields', viewport: { width: 400, height: 360 } });
  const field = page.getByRole('combobox', { name: 'Dimension' });
  const getHeight = () => field.evaluate(({ clientHeight }) => clientHeight);
  const height = await getHeight();
  await field.evaluate((select: HTMLSelectElement) => {
    select.options[0]!.text = 'Background with clouds, mountains and a river'.repeat(2);
  });
  expect(await getHeight()).toBe(height);

  await field.evaluate((select: HTMLSelectElement) => {
    for (let index = 0; index < 30; index++) select.add(new Option(`Layer ${index}`));
  });
  await field.click();
  const long = (await page.getByRole('option', { name: 'Background' }).boundingBox())!;
  expect(long.x + long.width).toBeLessThanOrEqual(400);
  await page.keyboard.press('End');
  const last = (await page.getByRole('option', { name: 'Layer 29' }).boundingBox())!;
  expect(last.y).toBeGreaterThan(0);
  expect(last.y + last.height).toBeLessThan((await field.boundingBox())!.y);
  await page.context().close();
});
