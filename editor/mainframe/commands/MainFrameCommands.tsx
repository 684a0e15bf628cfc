import type { Project } from '@core/library';
import type { CommandOption } from '@editor/commands/CommandManager';
import { useCommand, useCommandWithOptions } from '@editor/commands/useCommand';
import { LiveMcpServerContext } from '@editor/editor-functions/liveServer/LiveMcpServerContext';
import { useImportExtension } from '@editor/extensions/install/useInstallExtension';
import { runAllGameplayTests } from '@editor/preview/gameplayTests/userRuns';
import { getExtensions } from '@editor/project/extensions';
import { getItemsInside } from '@editor/project/folders';
import { type ProjectItemKindName, projectItemKinds } from '@editor/project/items/projectItemKinds';
import { useWorkbench } from '@editor/workbench/Workbench';
import { isDesktop } from '@foundation/optionalRequire';
import type { CommandName } from '@foundation/preferences/CommandName';
import { hasService } from '@foundation/services/serviceUrls';
import { useContext } from 'react';
import { launchDebuggerAndPreview, launchPreviewWithOptions } from '../previews/launchPreview';
import { reloadProject } from '../project/openProject';
import { useMainFrame, useMainFrameState } from '../state/MainFrameContext';
import { getNonEditionPreviewsCount } from '../state/previewReports';
import { exportHtml5External } from './exportHtml5External';
import { installCliInPath } from './installCliInPath';

interface CommandProps {
  name: CommandName;
  enabled: boolean;
  handler: () => void;
}

function Command({ name, enabled, handler }: CommandProps) {
  useCommand(name, enabled, { handler });
  return null;
}

interface CommandForItemsProps {
  name: CommandName;
  enabled: boolean;
  getNames: () => string[];
  onChoose: (name: string) => void;
}

/** A command whose options are project items. */
function CommandForItems({ name, enabled, getNames, onChoose }: CommandForItemsProps) {
  const generateOptions = (): CommandOption[] =>
    getNames().map((text) => ({ text, handler: () => onChoose(text) }));
  useCommandWithOptions(name, enabled, { generateOptions });
  return null;
}

/** In the order of the project manager. */
const getNamesOf =
  (kindName: ProjectItemKindName) =>
  (project: Project): string[] =>
    getItemsInside([projectItemKinds[kindName].getRootFolder(project)]).map((item) => item.getName());

