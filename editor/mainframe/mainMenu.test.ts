// @vitest-environment happy-dom
import type { MenuItemTemplate as DeclarativeMenuItem } from '@app/channels';
import { createCoreLibrary } from '@core/initialize';
import { i18n } from '@foundation/i18n';
import { ProductConfig } from '@foundation/ProductConfig';
import { beforeEach, expect, it, vi } from 'vitest';
import type { BuildMainMenuProps } from './BuildMainMenuProps';
import { adaptFromDeclarativeTemplate, buildMainMenuDeclarativeTemplate } from './mainMenu';
import { makeTestFrame } from './project/testing/makeTestFrame';
import { runMainMenuEvent } from './providers/mainMenuEvents';

const system = vi.hoisted(() => ({ isDesktop: true, isMac: false }));
vi.mock('@foundation/optionalRequire', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  get isDesktop() {
    return system.isDesktop;
  },
}));
vi.mock('@foundation/window/platform', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  isMacLike: () => system.isMac,
}));

const recentFile = { fileMetadata: { fileIdentifier: '/games/sea.json' }, storageProviderName: 'LocalFile' };
const build = (props: Partial<BuildMainMenuProps> = {}) =>
  buildMainMenuDeclarativeTemplate({
    i18n,
    project: null,
    canSaveProjectAs: false,
    recentProjectFiles: [recentFile],
    userShortcutMap: { SAVE_PROJECT: '', OPEN_PROJECT: 'CmdOrCtrl+KeyO' },
    isApplicationTopLevelMenu: true,
    hideAskAi: true,
    ...props,
  });
const labels = (items: DeclarativeMenuItem[] = []) => items.map(({ label, type }) => label ?? type);
const find = <Item extends { label?: string; submenu?: Item[] }>(items: Item[], label: string): Item =>
  items.flatMap((item) => [item, ...(item.submenu ?? [])]).find((item) => item.label === label)!;

beforeEach(() => Object.assign(system, { isDesktop: true, isMac: false }));

it.each([
  ['the application', {}, {}, ['File', 'Edit', 'View', 'Window', 'Help']],
  ['a Mac', { isMac: true }, {}, ['Kelvaro', 'File', 'Edit', 'View', 'Window', 'Help']],
  ['the drawer', {}, { isApplicationTopLevelMenu: false }, ['File', 'Help']],
  ['a browser', { isDesktop: false }, { isApplicationTopLevelMenu: false }, ['File', 'Help']],
])('has the menus that %s needs', (_, platform, props, expected) => {
  Object.assign(system, platform);
  expect(labels(build(props))).toEqual(expected);
});

it('offers what is possible, with the shortcuts of the user', () => {
  globalThis.vn = createCoreLibrary();
  expect(find(build(), 'Save')).toMatchObject({ enabled: false, accelerator: '' });
  expect(find(build(), 'Open...')).toMatchObject({ accelerator: 'CmdOrCtrl+O' });
  expect(find(build({ project: new vn.Project() }), 'Save')).toMatchObject({ enabled: true });
  expect(labels(find(build({ recentProjectFiles: [] }), 'Open Recent').submenu)).toEqual([
    'No recent project',
  ]);
});

it('leads to the community that the build names, where users have accounts', () => {
  ProductConfig.communityUrls.forum = 'https://forum.example.org';
  expect(labels(find(build(), 'Help').submenu)).toEqual(['About Kelvaro']);
  ProductConfig.servicesUrl = 'https://services.example.org';
  expect(find(build(), 'Help').submenu).toMatchObject([
    { label: 'Community forum', onClickOpenLink: 'https://forum.example.org' },
    { type: 'separator' },
    { label: 'About Kelvaro' },
  ]);
  ProductConfig.servicesUrl = '';
});

it("sends an item's event, wherever the menu is shown, which runs its command after what is being typed", () => {
  const { frame, edit } = makeTestFrame([]);
  const runEvent = vi.fn();
  const menu = adaptFromDeclarativeTemplate(build(), runEvent);
  find(menu, 'Create a game').click?.();
  find(menu, 'Open Recent').submenu?.[0]?.click?.();
  expect(runEvent.mock.calls).toEqual([
    ['main-menu-create-project', undefined],
    ['main-menu-open-recent', recentFile],
  ]);

  const field = document.body.appendChild(document.createElement('input'));
  field.addEventListener('focusout', edit);
  field.addEventListener('focusin', () => field.select());
  field.focus();
  field.value = 'Pla';
  field.setSelectionRange(3, 3);
  // Without a project: the desktop may still show the menu of a moment ago.
  runMainMenuEvent(frame, 'main-menu-save-as');
  expect(frame.store.getState().openedDialog).toBeNull();
  runMainMenuEvent(frame, 'main-menu-create-project');
  expect(frame.store.getState().openedDialog).toEqual({ name: 'new project' });
  expect(frame.getServices().unsavedChanges.hasUnsavedChanges).toBe(true);
  expect([document.activeElement, field.selectionStart]).toEqual([field, 3]);
});
