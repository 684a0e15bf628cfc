import type { MenuItemTemplate as DeclarativeMenuItem } from '@app/channels';
import { t } from '@foundation/i18n';
import { isDesktop } from '@foundation/optionalRequire';
import { ProductConfig } from '@foundation/ProductConfig';
import type { CommandName } from '@foundation/preferences/CommandName';
import { getNativeMenuAccelerator } from '@foundation/preferences/shortcuts';
import { hasService } from '@foundation/services/serviceUrls';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { isMacLike } from '@foundation/window/platform';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import type { BuildMainMenuProps } from './BuildMainMenuProps';
import { type MainMenuCallbacks, type MainMenuEvent, mainMenuCallbackNames } from './MainMenuCallbacks';

const { productName, docsUrl, websiteUrl } = ProductConfig;
const separator: DeclarativeMenuItem = { type: 'separator' };

const item = (
  label: string,
  onClickSendEvent: MainMenuEvent,
  options: DeclarativeMenuItem = {},
): DeclarativeMenuItem => ({ label, onClickSendEvent, ...options });

const role = (role: DeclarativeMenuItem['role'], label?: string): DeclarativeMenuItem => ({
  role,
  ...(label && { label }),
});

/**
 * The main menu as plain data: the desktop shows it as the native menu, and the page in the drawer of the project
 * manager. A click is the name of an event, see `mainMenuCallbackNames`.
 */
export function buildMainMenuDeclarativeTemplate(props: BuildMainMenuProps): DeclarativeMenuItem[] {
  const { project, isApplicationTopLevelMenu } = props;
  const isApplicationMenu = isDesktop && isApplicationTopLevelMenu;
  const isMacApplicationMenu = isMacLike() && isApplicationTopLevelMenu;
  return [
    ...(isMacApplicationMenu ? [buildMacApplicationMenu()] : []),
    { label: t('File'), submenu: buildFileMenu(props) },
    ...(isApplicationMenu ? [{ label: t('Edit'), submenu: buildEditMenu(isMacApplicationMenu) }] : []),
    ...(isApplicationMenu || project ? [{ label: t('View'), submenu: buildViewMenu(props) }] : []),
    ...(isApplicationMenu
      ? [{ ...role('window', t('Window')), submenu: buildWindowMenu(isMacApplicationMenu) }]
      : []),
    { ...role('help', t('Help')), submenu: buildHelpMenu(props) },
  ];
}

const acceleratorOf = ({ shortcutMap }: BuildMainMenuProps, command: CommandName) => ({
  accelerator: getNativeMenuAccelerator(shortcutMap[command] ?? ''),
});

function buildFileMenu(props: BuildMainMenuProps): DeclarativeMenuItem[] {
  const { project, canSaveProjectAs, recentProjectFiles, isApplicationTopLevelMenu } = props;
  const enabled = !!project;
  const recentFiles = recentProjectFiles.map((file) =>
    item(file.fileMetadata.fileIdentifier, 'main-menu-open-recent', { eventArgs: file }),
  );
  return [
    item(t('Create a game'), 'main-menu-create-project', acceleratorOf(props, 'CREATE_NEW_PROJECT')),
    separator,
    item(t('Open...'), 'main-menu-open', acceleratorOf(props, 'OPEN_PROJECT')),
    {
      label: t('Open Recent'),
      submenu: recentFiles.length > 0 ? recentFiles : [{ label: t('No recent project'), enabled: false }],
    },
    separator,
    item(t('Save'), 'main-menu-save', { ...acceleratorOf(props, 'SAVE_PROJECT'), enabled }),
    item(t('Save as...'), 'main-menu-save-as', {
      ...acceleratorOf(props, 'SAVE_PROJECT_AS'),
      enabled: canSaveProjectAs,
    }),
    separator,
    ...(hasService('project')
      ? [
          item(t('Invite collaborators'), 'main-menu-invite-collaborators', {
            ...acceleratorOf(props, 'INVITE_COLLABORATORS'),
            enabled,
          }),
        ]
      : []),
    item(t('Export (web, iOS, Android)...'), 'main-menu-export', {
      ...acceleratorOf(props, 'EXPORT_GAME'),
      enabled,
    }),
    separator,
    item(t('Close Project'), 'main-menu-close', { ...acceleratorOf(props, 'CLOSE_PROJECT'), enabled }),
    ...(isMacLike() && isApplicationTopLevelMenu ? [] : [separator, ...settingsItems()]),
  ];
}

