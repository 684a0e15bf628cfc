/** Assembles the main process: its features, their startup order, and shutdown. */
import { writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Application, ApplicationEvents, DesktopShell, ShellWindow } from '@shell/api';
import { guardTexts } from './aiProviders/guardTexts';
import { registerChatProvider } from './aiProviders/registerChatProvider';
import { UserProviders } from './aiProviders/UserProviders';
import type { AppArguments } from './channels';
import { type CommandOutcome, HandedOffCommands } from './commandLine/HandedOffCommands';
import { OpenProjectsRegistry } from './commandLine/OpenProjectsRegistry';
import { parseSecondInstanceArgs } from './commandLine/parseVarnothArgs';
import { registerCommandLine } from './commandLine/registerCommandLine';
import { resolveArgumentPaths } from './commandLine/resolveArgumentPaths';
import {
  findWindowForCliCommand,
  isCliProjectAlreadyOpenElsewhere,
  routeCliCommandToLiveEditor,
} from './commandLine/routeCliCommandToLiveEditor';
import { setupMcpStdioPipe } from './commandLine/setupMcpStdioPipe';
import { readStandardInput } from './commandLine/standardInput';
import { waitForPreviousCliInstance } from './commandLine/waitForPreviousCliInstance';
import { games } from './creatorPanel/games';
import { registerCreatorPanel } from './creatorPanel/registerCreatorPanel';
import { registerDebuggerServer } from './debuggerServer';
import { extractDeepLinksFromArgs, isDeepLinkArgument } from './deepLinks/parseDeepLink';
import { registerDeepLinks } from './deepLinks/registerDeepLinks';
import { EditorWindows } from './editorWindows/EditorWindows';
import { registerExternalEditors } from './externalEditors/registerExternalEditors';
import { inTemporaryFolder } from './files/inTemporaryFolder';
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

/**
 * In milliseconds. Only a command that runs in this process waits for this.
 */
const previousCliInstanceTimeout = 10_000;

/** What a second instance passes to the running one. */
interface SecondLaunchData {
  /**
   * The launching process has already resolved the paths in here against its own working folder.
   */
  args: AppArguments;
  deepLinks: string[];
}

type SecondLaunch = ApplicationEvents['second-instance'][0];

/**
 * The answer to launches that are done once a window or a link is taken up. It doesn't wait for a
 * page.
 */
const success: CommandOutcome = { exitCode: 0, output: '', errors: '' };
/**
 * Used on both sides: by the running instance when taking over throws, and by the launched one
 * when it gets no answer.
 */
const unfinished: CommandOutcome = {
  exitCode: 1,
  output: '',
  errors: 'The editor that was running already has ended or failed meanwhile.\n',
};

/** State shared by the startup steps. */
interface Program {
  main: MainProcess;
  args: AppArguments;
  /** The whole process was started for one command. */
  isCliRunCommand: boolean;
  registry: OpenProjectsRegistry;
  windows: EditorWindows;
  /**
   * Commands of other processes that run in windows of this one, each with a caller that waits for
   * its outcome.
   */
  handedOff: HandedOffCommands;
  /** By the editor window that waits for each. */
  externalEditors: Map<ShellWindow, ShellWindow>;
  templatesFolder: string;
  handleDeepLink(url: string): void;
}

/**
 * The order matters. Listeners for links and further launches come first, then the attempt to let
 * a running process do the work. Only if none does are pages served, features registered and the
 * first window created. After that, the events that were held back are released and the desktop is
 * set up. If another process has taken over, this one prints its result and exits without opening
 * a window.
 */
