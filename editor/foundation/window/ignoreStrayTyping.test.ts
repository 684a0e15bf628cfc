// @vitest-environment happy-dom
import { expect, it } from 'vitest';
import { ignoreStrayTyping } from './ignoreStrayTyping';

it('drops what is typed after its field has gone, until the user pauses, clicks or has ended the text', () => {
  ignoreStrayTyping(window);
  const field = document.createElement('input');
  const sheet = document.body.appendChild(document.createElement('button'));
  let now = 0;
  let shortcuts = '';
  sheet.addEventListener('keydown', ({ key }) => {
    shortcuts += key;
  });
  const dispatch = (event: Event) => {
    Object.defineProperty(event, 'timeStamp', { value: now });
    document.activeElement!.dispatchEvent(event);
  };
  const press = (keys: string) => {
    const ctrlKey = keys.startsWith('Control+');
    const key = keys.replace('Control+', '');
    now += 300;
    dispatch(new KeyboardEvent('keydown', { key, bubbles: true, ctrlKey }));
    if (document.activeElement === field && keys.length === 1)
      dispatch(new InputEvent('beforeinput', { inputType: 'insertText', bubbles: true }));
  };
  const typeAndLoseField = (...keys: string[]) => {
    document.body.append(field);
    field.focus();
    for (const key of keys) press(key);
    field.remove();
    sheet.focus();
    shortcuts = '';
  };

  typeAndLoseField('a', 'Shift');
  for (const key of ['B', 'c', ' ', 'd']) press(key);
  expect(shortcuts).toBe('');
  press('Control+s');
  now += 1000;
  press('e');
  expect(shortcuts).toBe('se');

  typeAndLoseField('a');
  dispatch(new Event('pointerdown', { bubbles: true }));
  press('b');
  expect(shortcuts).toBe('b');

  for (const end of ['Enter', 'Control+w']) {
    typeAndLoseField('a', end);
    press('b');
    expect(shortcuts).toBe('b');
  }
});
