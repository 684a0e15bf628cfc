import { expect, test } from 'vitest';
import { openGallery } from '../gallery/openGallery';

test('a number field takes decimal commas and sums', async () => {
  const gallery = await openGallery();
  const page = await gallery.open({ section: 'fields' });
  const alpha = page.getByLabel('Alpha').first();
  await alpha.fill('');
  await alpha.pressSequentially('0,25');
  expect(await alpha.inputValue()).toBe('0.25');
  await alpha.selectText();
  await page.keyboard.insertText('0,5');
  expect(await alpha.inputValue()).toBe('0.5');
  await alpha.selectText();
  await page.keyboard.insertText('1,000');
  expect(await alpha.inputValue()).toBe('1000');

  // A sum becomes its result when the field is left; what is no number changes nothing.
  for (const [typed, result] of [
    ['0.1*(2+2)', '0.4'],
    ['0.4x', '0.4'],
    ['max(0,1)', '1'],
  ] as const) {
    await alpha.selectText();
    await alpha.pressSequentially(typed);
    await page.keyboard.press('Tab');
    expect(await alpha.inputValue()).toBe(result);
  }
  await alpha.press('ArrowDown');
  expect(await alpha.inputValue()).toBe('0.9');
  await gallery.close();
});