export async function startApplication(
  shell: DesktopShell,
  log: Log,
  givenArguments: AppArguments,
  /** The folder of the app's pages. */
  pageFolder: string,
): Promise<void> {
  const { app } = shell;
  const templatesFolder = join(pageFolder, 'templates');
  // This happens before anything is handed over, since the process that takes over may have
  // another working folder.
  const args = resolveArgumentPaths(givenArguments, process.cwd());
  const isCliRunCommand = !!args['run-command'];
  const registry = new OpenProjectsRegistry(app.getPath('userData'));
  // `main` and the editor windows share this one set, so features that look at `main.mainWindows`
  // see the current windows.
  const mainWindows = new Set<ShellWindow>();
  const main: MainProcess = { shell, channels: typeChannels(shell.channels), mainWindows, log };
  // Empty until the features are registered below. `releaseWindow` reads it only when a window
  // closes, which is how the windows can exist before the features that need them.
  const features: Feature[] = [];
  const externalEditors = new Map<ShellWindow, ShellWindow>();
  const windows = new EditorWindows(main, mainWindows, {
    releaseWindow: (windowId) => tellAll(features, (feature) => feature.releaseWindow?.(windowId), log),
    getOpenProject: (windowId) => registry.getWindowFileIdentifier(windowId),
    getExternalEditor: (window) => externalEditors.get(window),
  });
  const { readDeepLink, handleDeepLink } = registerDeepLinks(main, windows, templatesFolder, () => ({
    ...args,
  }));
  const program: Program = {
    main,
    args,
    isCliRunCommand,
    registry,
    windows,
    handedOff: new HandedOffCommands(),
    externalEditors,
    templatesFolder,
    handleDeepLink,
  };
  // Until its command has ended, the process counts as failed, whatever ends it.
  if (isCliRunCommand) app.exitCode = 1;

  // What arrives while the app is starting waits for its first window.
  let markStarted = (): void => {};
  // The function given to a promise runs at once, so `markStarted` is the real resolver before any
  // listener can depend on it.
  const started = new Promise<void>((resolve) => {
    markStarted = resolve;
  });
  // Registered before the first `await`, so a link that arrives during startup is not missed.
  // `preventDefault` has to be called while the event is being delivered, so it doesn't wait for
  // `started`.
  app.on('open-url', (event, url) => {
    event.preventDefault();
    void started.then(() => handleDeepLink(url));
  });
  // The launching process waits for an answer before it exits, so a failure is answered as well.
  app.on('second-instance', async (launch) => {
    try {
      await started;
      await handleSecondLaunch(program, launch);
    } catch (error) {
      log.error('Another start could not be taken over:', error);
      launch.answer(unfinished);
    }
  });

  const deepLinks = extractDeepLinksFromArgs(args);
  const other = await passToOtherProcess(program, { args, deepLinks });
  if (other) {
    log.info(`${app.name} is running already, and has taken over.`);
    // A missing answer counts as a failure: the launched process then exits with code 1 and says
    // why on the standard error.
    const { exitCode, output, errors } = (other.answer as CommandOutcome | undefined) ?? unfinished;
    // Both texts have to be written out before the exit, which could cut off output that goes into
    // a pipe.
    await Promise.all([write(process.stdout, output), write(process.stderr, errors)]);
    // The caller sees the result as if the command had run here: exit code 3 there becomes exit
    // code 3 of this process.
    return app.exit(exitCode);
  }
  if (isCliRunCommand) await waitForPreviousCliInstance({ app, log, timeoutMs: previousCliInstanceTimeout });

  if (shell.isHeadless)
    log.info('There is no display: the editor runs without showing its window (headless).');
  shell.protocol.servePages(pageFolder);
  registerVnideProtocol({ shell, log, pageFolder });
  // Before any window exists, so that every page gets the final value.
  const templatesUrl = app.isPackaged ? await startBundledTemplatesServer(templatesFolder, log.info) : null;
  // Null if the app is not packaged, the folder is missing or the server could not start. The page
  // asks synchronously, so the value has to be settled by now.
  main.channels.handleSync('bundled-templates-base-url', () => templatesUrl);
  // Added to the array that `releaseWindow` already refers to, and before the first window, whose
  // page needs the handlers.
  features.push(...registerFeatures(program));
  // Features stop before the app quits. `tellAll` turns their failures into warnings, so one that
  // fails does not keep the app from quitting.
  app.on('window-all-closed', async () => {
    await tellAll(features, (feature) => feature.stop?.(), log);
    app.quit();
  });

  // The last link with a known template wins: the slugs "a", "b" and undefined give "b".
  const template = deepLinks.map((link) => readDeepLink(link)?.templateSlug).findLast(Boolean);
  // Spreading undefined or false adds nothing, so without a template the key is absent rather than
  // undefined. The window gets a copy of the arguments.
  windows.createNewWindow({
    ...args,
    ...(template && !isCliRunCommand && { 'create-from-example': template }),
  });
  // Only now is there a window that links can go to.
  markStarted();

  shell.menu.setApplicationMenu(buildPlaceholderMainMenu(shell.platform));
  if (!app.isPackaged) app.dock?.setIcon(join(pageFolder, 'kelvaro.png'));
  joinDesktop(shell, () => windows.createNewWindow({ ...args }));
  // Nobody waits for this step to open the editor, and a refusal is only logged, since the app
  // works without it.
  if (app.isPackaged && !isCliRunCommand && shell.platform !== 'darwin') {
    const isHandler = await app.setAsDefaultProtocolClient(ProductConfig.deepLinkScheme);
    if (!isHandler)
      log.info(`The system does not open ${ProductConfig.deepLinkScheme} links with this program.`);
  }
}

