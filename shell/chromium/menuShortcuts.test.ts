import { expect, test } from 'vitest';
import { listMenuShortcuts, parseAccelerator } from './menuShortcuts';

const none = { ctrl: false, meta: false, alt: false, shift: false };

test.each([
  ['CmdOrCtrl+S', 'linux', { ...none, keyCode: 83, ctrl: true }],
  ['CmdOrCtrl+Shift+S', 'darwin', { ...none, keyCode: 83, meta: true, shift: true }],
  ['Alt+F4', 'win32', { ...none, keyCode: 115, alt: true }],
  ['Shift+num1', 'linux', { ...none, keyCode: 97, shift: true }],
  ['CmdOrCtrl+Plus', 'linux', { ...none, keyCode: 187, ctrl: true }],
  ['Delete', 'linux', { ...none, keyCode: 46 }],
  ['CmdOrCtrl+Nonsense', 'linux', null],
])('%s on %s', (accelerator, platform, shortcut) => {
  expect(parseAccelerator(accelerator, platform)).toEqual(shortcut);
});

test('only items that do something have a shortcut, and greyed ones come last', () => {
  const click = () => {};
  const save = { label: 'Save', accelerator: 'CmdOrCtrl+S', click };
  const greyed = { label: 'Export', accelerator: 'CmdOrCtrl+E', click, enabled: false };
  const menu = [
    {
      label: 'File',
      submenu: [
        greyed,
        save,
        { role: 'copy', accelerator: 'CmdOrCtrl+C' },
        { label: 'Recent', submenu: [{ label: 'demo', click }] },
        { role: 'quit' },
      ],
    },
  ];
  expect(listMenuShortcuts(menu, 'linux').map(({ item }) => item)).toEqual([save, { role: 'quit' }, greyed]);
});
