import { resolve } from 'node:path';
import type { ShellWindow } from '@shell/api';
import type { AppArguments, CliCommand } from '../channels';
import { sendEvent } from '../mainChannels';
import { normalizeFileIdentifier, type OpenProjectsRegistry } from './OpenProjectsRegistry';

/** These travel with a command that another process runs. */
const forwardedCommandOptionNames = ['json', 'dry-run', 'read-only', 'results-path'] as const;

export function isCliProjectAlreadyOpenElsewhere(
  args: AppArguments,
  registry: OpenProjectsRegistry,
): boolean {
  const project = normalizeFileIdentifier(args._[0]);
  return project !== null && registry.readOpenProjectFileIdentifiers().includes(project);
}

/** Paths become absolute; data written in place of a path, and "-" for the standard input, stay as they are. */
function resolveCommandArgsPaths(commandArgs: string | string[], workingDirectory: string): string[] {
  return [commandArgs].flat().map((value) => {
    const text = value.trim();
    return text === '' || text === '-' || /^[[{]/.test(text) ? value : resolve(workingDirectory, text);
  });
}

/** Hands a command to the editor window that has its project open. False when there is none. */
export function routeCliCommandToLiveEditor({
  args,
  workingDirectory,
  mainWindows,
  registry,
}: {
  args: AppArguments;
  /** Where the command was typed: its paths are meant from there. */
  workingDirectory: string;
  mainWindows: Iterable<ShellWindow>;
  registry: OpenProjectsRegistry;
}): boolean {
  const commandName = args['run-command'];
  const fileIdentifier = normalizeFileIdentifier(args._[0], workingDirectory);
  if (!commandName || !fileIdentifier) return false;
  const window = [...mainWindows].find(({ id }) => registry.getWindowFileIdentifier(id) === fileIdentifier);
  if (!window) return false;

  const resultsPath = args['results-path'];
  const commandOptions: CliCommand['commandOptions'] = {
    ...Object.fromEntries(
      forwardedCommandOptionNames
        .filter((name) => args[name] !== undefined)
        .map((name) => [name, args[name]] as const),
    ),
    ...(resultsPath && { 'results-path': resolve(workingDirectory, resultsPath) }),
  };
  const commandArgs = args['cmd-args'];
  sendEvent(window.webContents, 'run-cli-command', {
    commandName,
    ...(commandArgs !== undefined && {
      commandArgs: resolveCommandArgsPaths(commandArgs, workingDirectory),
    }),
    fileIdentifier,
    commandOptions,
  });
  window.focus();
  return true;
}
