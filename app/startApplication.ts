/** Puts the main process together: what runs in it, in which order it begins, and when it ends. */
import { join } from 'node:path';
import type { DesktopShell, ShellWindow } from '@shell/api';
import type { AppArguments } from './channels';
import { OpenProjectsRegistry } from './commandLine/OpenProjectsRegistry';
import { parseSecondInstanceArgs } from './commandLine/parseVarnothArgs';
import { registerCommandLine } from './commandLine/registerCommandLine';
import { resolveArgumentPaths } from './commandLine/resolveArgumentPaths';
import {
  isCliProjectAlreadyOpenElsewhere,
  routeCliCommandToLiveEditor,
} from './commandLine/routeCliCommandToLiveEditor';
import { setupMcpStdioPipe } from './commandLine/setupMcpStdioPipe';
import { waitForPreviousCliInstance } from './commandLine/waitForPreviousCliInstance';
import { registerCreatorPanel } from './creatorPanel';
import { registerDebuggerServer } from './debuggerServer';
import { extractDeepLinksFromArgs, isDeepLinkArgument, parseDeepLink } from './deepLinks/parseDeepLink';
import { registerDeepLinks } from './deepLinks/registerDeepLinks';
import { EditorWindows } from './editorWindows/EditorWindows';
import { registerExternalEditors } from './externalEditors/registerExternalEditors';
import { registerLegacyUpdates } from './legacyUpdates';
import { registerLiveMcpServer } from './liveMcp/registerLiveMcpServer';
import { registerVnideProtocol } from './loadPage';
import type { Log } from './log';
import { typeChannels } from './mainChannels';
import { buildPlaceholderMainMenu, registerMainMenu } from './mainMenu';
import type { Feature, MainProcess } from './mainProcess';
import { ProductConfig } from './ProductConfig';
import { registerPageServices } from './pageServices/registerPageServices';
import { registerChatPresence } from './presence/registerChatPresence';
import { registerPreviewFolder } from './previewFolder/registerPreviewFolder';
import { registerPreviewWindows } from './previewWindows';
import { registerProjectScripts } from './projectScripts/registerProjectScripts';
import { registerReleaseUpdater } from './release/registerReleaseUpdater';
import { startBundledTemplatesServer } from './starterTemplates/startBundledTemplatesServer';
import { registerFileTransfers } from './transfers/registerFileTransfers';
import { registerWatchers } from './watchers/registerWatchers';

const previousCliInstanceTimeout = 10_000;

/** What a second start hands to the running instance. */
interface SecondLaunchData {
  args: AppArguments;
  deepLinks: string[];
}

