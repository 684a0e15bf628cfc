// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import { takeFocus } from './takeFocus';

// Arrow keys move between tabs, so a tab reached by keyboard must keep the focus.
it.each([
  ['the keyboard', true],
  ['the mouse', false],
])('leaves the focus to a tab that was reached with %s: %s', (_, isByKeyboard) => {
  document.body.innerHTML =
    '<div class="main-frame"><button role="tab"></button><div role="tabpanel"></div></div>';
  const [tab, panel] = [...document.querySelectorAll<HTMLElement>('[role]')];
  // `takeFocus` asks the active element how it was reached, so the tab has to be focused first.
  tab!.focus();
  // happy-dom doesn't know how the focus came.
  vi.spyOn(tab!, 'matches').mockReturnValue(isByKeyboard);
  const focus = vi.fn();
  takeFocus(panel!, focus);
  expect(focus).toHaveBeenCalledTimes(isByKeyboard ? 0 : 1);
});
