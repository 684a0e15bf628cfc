/** What users can do in the main frame: the main menu, the shortcuts and the command palette read these records. */

import type { Project } from '@core/library';
import { type CommandOption, defineCommands } from '@editor/commands/Command';
import { runAllGameplayTests } from '@editor/preview/gameplayTests/userRuns';
import { getExtensions } from '@editor/project/extensions';
import { getItemsInside } from '@editor/project/folders';
import { type ProjectItemKindName, projectItemKinds } from '@editor/project/items/projectItemKinds';
import { storagePreferences } from '@editor/storage/preferences';
import { sharedCommands } from '@editor/workbench/sharedCommands';
import { msg } from '@foundation/i18n';
import { isDesktop } from '@foundation/optionalRequire';
import { ProductConfig } from '@foundation/ProductConfig';
import { hasService } from '@foundation/services/serviceUrls';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { isMacLike } from '@foundation/window/platform';
import { getEditorTabOpenedWithKey } from '../EditorTabsState';
import { openAndRunGameplayTest, openGameplayTest } from '../navigation/openGameplayTest';
import { openProfile } from '../navigation/openProfile';
import { openEventsFunctionsExtension, openLayout, openTab } from '../navigation/openProjectItems';
import { focusWindowOf } from '../navigation/popOuts';
import { launchDebuggerAndPreview, launchPreviewWithOptions } from '../previews/launchPreview';
import { openShareDialog } from '../previews/prepareToRunGame';
import { askToCloseProject, quit } from '../project/closeProject';
import {
  chooseProject,
  openFromFileMetadataWithStorageProvider,
  reloadProject,
} from '../project/openProject';
import { saveProject } from '../project/saveProject';
import { saveProjectAs } from '../project/saveProjectAs';
import { notifyInGameEditor } from '../projectItems/notifyInGameEditor';
import type { Frame } from '../state/Frame';
import type { OpenedDialog } from '../state/MainFrameState';
import { openDialog } from '../state/openDialog';
import { getNonEditionPreviewsCount } from '../state/previewReports';
import { exportHtml5External } from './exportHtml5External';
import { installCliInPath } from './installCliInPath';

const { productName } = ProductConfig;

/**
 * Makes a handler for a fixed dialog. The dialog object is created along with the record and
 * handed over again at each run, so it must not be changed by whoever receives it.
 */
const open = (dialog: OpenedDialog) => (frame: Frame) => openDialog(frame, dialog);

// When commands can run

const hasProject = ({ store }: Frame): boolean => !!store.getState().currentProject;
/**
 * An open project isn't enough, it needs at least one scene. Without a project the count falls
 * back to 0, which gives false.
 */
const canPreview = ({ store }: Frame): boolean =>
  (store.getState().currentProject?.getLayoutsCount() ?? 0) > 0;
/**
 * The launcher can be missing from the state, which counts as not being able to. The preview with
 * the debugger has the same condition as the one over the network.
 */
const canPreviewInNetwork = (frame: Frame): boolean =>
  canPreview(frame) && !!frame.store.getState().previewLauncher?.canDoNetworkPreview();
/**
 * Two commands use this in opposite ways: applying changes needs a running preview, while the
 * diagnostic report needs that there is none.
 */
const hasPreviewsRunning = ({ store }: Frame): boolean =>
  getNonEditionPreviewsCount(store.getState().previewReports) > 0;

// What they can be done with

/** One option for each name. */
const forEachName =
  (getNames: (project: Project) => string[], onChoose: (frame: Frame, name: string) => void) =>
  (frame: Frame): CommandOption[] => {
    // The project is read when the options are asked for, so they follow what is open at that
    // moment. Without one the list is empty and `getNames` isn't called, which lets it count on a
    // project.
    const { currentProject } = frame.store.getState();
    const names = currentProject ? getNames(currentProject) : [];
    // The name is both the text shown and what is handed on: a scene "Level 1" gives an option
    // that calls `onChoose(frame, 'Level 1')`. Options hold no project item, so `onChoose` has to
    // find it by its name.
    return names.map((text) => ({ text, handler: () => onChoose(frame, text) }));
  };