/** Registers the main frame's commands. */
export function MainFrameCommands() {
  const { frame, mainMenuCallbacks: callbacks } = useMainFrame();
  const workbench = useWorkbench();
  const liveMcpServer = useContext(LiveMcpServerContext);
  const importExtension = useImportExtension();
  const { onWillInstallExtension, onExtensionInstalled } = workbench.extensions;
  const project = useMainFrameState(({ currentProject }) => currentProject);
  useMainFrameState(({ projectRevision }) => projectRevision);
  const isStored = useMainFrameState(({ currentFileMetadata }) => currentFileMetadata !== null);
  const previewLauncher = useMainFrameState((state) => state.previewLauncher);
  const hasPreviewsRunning = useMainFrameState(
    ({ previewReports }) => getNonEditionPreviewsCount(previewReports) > 0,
  );
  const { onExportHtml5External } = frame.getServices().variant;
  const hasProject = !!project;
  const canPreview = hasProject && project.getLayoutsCount() > 0;
  const canPreviewInNetwork = canPreview && !!previewLauncher?.canDoNetworkPreview();
  const launch = (options?: Parameters<typeof launchPreviewWithOptions>[1]) => () =>
    void launchPreviewWithOptions(frame, options);

  const commands: [CommandName, boolean, () => void][] = [
    ['OPEN_PROJECT_MANAGER', true, callbacks.onOpenProjectManager],
    ['OPEN_HOME_PAGE', true, callbacks.onOpenHomePage],
    ['OPEN_PROFILE', hasService('user'), callbacks.onOpenProfile],
    ['CREATE_NEW_PROJECT', true, callbacks.onCreateProject],
    ['OPEN_PROJECT', true, callbacks.onChooseProject],
    ['SAVE_PROJECT', hasProject, callbacks.onSaveProject],
    ['SAVE_PROJECT_AS', hasProject, callbacks.onSaveProjectAs],
    ['CLOSE_PROJECT', hasProject, callbacks.onCloseProject],
    ['RELOAD_PROJECT', hasProject && isStored, () => void reloadProject(frame)],
    ['OPEN_GLOBAL_SEARCH', hasProject, callbacks.onOpenGlobalSearch],
    [
      'IMPORT_EXTENSION',
      hasProject,
      () => void importExtension({ project: project!, onWillInstallExtension, onExtensionInstalled }),
    ],
    ['LAUNCH_NEW_PREVIEW', canPreview, launch()],
    [
      'LAUNCH_PREVIEW_WITH_DIAGNOSTIC_REPORT',
      canPreview && !hasPreviewsRunning,
      launch({ forceDiagnosticReport: true }),
    ],
    [
      'OPEN_DIAGNOSTIC_REPORT',
      hasProject,
      () => frame.store.update({ openedDialog: { name: 'diagnostic report' } }),
    ],
    [
      'OPEN_MEMORY_TRACKER_REGISTRY',
      true,
      () => frame.store.update({ openedDialog: { name: 'memory tracker' } }),
    ],
    ['HOT_RELOAD_PREVIEW', hasPreviewsRunning, launch({ hotReload: true })],
    ['LAUNCH_DEBUG_PREVIEW', canPreviewInNetwork, () => launchDebuggerAndPreview(frame)],
    ['LAUNCH_NETWORK_PREVIEW', canPreviewInNetwork, launch({ networkPreview: true })],
    ['RUN_ALL_GAMEPLAY_TESTS', hasProject, () => void runAllGameplayTests(project!)],
    [
      'RESTART_IN_GAME_EDITOR',
      hasProject,
      () => workbench.previews.onRestartInGameEditor('relaunched-manually'),
    ],
    ['EXPORT_GAME', hasProject, callbacks.onExportProject],
    ['EXPORT_HTML5_EXTERNAL', hasProject && !!onExportHtml5External, () => void exportHtml5External(frame)],
    ['INVITE_COLLABORATORS', hasProject && hasService('project'), callbacks.onInviteCollaborators],
    ['CONNECT_AI_AGENT', liveMcpServer.isSupported, liveMcpServer.openSetupDialog],
    ['INSTALL_CLI_IN_PATH', isDesktop, () => void installCliInPath(frame)],
    // Not the first one, which the palette runs when somebody only presses Enter. A page can't close its own tab.
    ['QUIT_APP', isDesktop, callbacks.onCloseApp],
  ];
  const { onOpenGameplayTest, onRunGameplayTest } = workbench.projectItems.gameplayTestsCallbacks;
  const itemCommands: [CommandName, (project: Project) => string[], (name: string) => void][] = [
    ['OPEN_LAYOUT', getNamesOf('scene'), (name) => workbench.navigation.onOpenLayout(name)],
    ['OPEN_EXTERNAL_EVENTS', getNamesOf('external-events'), workbench.navigation.onOpenExternalEvents],
    ['OPEN_EXTERNAL_LAYOUT', getNamesOf('external-layout'), workbench.navigation.onOpenExternalLayout],
    [
      'OPEN_EXTENSION',
      (project) => getExtensions(project).map((extension) => extension.getName()),
      (name) => workbench.navigation.onOpenEventsFunctionsExtension(name),
    ],
    [
      'OPEN_GAMEPLAY_TEST',
      getNamesOf('gameplay-test'),
      (name) => onOpenGameplayTest({ type: 'project' }, name),
    ],
    [
      'RUN_GAMEPLAY_TEST',
      getNamesOf('gameplay-test'),
      (name) => onRunGameplayTest({ type: 'project' }, name),
    ],
  ];
  return (
    <>
      {commands.map(([name, enabled, handler]) => (
        <Command key={name} name={name} enabled={enabled} handler={handler} />
      ))}
      {itemCommands.map(([name, getNames, onChoose]) => (
        <CommandForItems
          key={name}
          name={name}
          enabled={hasProject}
          getNames={() => (project ? getNames(project) : [])}
          onChoose={onChoose}
        />
      ))}
    </>
  );
}
