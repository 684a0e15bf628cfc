/*
 * Builds the application's menu as nested plain objects and, for menus drawn by the page, turns
 * such objects into items with click handlers. buildMainMenuDeclarativeTemplate picks the
 * top-level menus from the platform, the open project and whether the result is the application's
 * top-level menu, and the build functions below it fill the submenus. An entry acts through an
 * event name, a link or a native role. Labels, shortcuts and enabled flags are computed during the
 * call and nothing is cached, so a change of project, language or shortcut shows up only after the
 * template is built again.
 */
import type { MenuItemTemplate as DeclarativeMenuItem } from '@app/channels';
import { type Command, getShortcut } from '@editor/commands/Command';
import { i18n, t } from '@foundation/i18n';
import { isDesktop } from '@foundation/optionalRequire';
import { ProductConfig } from '@foundation/ProductConfig';
import { getNativeMenuAccelerator } from '@foundation/preferences/shortcuts';
import { hasService } from '@foundation/services/serviceUrls';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { isMacLike } from '@foundation/window/platform';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import type { BuildMainMenuProps } from './BuildMainMenuProps';
import { frameCommands } from './commands/frameCommands';
import type { Frame } from './state/Frame';

const { productName, docsUrl, websiteUrl, communityUrls } = ProductConfig;
const separator: DeclarativeMenuItem = { type: 'separator' };

/**
 * The options are spread last, so they add to the label and event and can also replace them.
 * Recent files use this to attach the file as eventArgs.
 */
const item = (
  label: string,
  onClickSendEvent: DeclarativeMenuItem['onClickSendEvent'],
  options: DeclarativeMenuItem = {},
): DeclarativeMenuItem => ({ label, onClickSendEvent, ...options });

/**
 * Without a label the key is left out, not set to undefined, so that whatever performs the role
 * can supply its own text.
 */
const role = (role: DeclarativeMenuItem['role'], label?: string): DeclarativeMenuItem => ({
  role,
  ...(label && { label }),
});

/**
 * The main menu as plain data: the desktop shows it as the native menu, and the page in the drawer of the project
 * manager. A click sends an event, see `mainMenuEvents.ts`.
 */
export function buildMainMenuDeclarativeTemplate(props: BuildMainMenuProps): DeclarativeMenuItem[] {
  const { project, isApplicationTopLevelMenu } = props;
  // Both flags are false when the menu isn't the application's top-level one. The template is then
  // File and Help without a project, and File, View and Help with one. The Edit and Window menus
  // consist mainly of native roles, so they need the desktop.
  const isApplicationMenu = isDesktop && isApplicationTopLevelMenu;
  const isMacApplicationMenu = isMacLike() && isApplicationTopLevelMenu;
  return [
    ...(isMacApplicationMenu ? [buildMacApplicationMenu(props)] : []),
    { label: t('File'), submenu: buildFileMenu(props) },
    ...(isApplicationMenu ? [{ label: t('Edit'), submenu: buildEditMenu(isMacApplicationMenu) }] : []),
    ...(isApplicationMenu || project ? [{ label: t('View'), submenu: buildViewMenu(props) }] : []),
    ...(isApplicationMenu
      ? [{ ...role('window', t('Window')), submenu: buildWindowMenu(isMacApplicationMenu) }]
      : []),
    { ...role('help', t('Help')), submenu: buildHelpMenu(props) },
  ];
}

/**
 * The label is translated here, from menuLabel or, if that is null or undefined, from displayText.
 * The accelerator comes from the user's shortcut map, so the item shows a customised shortcut.
 * Options come last and may override all of these.
 */
const commandItem = (
  { userShortcutMap }: BuildMainMenuProps,
  command: Command<Frame>,
  options?: DeclarativeMenuItem,
): DeclarativeMenuItem => ({
  label: i18n._(command.menuLabel ?? command.displayText),
  onClickSendEvent: command.menuEvent,
  accelerator: getNativeMenuAccelerator(getShortcut(command, userShortcutMap)),
  ...options,
});