/** Null if this process has to do what it was launched for. */
async function passToOtherProcess(
  { main, args, isCliRunCommand, registry }: Program,
  data: SecondLaunchData,
): ReturnType<Application['passToRunningInstance']> {
  const { app } = main.shell;
  // Null means that this process is now the single instance, and that later launches reach it as
  // `second-instance`.
  if (!isCliRunCommand) return app.requestSingleInstanceLock(data);
  // A command gets a process of its own, unless a window has its project open: that one has to run it. No window of the
  // user may open in that process, which ends with the command.
  if (args.mcp || !isCliProjectAlreadyOpenElsewhere(args, registry)) return null;
  // The option can be missing, a single value or a list: undefined gives [], "a" gives ["a"], and
  // ["a", "b"] stays as it is.
  const values = [args['cmd-args'] ?? []].flat();
  const isInput = (value: string) => value.trim() === '-';
  if (!values.some(isInput)) return app.passToRunningInstance(data);
  // The standard input of that process is another one.
  return inTemporaryFolder(join(tmpdir(), 'kelvaro-input-'), async (folder) => {
    // Each "-" is replaced by the path of this file: ["-", "x"] becomes the path followed by "x".
    const file = join(folder, 'input');
    await writeFile(file, await readStandardInput());
    const commandArgs = values.map((value) => (isInput(value) ? file : value));
    // The callback ends only with the answer of the other process, which needs the file until
    // then. `args` is copied, not changed.
    return app.passToRunningInstance({ ...data, args: { ...args, 'cmd-args': commandArgs } });
  });
}

/**
 * Resolves when the stream is done with the text. A failed write resolves too, with its error, so
 * it can't hold up the exit.
 */
const write = (stream: NodeJS.WriteStream, text: string): Promise<unknown> =>
  new Promise((resolve) => stream.write(text, resolve));

