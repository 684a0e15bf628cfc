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

/** Forwards a command to the editor window that has its project open. False when there is none. */
export function routeCliCommandToLiveEditor({
  args,
  mainWindows,
  registry,
}: {
  args: AppArguments;
  mainWindows: Iterable<ShellWindow>;
  registry: OpenProjectsRegistry;
}): boolean {
  const commandName = args['run-command'];
  const fileIdentifier = normalizeFileIdentifier(args._[0]);
  if (!commandName || !fileIdentifier) return false;
  const window = [...mainWindows].find(
    ({ id }) => normalizeFileIdentifier(registry.getWindowFileIdentifier(id)) === fileIdentifier,
  );
  if (!window) return false;

  const commandArgs = args['cmd-args'];
  const commandOptions = forwardedCommandOptionNames
    .filter((name) => args[name] !== undefined)
    .map((name) => [name, args[name]] as const);
  sendEvent(window.webContents, 'run-cli-command', {
    commandName,
    ...(commandArgs !== undefined && { commandArgs: [commandArgs].flat() }),
    fileIdentifier,
    commandOptions: Object.fromEntries(commandOptions),
  });
  window.focus();
  return true;
}
