import type { ShellWindow } from '@shell/api';
import type { EditorWindows } from '../editorWindows/EditorWindows';
import { onPageGone } from '../mainChannels';
import type { Feature, MainProcess } from '../mainProcess';
import type { HandedOffCommands } from './HandedOffCommands';
import { installCliInPath } from './installCliInPath';
import type { OpenProjectsRegistry } from './OpenProjectsRegistry';
import { readStandardInput } from './standardInput';

interface CommandLineOptions {
  registry: OpenProjectsRegistry;
  /** The whole process was started for one command. */
  isCliRunCommand: boolean;
  windows: Pick<EditorWindows, 'getArguments' | 'endCommand'>;
  handedOff: HandedOffCommands;
}

/** What a command that runs in an editor page needs of the process. */
export function registerCommandLine(
  { shell, channels, mainWindows }: MainProcess,
  { registry, isCliRunCommand, windows, handedOff }: CommandLineOptions,
): Feature {
  channels.on('app-exit', async ({ window }, exitCode) => {
    // The page's console arrives by another way than this message. After a round trip, its last lines are printed.
    await window.webContents.executeJavaScript('0').catch(() => {});
    handedOff.end(window, exitCode);
    const args = windows.getArguments(window);
    // The user's window.
    if (!args?.['run-command']) return;
    if (isCliRunCommand) shell.app.exitCode = exitCode;
    if (args['keep-open']) windows.endCommand(window);
    // Other windows may hold unsaved work.
    else if (isCliRunCommand && mainWindows.size === 1) shell.app.exit();
    else window.destroy();
  });

  channels.handle(
    'cli-write-stdout',
    ({ window }, output) =>
      new Promise((resolve, reject) => {
        if (handedOff.print(window, String(output))) resolve();
        else process.stdout.write(String(output), (error) => (error ? reject(error) : resolve()));
      }),
  );

  channels.handle('cli-read-stdin', readStandardInput);

  const watchedWindows = new WeakSet<ShellWindow>();
  channels.on('set-window-project-path', ({ window }, fileIdentifier) => {
    registry.setWindowFileIdentifier(window.id, fileIdentifier);
    if (watchedWindows.has(window)) return;
    watchedWindows.add(window);
    // No command is passed to a page that can't take it.
    onPageGone(window.webContents, () => registry.clearWindowFileIdentifier(window.id));
  });
  channels.handle('install-cli-in-path', () =>
    // A self-mounting Linux package has its executable at a different path each time.
    installCliInPath(process.env['APPIMAGE'] ?? shell.app.getLaunchCommand().at(-1)!),
  );

  return { releaseWindow: (windowId) => registry.clearWindowFileIdentifier(windowId) };
}