/** In the order of the project manager. */
const getNamesOf =
  (kindName: ProjectItemKindName) =>
  (project: Project): string[] =>
    getItemsInside([projectItemKinds[kindName].getRootFolder(project)]).map((item) => item.getName());

// What they do

function openGlobalSearch(frame: Frame): void {
  openTab(frame, { kind: 'global-search' });
  // Read after `openTab`, because the tab is looked up among those that are open and may have been
  // added just now.
  const { editorTabs } = frame.store.getState();
  // When the tab was open before, this brings the focus back to its field. Each step is optional:
  // without a mounted editor, or with one that has no such method, nothing happens.
  getEditorTabOpenedWithKey(editorTabs, 'global-search')?.editorTab.editorRef.current?.focusInitialField?.();
}

/**
 * Each call of `defineCommands` gives its records their area, and the spreads merge them into one
 * object. A name must therefore be unique across the areas, as a later record silently replaces an
 * earlier one; the same goes for the other lists merged in `allCommands`. A record has either a
 * `handler` or `generateOptions`, which lists what to choose from. Names matter elsewhere too:
 * `useKeyboardShortcuts` lets `SAVE_PROJECT`, `LAUNCH_NEW_PREVIEW` and `HOT_RELOAD_PREVIEW`
 * through from the game by name.
 */
