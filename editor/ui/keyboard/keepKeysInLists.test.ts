// @vitest-environment happy-dom
import { expect, it } from 'vitest';
import { keepKeysInLists } from './keepKeysInLists';

it('lets what is around a select hear its keys, but not those of its open list', () => {
  const dialog = document.body.appendChild(document.createElement('div'));
  dialog.innerHTML = '<select><option>Base layer</option></select>';
  let heard = '';
  dialog.addEventListener('keydown', ({ key }) => {
    heard += `${key} `;
  });
  const press = (selector: string, key: string) =>
    dialog.querySelector(selector)!.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));

  const undo = keepKeysInLists(window);
  press('option', 'Escape');
  press('select', 'Enter');
  undo();
  press('option', 'b');
  expect(heard).toBe('Enter b ');
});
