import { describe, expect, it, vi } from 'vitest';
import { getNativeMenuAccelerator, getShortcutDisplayName, getShortcutMetadataFromEvent } from './shortcuts';

const platform = vi.hoisted(() => ({ isMacLike: false }));
vi.mock('../window/platform', () => ({ isMacLike: () => platform.isMacLike }));

const press = (keyCode: number, ...modifiers: ('ctrlKey' | 'metaKey' | 'shiftKey' | 'altKey')[]) => ({
  keyCode,
  ctrlKey: modifiers.includes('ctrlKey'),
  metaKey: modifiers.includes('metaKey'),
  shiftKey: modifiers.includes('shiftKey'),
  altKey: modifiers.includes('altKey'),
});

describe('A shortcut', () => {
  it.each([
    ['CmdOrCtrl+Shift+KeyS', 'Ctrl + Shift + S', 'Cmd + Shift + S', 'CmdOrCtrl+Shift+S'],
    ['Alt+Digit1', 'Alt + 1', 'Alt + 1', 'Alt+1'],
    ['F4', 'F4', 'F4', 'F4'],
    ['CmdOrCtrl+NumpadAdd', 'Ctrl + Num+', 'Cmd + Num+', 'CmdOrCtrl+numadd'],
    ['Alt+Comma', 'Alt + ,', 'Alt + ,', 'Alt+Comma'],
    ['', '', '', ''],
  ])('"%s" is read as "%s", and on Apple systems as "%s"', (shortcut, elsewhere, onMac, inMenus) => {
    platform.isMacLike = false;
    expect(getShortcutDisplayName(shortcut)).toBe(elsewhere);
    platform.isMacLike = true;
    expect(getShortcutDisplayName(shortcut)).toBe(onMac);
    expect(getNativeMenuAccelerator(shortcut)).toBe(inMenus);
  });
});

it.each([
  [press(83, 'ctrlKey', 'shiftKey'), 'CmdOrCtrl+Shift+KeyS', true],
  [press(83, 'metaKey', 'altKey'), 'CmdOrCtrl+Alt+KeyS', true],
  [press(9, 'shiftKey'), 'Shift+Tab', false],
  [press(32, 'ctrlKey'), 'CmdOrCtrl+Space', true],
  [press(90, 'ctrlKey'), 'CmdOrCtrl+KeyZ', false],
  [press(17, 'ctrlKey'), 'CmdOrCtrl+', false],
  [{ ...press(0), code: 'KeyA' }, 'KeyA', true],
])('the key press %j is "%s", a shortcut: %s', (event, shortcutString, isValid) => {
  expect(getShortcutMetadataFromEvent(event)).toEqual({ shortcutString, isValid });
});