const buildEditMenu = (hasSpeech: boolean): DeclarativeMenuItem[] => [
  role('undo', t('Undo')),
  role('redo', t('Redo')),
  separator,
  role('cut', t('Cut')),
  role('copy', t('Copy')),
  role('paste', t('Paste')),
  role('pasteandmatchstyle', t('Paste and Match Style')),
  role('delete', t('Delete')),
  item(t('Select All'), 'main-menu-select-all', { accelerator: 'CmdOrCtrl+A' }),
  ...(hasSpeech
    ? [separator, { label: t('Speech'), submenu: [role('startspeaking'), role('stopspeaking')] }]
    : []),
];

function buildViewMenu(props: BuildMainMenuProps): DeclarativeMenuItem[] {
  const enabled = !!props.project;
  return [
    item(t('Show Project Manager'), 'main-menu-open-project-manager', {
      ...acceleratorOf(props, 'OPEN_PROJECT_MANAGER'),
      enabled,
    }),
    item(t('Show Home'), 'main-menu-open-home-page'),
    item(t('Open Debugger'), 'main-menu-open-debugger', { enabled }),
    item(t('Global search'), 'main-menu-open-global-search', {
      ...acceleratorOf(props, 'OPEN_GLOBAL_SEARCH'),
      enabled,
    }),
    // The page can't perform native menu roles.
    ...(isDesktop && props.isApplicationTopLevelMenu
      ? [
          separator,
          role('toggledevtools', t('Toggle Developer Tools')),
          separator,
          role('togglefullscreen', t('Toggle Fullscreen')),
        ]
      : []),
  ];
}

const buildWindowMenu = (isMac: boolean): DeclarativeMenuItem[] =>
  isMac ? [role('minimize'), role('zoom'), separator, role('front')] : [role('minimize', t('Minimize'))];

function buildHelpMenu({ hideAskAi }: BuildMainMenuProps): DeclarativeMenuItem[] {
  const help = [
    ...(hideAskAi ? [] : [item(t('Ask AI (AI agent and chatbot)'), 'main-menu-open-ask-ai')]),
    ...(docsUrl && !hasService('asset') ? [{ label: t('Documentation'), onClickOpenLink: docsUrl }] : []),
    ...(websiteUrl && !hasService('asset')
      ? [{ label: t('{productName} website', { productName }), onClickOpenLink: websiteUrl }]
      : []),
  ];
  if (isMacLike() && isDesktop) return help;
  return [...help, ...(help.length > 0 ? [separator] : []), aboutItem()];
}

const settingsItems = (): DeclarativeMenuItem[] => [
  item(t('Preferences'), 'main-menu-open-preferences'),
  ...(hasService('user') ? [item(t('Language'), 'main-menu-open-language')] : []),
];

const aboutItem = (): DeclarativeMenuItem =>
  item(t('About {productName}', { productName }), 'main-menu-open-about');

const buildMacApplicationMenu = (): DeclarativeMenuItem => ({
  label: productName,
  submenu: [
    aboutItem(),
    separator,
    ...(hasService('user') ? [item(t('My Profile'), 'main-menu-open-profile')] : []),
    ...settingsItems(),
    separator,
    { ...role('services'), submenu: [] },
    separator,
    role('hide'),
    role('hideothers'),
    role('unhide'),
    separator,
    role('quit'),
  ],
});

/** Makes items that the page's own menus can show. */
export const adaptFromDeclarativeTemplate = (
  template: DeclarativeMenuItem[],
  callbacks: MainMenuCallbacks,
): MenuItemTemplate[] =>
  template.map(
    ({ onClickSendEvent, eventArgs, onClickOpenLink, submenu, label, type, accelerator, enabled }) => ({
      label,
      accelerator,
      enabled,
      ...(type === 'separator' && { type }),
      ...(submenu && { submenu: adaptFromDeclarativeTemplate(submenu, callbacks) }),
      ...((onClickSendEvent || onClickOpenLink) && {
        click() {
          if (onClickSendEvent) runMainMenuEvent(callbacks, onClickSendEvent, eventArgs);
          if (onClickOpenLink) EditorWindow.openExternalURL(onClickOpenLink);
        },
      }),
    }),
  );

/** Unknown events are ignored. */
export function runMainMenuEvent(callbacks: MainMenuCallbacks, event: string, eventArgs?: unknown): void {
  if (!Object.hasOwn(mainMenuCallbackNames, event)) return;
  const callback = callbacks[mainMenuCallbackNames[event as MainMenuEvent]];
  Reflect.apply(callback, callbacks, eventArgs === undefined ? [] : [eventArgs]);
}
