import { win32 } from 'node:path';

export interface ProjectScript {
  projectPath: string;
  npmScript: string;
  keepTerminalOpen: boolean;
}

export interface TerminalCommand {
  command: string;
  args: string[];
  env?: Record<string, string>;
  /** The command line for the Windows console is quoted already. */
  windowsVerbatimArguments?: boolean;
}

const failure = 'Command failed!';

/**
 * The ways to run a script in a new terminal window, best first. The folder and the script's name are never part of a
 * string that a shell parses, except where the system leaves no other way: there the folder is quoted.
 */
export function terminalCommands(platform: string, script: ProjectScript): TerminalCommand[] {
  if (platform === 'win32') return [windowsCommand(script)];
  if (platform === 'darwin') return [macCommand(script)];
  return linuxCommands(script);
}

function linuxCommands({ projectPath, npmScript, keepTerminalOpen }: ProjectScript): TerminalCommand[] {
  const text = keepTerminalOpen
    ? `cd -- "$1" && npm run "$2"; exec bash`
    : `cd -- "$1" && npm run "$2" || { echo '${failure}'; exec bash; }`;
  const bash = ['bash', '-c', text, 'bash', projectPath, npmScript];
  return [
    { command: 'x-terminal-emulator', args: ['-e', ...bash] },
    { command: 'gnome-terminal', args: ['--', ...bash] },
    { command: 'konsole', args: ['-e', ...bash] },
    { command: 'xterm', args: ['-e', ...bash] },
  ];
}

/** Terminal types the text into the user's own shell, where nothing inside single quotes is interpreted. */
function macCommand({ projectPath, npmScript, keepTerminalOpen }: ProjectScript): TerminalCommand {
  const run = `cd '${projectPath.replaceAll("'", `'\\''`)}' && npm run ${npmScript}`;
  const text = keepTerminalOpen ? run : `${run} && exit || echo '${failure}'`;
  const appleScript = [
    'on run argv',
    'tell application "Terminal"',
    'do script (item 1 of argv)',
    'activate',
    'end tell',
    'end run',
  ];
  return { command: 'osascript', args: [...appleScript.flatMap((line) => ['-e', line]), text] };
}

/**
 * A value between exclamation marks is filled in after the console has read the command, so that nothing in it
 * is interpreted. `pushd` also changes the drive, and reaches folders of the network, if their paths have backslashes.
 */
function windowsCommand({ projectPath, npmScript, keepTerminalOpen }: ProjectScript): TerminalCommand {
  const run = `pushd "!KELVARO_PROJECT!" && npm run ${npmScript}`;
  const text = keepTerminalOpen ? run : `${run} || (echo. & echo !KELVARO_FAILURE! & pause >nul)`;
  return {
    command: 'cmd.exe',
    args: ['/d', '/s', '/c', `"start "" cmd.exe /d /s /v:on ${keepTerminalOpen ? '/k' : '/c'} "${text}""`],
    env: { KELVARO_PROJECT: win32.normalize(projectPath), KELVARO_FAILURE: failure },
    windowsVerbatimArguments: true,
  };
}
