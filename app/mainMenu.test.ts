import { expect, test } from 'vitest';
import { buildPlaceholderMainMenu, registerMainMenu } from './mainMenu';
import { createTestProcess } from './testing/RecordingShell';

test('a click goes to the window whose menu came last: first its event, then its link', async () => {
  const main = createTestProcess();
  const { shell } = main;
  registerMainMenu(main);
  const [first, second] = [shell.windows.create(), shell.windows.create()];
  const recent = { fileIdentifier: '/games/demo.json' };
  const template = [
    {
      label: 'File',
      submenu: [
        {
          label: 'Open Recent',
          submenu: [{ label: 'demo', onClickSendEvent: 'main-menu-open-recent', eventArgs: recent }],
        },
        { label: 'Save', accelerator: 'CmdOrCtrl+S', onClickSendEvent: 'main-menu-save', eventArgs: '' },
        {
          label: 'News',
          onClickSendEvent: 'main-menu-open-about',
          onClickOpenLink: 'https://kelvaro.example',
        },
        { role: 'quit' },
      ],
    },
  ];
  await shell.sendFromPage(first, 'set-main-menu', template);
  await shell.sendFromPage(second, 'set-main-menu', template);

  const [openRecent, save, news, quit] = shell.menuItems?.[0]?.submenu ?? [];
  openRecent?.submenu?.[0]?.click?.();
  save?.click?.();
  news?.click?.();

  expect(save).toMatchObject({ label: 'Save', accelerator: 'CmdOrCtrl+S' });
  expect(quit).toEqual({ role: 'quit' });
  expect(first.sent).toEqual([]);
  expect(second.sent).toEqual([
    ['main-menu-open-recent', recent],
    ['main-menu-save'],
    ['main-menu-open-about'],
  ]);
  expect(shell.calls).toEqual(['openExternal https://kelvaro.example']);
});

test('the menu is that of the editor window in which the user works', async () => {
  const main = createTestProcess();
  const { shell } = main;
  const { releaseWindow } = registerMainMenu(main);
  const [first, second, preview] = [shell.windows.create(), shell.windows.create(), shell.windows.create()];
  const save = () => shell.menuItems?.[0]?.click?.();
  const template = [{ label: 'Save', onClickSendEvent: 'main-menu-save' }];
  for (const window of [first, second]) await shell.sendFromPage(window, 'set-main-menu', template);
  first.focus();
  save();
  // What happens in the other window meanwhile changes nothing, nor does a preview.
  await shell.sendFromPage(second, 'set-main-menu', template);
  preview.focus();
  save();
  expect([first.sent.length, second.sent.length]).toEqual([2, 0]);
  await releaseWindow?.(first.id);
  second.focus();
  save();
  expect([first.sent.length, second.sent.length]).toEqual([2, 1]);
});

test.each([
  ['linux', ['File', 'Edit', 'View', 'Window', 'Help'], 1],
  ['darwin', ['Kelvaro', 'File', 'Edit', 'View', 'Window', 'Help'], 4],
])('until then %s shows that the app is loading', (platform, labels, windowItems) => {
  const menu = buildPlaceholderMainMenu(platform);
  expect(menu.map(({ label }) => label)).toEqual(labels);
  expect(menu[0]?.submenu).toEqual([{ label: 'Kelvaro is loading...', enabled: false }]);
  expect(menu.find(({ role }) => role === 'window')?.submenu).toHaveLength(windowItems);
});
