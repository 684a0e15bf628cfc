// @vitest-environment happy-dom
import { beforeEach, expect, it } from 'vitest';
import { ignoreStrayClicks } from './strayClicks';

const area = document.body.appendChild(document.createElement('div'));
ignoreStrayClicks(area);
let pressed: string[];
beforeEach(() => {
  pressed = [];
});

/** Clicks where the first button is, as often as a browser counts it as one sequence. */
function click(times: number): void {
  for (let detail = 1; detail <= times; detail++)
    area.firstElementChild!.dispatchEvent(new MouseEvent('click', { bubbles: true, detail }));
}

function show(label: string, onPress = () => {}): HTMLElement {
  const button = document.createElement('button');
  button.textContent = label;
  button.onclick = () => {
    pressed.push(button.textContent!);
    onPress();
  };
  area.replaceChildren(button);
  return button;
}

it('presses a button as often as it is clicked', () => {
  show('+');
  click(4);
  expect(pressed).toHaveLength(4);
});

it('keeps the rest of a double click from the next button, and from one that has got another meaning', () => {
  show('New lobby', () => show('Start'));
  click(3);
  expect(pressed).toEqual(['New lobby']);
  click(1);
  expect(pressed).toEqual(['New lobby', 'Start']);

  const button = show('Send', () => {
    button.textContent = 'Stop';
  });
  click(2);
  expect(pressed.slice(2)).toEqual(['Send']);
  click(1);
  expect(pressed.slice(2)).toEqual(['Send', 'Stop']);
});

it('presses nothing new while Enter is held down', () => {
  const press = (repeat: boolean) => {
    const event = new KeyboardEvent('keydown', { key: 'Enter', repeat, bubbles: true, cancelable: true });
    area.firstElementChild!.dispatchEvent(event);
    return !event.defaultPrevented;
  };
  show('Add');
  expect([press(false), press(true)]).toEqual([true, true]);
  show('Delete');
  expect([press(true), press(false)]).toEqual([false, true]);
});
