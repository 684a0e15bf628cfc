import type { ShellWindow } from '@shell/api';
import type { AppArguments } from '../channels';
import { sendEvent } from '../mainChannels';
import { normalizeFileIdentifier, type OpenProjectsRegistry } from './OpenProjectsRegistry';

/** These are forwarded with a command that another process runs. */
const forwardedCommandOptionNames = ['json', 'dry-run', 'read-only', 'results-path'] as const;

export function isCliProjectAlreadyOpenElsewhere(
  args: AppArguments,
  registry: OpenProjectsRegistry,
): boolean {
  const project = normalizeFileIdentifier(args._[0]);
  return project !== null && registry.readOpenProjectFileIdentifiers().includes(project);
}

/** The editor window that has the project of a command open. */
export function findWindowForCliCommand(
  args: AppArguments,
  mainWindows: Iterable<ShellWindow>,
  registry: OpenProjectsRegistry,
): ShellWindow | undefined {
  const project = normalizeFileIdentifier(args._[0]);
  return [...mainWindows].find(
    ({ id }) => project && normalizeFileIdentifier(registry.getWindowFileIdentifier(id)) === project,
  );
}

/** Forwards a command to the editor window that has its project open. */
export function routeCliCommandToLiveEditor(window: ShellWindow, args: AppArguments): void {
  const commandArgs = args['cmd-args'];
  const commandOptions = forwardedCommandOptionNames
    .filter((name) => args[name] !== undefined)
    .map((name) => [name, args[name]] as const);
  sendEvent(window.webContents, 'run-cli-command', {
    commandName: args['run-command'] ?? '',
    ...(commandArgs !== undefined && { commandArgs: [commandArgs].flat() }),
    fileIdentifier: normalizeFileIdentifier(args._[0]) ?? '',
    commandOptions: Object.fromEntries(commandOptions),
  });
  window.focus();
}
