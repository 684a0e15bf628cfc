import { expect, test } from 'vitest';
import { openGallery } from '../gallery/openGallery';

test('a decimal comma is typed and pasted into a number field as a point', async () => {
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
  await gallery.close();
});