function buildFileMenu(props: BuildMainMenuProps): DeclarativeMenuItem[] {
  const { project, canSaveProjectAs, recentProjectFiles, isApplicationTopLevelMenu } = props;
  // Grays out what needs an open project. Saving under another name has its own condition,
  // canSaveProjectAs.
  const enabled = !!project;
  // The whole recent entry travels as the event's argument, since the label alone wouldn't tell
  // the receiver which file to open.
  const recentFiles = recentProjectFiles.map((file) =>
    item(file.fileMetadata.fileIdentifier, 'main-menu-open-recent', { eventArgs: file }),
  );
  // Entries that depend on a service share their group with one that is present in all cases, so
  // two separators can't meet: without the project service, the group of the invitation still
  // holds the export. Preferences move to the application menu on a Mac, hence the condition at
  // the end, which must stay the opposite of isMacApplicationMenu or they would appear twice or
  // not at all.
  return [
    commandItem(props, frameCommands.CREATE_NEW_PROJECT),
    separator,
    commandItem(props, frameCommands.OPEN_PROJECT),
    {
      label: t('Open Recent'),
      submenu: recentFiles.length > 0 ? recentFiles : [{ label: t('No recent project'), enabled: false }],
    },
    separator,
    commandItem(props, frameCommands.SAVE_PROJECT, { enabled }),
    commandItem(props, frameCommands.SAVE_PROJECT_AS, { enabled: canSaveProjectAs }),
    ...(hasService('project')
      ? [item(t('Show version history'), 'main-menu-show-version-history', { enabled })]
      : []),
    separator,
    ...(hasService('project') ? [commandItem(props, frameCommands.INVITE_COLLABORATORS, { enabled })] : []),
    commandItem(props, frameCommands.EXPORT_GAME, { enabled }),
    separator,
    commandItem(props, frameCommands.CLOSE_PROJECT, { enabled }),
    ...(isMacLike() && isApplicationTopLevelMenu ? [] : [separator, ...settingsItems()]),
  ];
}

/**
 * Select All sends an event instead of using a role, so it has to state its accelerator itself.
 * The speech group is added for the Mac application menu.
 */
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
  // The home page item doesn't receive this flag, so it stays usable without a project.
  const enabled = !!props.project;
  return [
    commandItem(props, frameCommands.OPEN_PROJECT_MANAGER, { enabled }),
    commandItem(props, frameCommands.OPEN_HOME_PAGE),
    item(t('Open Debugger'), 'main-menu-open-debugger', { enabled }),
    commandItem(props, frameCommands.OPEN_GLOBAL_SEARCH, { enabled }),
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

function buildHelpMenu({ hideAskAi, isApplicationTopLevelMenu }: BuildMainMenuProps): DeclarativeMenuItem[] {
  // Each inner array is a group that may turn out empty: links without an address vanish, the
  // community links need the user service, and About sits in the application menu on a Mac.
  const groups = [
    [
      ...(hideAskAi ? [] : [item(t('Ask AI (AI agent and chatbot)'), 'main-menu-open-ask-ai')]),
      ...link(t('Documentation'), docsUrl),
      ...link(t('{productName} website', { productName }), websiteUrl),
    ],
    hasService('user')
      ? [
          ...link(t('Community forum'), communityUrls.forum),
          ...link(t('Discord server'), communityUrls.discord),
          ...link(t('YouTube channel'), communityUrls.youtube),
          ...link(t('Source code'), communityUrls.repository),
        ]
      : [],
    isMacLike() && isApplicationTopLevelMenu ? [] : [aboutItem()],
  ];
  // Empty groups go first, so the index counts just the remaining ones and a separator is put
  // before all but the first. With group sizes 3, 0 and 1 the result is three items, a separator
  // and one item.
  return groups
    .filter((group) => group.length > 0)
    .flatMap((group, index) => (index > 0 ? [separator, ...group] : group));
}

/** Nothing for a page that this build doesn't have. */
const link = (label: string, url: string): DeclarativeMenuItem[] =>
  url ? [{ label, onClickOpenLink: url }] : [];

/**
 * Shared by the File menu and the Mac application menu, of which a template contains these items
 * in exactly one.
 */
const settingsItems = (): DeclarativeMenuItem[] => [
  item(t('Preferences'), 'main-menu-open-preferences'),
  ...(hasService('user') ? [item(t('Language'), 'main-menu-open-language')] : []),
];

const aboutItem = (): DeclarativeMenuItem =>
  item(t('About {productName}', { productName }), 'main-menu-open-about');

/**
 * Takes over About and the settings from the Help and File menus, which leave them out under the
 * same condition.
 */
const buildMacApplicationMenu = (props: BuildMainMenuProps): DeclarativeMenuItem => ({
  label: productName,
  submenu: [
    aboutItem(),
    separator,
    ...(hasService('user') ? [commandItem(props, frameCommands.OPEN_PROFILE)] : []),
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
  runEvent: (event: string, eventArgs?: unknown) => void,
): MenuItemTemplate[] =>
  template.map(
    ({ onClickSendEvent, eventArgs, onClickOpenLink, submenu, label, type, accelerator, enabled }) => ({
      label,
      accelerator,
      enabled,
      ...(type === 'separator' && { type }),
      ...(submenu && { submenu: adaptFromDeclarativeTemplate(submenu, runEvent) }),
      ...((onClickSendEvent || onClickOpenLink) && {
        // Entries with neither an event nor a link get no click handler, such as parents of a
        // submenu. The role isn't carried over, so an entry that has just a role would do nothing
        // in the page.
        click() {
          // The arguments belong to the event and aren't used for a link. If an entry had both,
          // the event would run first.
          if (onClickSendEvent) runEvent(onClickSendEvent, eventArgs);
          if (onClickOpenLink) EditorWindow.openExternalURL(onClickOpenLink);
        },
      }),
    }),
  );