/** All features that handle requests of pages. Most release something when a window closes, in this order. */
function registerFeatures(program: Program): Feature[] {
  const { main, args, isCliRunCommand, registry, windows, handedOff, templatesFolder: templates } = program;
  // The creator panel and the chat provider share this object, and the guard below as well.
  const providers = new UserProviders(main.shell);
  const guard = guardTexts(main);
  const creatorPanel = registerCreatorPanel(main, {
    providers,
    guard,
    games,
    templates,
  });
  registerLegacyUpdates(main);
  registerProjectScripts(main);
  if (args.mcp) setupMcpStdioPipe(main.channels, main.shell.app);
  // `tellAll` starts with the first entry. A process that was started for a command has no live
  // MCP server. A window without arguments of its own is given those of the process.
  return [
    registerMainMenu(main),
    registerCommandLine(main, { registry, isCliRunCommand, windows, handedOff }),
    ...(isCliRunCommand ? [] : [registerLiveMcpServer(main, () => windows.getTargetWindow())]),
    registerPreviewWindows(main, creatorPanel),
    registerPreviewFolder(main),
    registerDebuggerServer(main),
    registerExternalEditors(
      main,
      (window) => !!windows.getArguments(window)?.['dev-tools'],
      program.externalEditors,
    ),
    registerFileTransfers(main),
    registerWatchers(main),
    registerReleaseUpdater(main),
    registerChatPresence(main),
    registerChatProvider(main, providers, guard),
    registerPageServices(main, (window) => windows.getArguments(window) ?? args),
  ];
}

/** Isolated: one failing doesn't stop the others. */
async function tellAll(
  features: Feature[],
  tell: (feature: Feature) => void | Promise<void>,
  log: Log,
): Promise<void> {
  // The async function turns an exception that is thrown at once into a rejection, which
  // `allSettled` collects. The calls begin in the order of the list but do not wait for each
  // other.
  const outcomes = await Promise.allSettled(features.map(async (feature) => tell(feature)));
  for (const outcome of outcomes)
    if (outcome.status === 'rejected') log.warn('A part of the program could not let go:', outcome.reason);
}

/** A second instance was launched: for a link, a command for an open project, or a new window. */
async function handleSecondLaunch(
  { main, registry, windows, handedOff, handleDeepLink }: Program,
  { commandLine, workingDirectory, data, answer }: SecondLaunch,
): Promise<void> {
  // Null when the launch carried no data. Its arguments then come from the raw command line.
  const launch = data as SecondLaunchData | null;
  // Relative paths belong to the folder of the launching process, not to that of this one.
  const args = resolveArgumentPaths(parseSecondInstanceArgs({ commandLine, data: launch }), workingDirectory);
  // The same link can turn up in the data, in the arguments and on the command line. The set makes
  // sure that it is handled once.
  const links = new Set([
    ...(launch?.deepLinks ?? []),
    ...extractDeepLinksFromArgs(args),
    ...commandLine.filter(isDeepLinkArgument),
  ]);
  for (const link of links) handleDeepLink(link);
  // A launch with a link opens no window of its own here: the link goes to one that is there.
  if (links.size > 0) return answer(success);
  // Without a command this stays empty, so an ordinary launch gets a new window even if its
  // project is open already.
  const editor = args['run-command'] && findWindowForCliCommand(args, main.mainWindows, registry);
  const window = editor || windows.createNewWindow(args);
  if (!args['run-command']) return answer(success);
  // The caller is answered only when its command has ended. A new window finds the command in its
  // arguments, while an open editor has to be sent it, which is what the function is for. That one
  // may have to wait for an earlier command in the same window.
  answer(
    await handedOff.run(
      window,
      args.json,
      editor ? () => routeCliCommandToLiveEditor(editor, args) : undefined,
    ),
  );
}

/** What the desktops of macOS and Windows show beside the windows. */
function joinDesktop({ app }: DesktopShell, openWindow: () => void): void {
  // `dock` exists only on macOS and `jumpList` only on Windows, so elsewhere the optional calls do
  // nothing.
  const { productName, appUserModelId } = ProductConfig;
  app.dock?.setMenu([{ label: 'New window', click: openWindow }]);
  app.jumpList?.setAppUserModelId(appUserModelId);
  // The first part is the program and the rest are its arguments: ["/opt/kelvaro/kelvaro"] gives
  // that program and an empty argument text.
  const [program = process.execPath, ...launchArguments] = app.getLaunchCommand();
  // A task launches the program again. That process finds the running instance, which then opens
  // the window.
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