export async function startApplication(
  shell: DesktopShell,
  log: Log,
  givenArguments: AppArguments,
  /** Where the program's pages lie. */
  pageFolder: string,
): Promise<void> {
  const { app } = shell;
  const args = resolveArgumentPaths(givenArguments, process.cwd());
  const templatesFolder = join(pageFolder, 'templates');
  const isCliRunCommand = !!args['run-command'];
  const registry = new OpenProjectsRegistry(app.getPath('userData'));
  const mainWindows = new Set<ShellWindow>();
  const main: MainProcess = { shell, channels: typeChannels(shell.channels), mainWindows, log };

  const features: Feature[] = [];
  const letGo = (name: string, action: () => void | Promise<void> | undefined): Promise<void> =>
    Promise.resolve()
      .then(action)
      .catch((error) => log.warn(`Could not ${name}:`, error));
  const windows = new EditorWindows(main, mainWindows, (windowId) => {
    for (const feature of features)
      void letGo(`release what belonged to window ${windowId}`, () => feature.releaseWindow?.(windowId));
  });
  const { handleDeepLink } = registerDeepLinks(main, windows, templatesFolder, () => ({ ...args }));
  // What arrives while the program is starting waits for its first window.
  let markStarted = (): void => {};
  const started = new Promise<void>((resolve) => {
    markStarted = resolve;
  });
  app.on('open-url', (event, url) => {
    event.preventDefault();
    void started.then(() => handleDeepLink(url));
  });

  const deepLinks = extractDeepLinksFromArgs(args);
  // A command gets a process of its own, unless a window has its project open: that one has to run it.
  const needsNoLock = isCliRunCommand && (args.mcp || !isCliProjectAlreadyOpenElsewhere(args, registry));
  app.on('second-instance', async ({ commandLine, workingDirectory, data }) => {
    await started;
    const launch = data as SecondLaunchData | null;
    const secondArgs = resolveArgumentPaths(
      parseSecondInstanceArgs({ commandLine, data: launch }),
      workingDirectory,
    );
    const links = new Set([
      ...(launch?.deepLinks ?? []),
      ...extractDeepLinksFromArgs(secondArgs),
      ...commandLine.filter(isDeepLinkArgument),
    ]);
    if (links.size > 0) return links.forEach(handleDeepLink);
    if (!routeCliCommandToLiveEditor({ args: secondArgs, mainWindows, registry }))
      windows.createNewWindow(secondArgs);
  });
  const data: SecondLaunchData = { args, deepLinks };
  if (!needsNoLock && !(await app.requestSingleInstanceLock(data))) return app.exit();
  if (isCliRunCommand) await waitForPreviousCliInstance({ app, log, timeoutMs: previousCliInstanceTimeout });

  if (shell.isHeadless)
    log.info('There is no display: the editor runs without showing its window (headless).');
  shell.protocol.servePages(pageFolder);
  registerVnideProtocol({ shell, log, pageFolder });
  // Before any window exists, so that every page gets the final value.
  const templatesUrl = app.isPackaged ? await startBundledTemplatesServer(templatesFolder, log.info) : null;
  main.channels.handleSync('bundled-templates-base-url', () => templatesUrl);

  const creatorPanel = registerCreatorPanel(main);
  registerMainMenu(main);
  registerLegacyUpdates(main);
  registerPageServices(main, (window) => windows.getArguments(window) ?? args);
  features.push(
    registerCommandLine(main, { registry, isCliRunCommand, windows }),
    ...(isCliRunCommand ? [] : [registerLiveMcpServer(main, () => windows.getTargetWindow())]),
    registerPreviewWindows(main, creatorPanel.showInlinePreview),
    registerPreviewFolder(main),
    registerDebuggerServer(main),
    registerExternalEditors(main, (window) => !!windows.getArguments(window)?.['dev-tools']),
    registerFileTransfers(main),
    registerWatchers(main),
    registerReleaseUpdater(main),
    registerChatPresence(main),
  );
  registerProjectScripts(main);
  if (args.mcp) setupMcpStdioPipe(main.channels, app);

  app.on('window-all-closed', async () => {
    await Promise.all(features.map((feature) => letGo('stop a service', () => feature.stop?.())));
    app.quit();
  });

  const template = deepLinks
    .map((link) => parseDeepLink(link, templatesFolder)?.templateSlug)
    .findLast(Boolean);
  if (template && !isCliRunCommand) args['create-from-example'] = template;
  windows.createNewWindow({ ...args });
  delete args['create-from-example'];
  markStarted();

  shell.menu.setApplicationMenu(buildPlaceholderMainMenu(shell.platform));
  if (!app.isPackaged) app.dock?.setIcon(join(pageFolder, 'kelvaro.png'));
  joinDesktop(shell, () => windows.createNewWindow({ ...args }));
  if (app.isPackaged && !isCliRunCommand && shell.platform !== 'darwin')
    void app.setAsDefaultProtocolClient(ProductConfig.deepLinkScheme);
}

/** What the desktops of macOS and Windows show beside the windows. */
function joinDesktop({ app }: DesktopShell, openWindow: () => void): void {
  const { productName, appUserModelId } = ProductConfig;
  app.dock?.setMenu([{ label: 'New window', click: openWindow }]);
  app.jumpList?.setAppUserModelId(appUserModelId);
  const [program = process.execPath, ...launchArguments] = app.getLaunchCommand();
  app.jumpList?.setTasks([
    {
      title: 'New window',
      description: `Open a new ${productName} window`,
      program,
      arguments: launchArguments.join(' '),
      iconPath: program,
      iconIndex: 0,
    },
  ]);
}
