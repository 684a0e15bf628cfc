// @vitest-environment happy-dom
import { expect, it } from 'vitest';
import { keepKeysInLists } from './keepKeysInLists';

it('lets what is around a select hear its keys, but not those of its open list', () => {
  keepKeysInLists(window);
  document.body.innerHTML = '<select><option>Base layer</option></select>';
  let heard = '';
  document.body.addEventListener('keydown', ({ key }) => {
    heard += key;
  });
  const press = (selector: string, key: string) =>
    document.querySelector(selector)!.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));
  press('option', 'Escape');
  press('select', 'Enter');
  expect(heard).toBe('Enter');
});