export const frameCommands = {
  ...defineCommands<Frame>('GENERAL')({
    OPEN_PROJECT_MANAGER: {
      displayText: msg('Open project manager'),
      menuLabel: msg('Show Project Manager'),
      menuEvent: 'main-menu-open-project-manager',
      shortcut: 'CmdOrCtrl+Alt+KeyE',
      handledByDesktopMenu: true,
      // Sets the flag instead of toggling it, so running the command again leaves the project
      // manager open.
      handler({ store }) {
        focusWindowOf();
        store.update({ isProjectManagerOpen: true });
      },
    },
    OPEN_PROFILE: {
      displayText: msg('Open My Profile'),
      menuLabel: msg('My Profile'),
      menuEvent: 'main-menu-open-profile',
      // The profile needs the user service, so without that service the command stays disabled.
      isEnabled: () => hasService('user'),
      handler: openProfile,
    },
    OPEN_HOME_PAGE: {
      displayText: msg('Show Home'),
      menuEvent: 'main-menu-open-home-page',
      handler: (frame) => openTab(frame, { kind: 'start page' }),
    },
    CREATE_NEW_PROJECT: {
      displayText: msg('Create a new project'),
      menuLabel: msg('Create a game'),
      menuEvent: 'main-menu-create-project',
      shortcut: 'CmdOrCtrl+Alt+KeyN',
      handledByDesktopMenu: true,
      handler: open({ name: 'new project' }),
    },
    OPEN_PROJECT: {
      displayText: msg('Open project'),
      menuLabel: msg('Open...'),
      menuEvent: 'main-menu-open',
      shortcut: 'CmdOrCtrl+KeyO',
      handledByDesktopMenu: true,
      handler: chooseProject,
    },
    SAVE_PROJECT: {
      ...sharedCommands.SAVE_PROJECT,
      menuEvent: 'main-menu-save',
      handledByDesktopMenu: true,
      isEnabled: hasProject,
      // The shared record is spread first, so the fields set after it win. What isn't set here,
      // such as the text and the Ctrl+S shortcut, comes from there.
      handler: (frame) => saveProject(frame),
    },
    SAVE_PROJECT_AS: {
      displayText: msg('Save project as...'),
      menuLabel: msg('Save as...'),
      menuEvent: 'main-menu-save-as',
      shortcut: 'CmdOrCtrl+Shift+KeyS',
      handledByDesktopMenu: true,
      isEnabled: hasProject,
      handler: saveProjectAs,
    },
    CLOSE_PROJECT: {
      displayText: msg('Close project'),
      menuLabel: msg('Close Project'),
      menuEvent: 'main-menu-close',
      shortcut: 'CmdOrCtrl+KeyW',
      handledByDesktopMenu: true,
      isEnabled: hasProject,
      handler: askToCloseProject,
    },
    RELOAD_PROJECT: {
      displayText: msg('Reload project from disk/cloud (lose all changes)'),
      // A project without file metadata has no place to be read from again, so an open project
      // alone isn't enough.
      isEnabled: (frame) => hasProject(frame) && frame.store.getState().currentFileMetadata !== null,
      handler: reloadProject,
    },
    OPEN_RECENT_PROJECT: {
      displayText: msg('Open recent project...'),
      isEnabled: () => isDesktop,
      // Reads the preference each time the options are asked for, so the list is as recent as the
      // preference. Only the identifier is shown, but the option keeps the whole entry, which the
      // opening needs.
      generateOptions: (frame) =>
        frame
          .getServices()
          .preferences.get(storagePreferences.recentProjectFiles)
          .map((file) => ({
            text: file.fileMetadata.fileIdentifier,
            // `void` drops the promise, so whoever runs the option doesn't wait for the project to
            // be opened.
            handler: () => void openFromFileMetadataWithStorageProvider(frame, file),
          })),
    },
    INSTALL_CLI_IN_PATH: {
      displayText: msg('Install {productName} CLI in PATH', { productName }),
      noShortcut: true,
      // The desktop shell does the installation. Where there is none, `installCliInPath` would
      // return without telling the user anything.
      isEnabled: () => isDesktop,
      handler: installCliInPath,
    },
    OPEN_GLOBAL_SEARCH: {
      displayText: msg('Global search (search in project)'),
      menuLabel: msg('Global search'),
      menuEvent: 'main-menu-open-global-search',
      shortcut: 'CmdOrCtrl+Shift+KeyF',
      isEnabled: hasProject,
      handler: openGlobalSearch,
    },
    OPEN_LAYOUT: {
      displayText: msg('Open scene...'),
      isEnabled: hasProject,
      generateOptions: forEachName(getNamesOf('scene'), openLayout),
    },
    OPEN_EXTERNAL_EVENTS: {
      displayText: msg('Open external events...'),
      isEnabled: hasProject,
      generateOptions: forEachName(getNamesOf('external-events'), (frame, projectItemName) =>
        openTab(frame, { kind: 'external events', projectItemName }),
      ),
    },
    OPEN_EXTERNAL_LAYOUT: {
      displayText: msg('Open external layout...'),
      isEnabled: hasProject,
      generateOptions: forEachName(getNamesOf('external-layout'), (frame, projectItemName) =>
        openTab(frame, { kind: 'external layout', projectItemName }),
      ),
    },
    OPEN_EXTENSION: {
      displayText: msg('Open extension...'),
      isEnabled: hasProject,
      generateOptions: forEachName(
        (project) => getExtensions(project).map((extension) => extension.getName()),
        openEventsFunctionsExtension,
      ),
    },
    OPEN_GAMEPLAY_TEST: {
      displayText: msg('Open gameplay test...'),
      isEnabled: hasProject,
      generateOptions: forEachName(getNamesOf('gameplay-test'), (frame, name) =>
        openGameplayTest(frame, { type: 'project' }, name),
      ),
    },
    // Not the first one, which the palette runs when somebody only presses Enter.
    QUIT_APP: {
      displayText: msg('Close {productName}', { productName }),
      menuEvent: 'main-menu-close-app',
      shortcut: 'CmdOrCtrl+KeyQ',
      // Elsewhere the menu has no such item.
      handledByDesktopMenu: isMacLike(),
      // A page can't close its own tab.
      isEnabled: () => isDesktop,
      handler: quit,
    },
  }),

  ...defineCommands<Frame>('PROJECT')({
    LAUNCH_NEW_PREVIEW: {
      displayText: msg('Launch new preview'),
      shortcut: 'F4',
      isEnabled: canPreview,
      // Passes the frame alone: the second parameter holds the options by which the network, hot
      // reload and diagnostic commands differ from this one.
      handler: (frame) => launchPreviewWithOptions(frame),
    },
    LAUNCH_DEBUG_PREVIEW: {
      displayText: msg('Launch preview with debugger and profiler'),
      menuLabel: msg('Start Preview and Debugger'),
      shortcut: 'F6',
      isEnabled: canPreviewInNetwork,
      handler: launchDebuggerAndPreview,
    },
    LAUNCH_NETWORK_PREVIEW: {
      displayText: msg('Launch network preview over WiFi/LAN'),
      menuLabel: msg('Start Network Preview (Preview over WiFi/LAN)'),
      shortcut: 'F8',
      isEnabled: canPreviewInNetwork,
      handler: (frame) => launchPreviewWithOptions(frame, { networkPreview: true }),
    },
    HOT_RELOAD_PREVIEW: {
      displayText: msg('Apply changes to the running preview'),
      shortcut: 'F5',
      isEnabled: hasPreviewsRunning,
      // While no preview is running the command is disabled, but `useKeyboardShortcuts` still
      // claims its F5, so outside text fields the browser doesn't reload the page.
      handler: (frame) => launchPreviewWithOptions(frame, { hotReload: true }),
    },
    LAUNCH_PREVIEW_WITH_DIAGNOSTIC_REPORT: {
      displayText: msg('Launch preview with diagnostic report'),
      menuLabel: msg('Start preview with diagnostic report'),
      // With two scenes and one preview running, `canPreview` is true but the command is still
      // disabled until that preview is closed.
      isEnabled: (frame) => canPreview(frame) && !hasPreviewsRunning(frame),
      handler: (frame) => launchPreviewWithOptions(frame, { forceDiagnosticReport: true }),
    },
    OPEN_DIAGNOSTIC_REPORT: {
      displayText: msg('Show diagnostic report'),
      shortcut: 'F7',
      isEnabled: hasProject,
      handler: open({ name: 'diagnostic report' }),
    },
    EXPORT_GAME: {
      displayText: msg('Export game'),
      menuLabel: msg('Export (web, iOS, Android)...'),
      menuEvent: 'main-menu-export',
      shortcut: 'CmdOrCtrl+Shift+KeyE',
      handledByDesktopMenu: true,
      isEnabled: hasProject,
      // Exporting and inviting share one dialog, and the second argument tells them apart.
      handler: (frame) => openShareDialog(frame, 'publish'),
    },
    EXPORT_HTML5_EXTERNAL: {
      displayText: msg('Export HTML5 (external websites)'),
      noShortcut: true,
      // Not every variant can export this way. `exportHtml5` calls the variant's function without
      // checking that it exists, so this condition has to hold before the handler runs.
      isEnabled: (frame) => hasProject(frame) && !!frame.getServices().variant.onExportHtml5External,
      handler: exportHtml5External,
    },
    INVITE_COLLABORATORS: {
      displayText: msg('Invite collaborators'),
      menuEvent: 'main-menu-invite-collaborators',
      shortcut: 'CmdOrCtrl+Shift+KeyI',
      handledByDesktopMenu: true,
      // Inviting needs the project service on top of a project, whereas the export command opens
      // the same dialog without that condition.
      isEnabled: (frame) => hasProject(frame) && hasService('project'),
      handler: (frame) => openShareDialog(frame, 'invite'),
    },
    RUN_GAMEPLAY_TEST: {
      displayText: msg('Run gameplay test...'),
      isEnabled: hasProject,
      generateOptions: forEachName(getNamesOf('gameplay-test'), (frame, name) =>
        openAndRunGameplayTest(frame, { type: 'project' }, name),
      ),
    },
    RUN_ALL_GAMEPLAY_TESTS: {
      displayText: msg('Run all gameplay tests'),
      isEnabled: hasProject,
      // Relies on `isEnabled`: the assertion only holds while a project is open, so the handler
      // must not be called without that check.
      handler: ({ store }) => runAllGameplayTests(store.getState().currentProject!),
    },
  }),

  ...defineCommands<Frame>('SCENE_3D')({
    RESTART_IN_GAME_EDITOR: {
      displayText: msg('Restart 3D editor'),
      isEnabled: hasProject,
      // The area of this command matters: shortcuts of `SCENE_3D` are accepted from the in-game
      // editor even when the desktop shell hasn't confirmed the key press. In the project area it
      // would have to be listed by name for that.
      handler: (frame) =>
        notifyInGameEditor(frame, { shouldHardReload: true, reasons: ['relaunched-manually'] }),
    },
  }),

  ...defineCommands<Frame>('DEVELOPER')({
    OPEN_MEMORY_TRACKER_REGISTRY: {
      displayText: msg('Open memory tracker registry'),
      ghost: !EditorWindow.isDev(),
      handler: open({ name: 'memory tracker' }),
    },
  }),
};
