/** The assistant tools on this computer. What they print to their error stream can hold credentials: it goes nowhere. */
import { accessSync, constants, statSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { delimiter, isAbsolute, join } from 'node:path';
import { inTemporaryFolder } from '../files/inTemporaryFolder';
import { target } from './install';
import { isTool, type Machine, type ToolName } from './machine';
import { startGroup } from './startGroup';

export interface RunOptions {
  timeoutMs?: number;
  /** The run is complete once this holds for its output. Until then the tool can read on. */
  until?(output: string): boolean;
  /** For a sign-in, which the user finishes in a browser: gets all that the tool prints. */
  onLoginOutput?(chunk: string): void;
}

const longestRun = 180_000;
const longestOutput = 200_000;

const passedVariables = [
  ['HOME', 'USER', 'LOGNAME', 'USERPROFILE', 'APPDATA', 'LOCALAPPDATA', 'SystemRoot', 'ComSpec', 'WINDIR'],
  ['TEMP', 'TMP', 'TMPDIR', 'LANG', 'LC_ALL'],
  ['HTTPS_PROXY', 'HTTP_PROXY', 'NO_PROXY', 'SSL_CERT_FILE', 'NODE_EXTRA_CA_CERTS'],
  ['XDG_CONFIG_HOME', 'XDG_DATA_HOME', 'XDG_RUNTIME_DIR', 'DBUS_SESSION_BUS_ADDRESS'],
].flat();

/** Programs that were started from a desktop miss what users add to the path of their shells. */
export function searchPath({ platform, home, environment }: Machine): string[] {
  const { PATH = '', APPDATA, LOCALAPPDATA } = environment;
  return [
    ...PATH.split(delimiter),
    join(home, '.local', 'bin'),
    join(home, '.antigravity', 'antigravity', 'bin'),
    ...(platform === 'win32'
      ? [
          APPDATA ? join(APPDATA, 'npm') : '',
          LOCALAPPDATA ? join(LOCALAPPDATA, 'Programs', 'Antigravity CLI') : '',
        ]
      : ['/opt/homebrew/bin', '/usr/local/bin', '/usr/bin', join(home, '.npm-global', 'bin')]),
  ].filter(isAbsolute);
}

function isExecutable(path: string): boolean {
  try {
    accessSync(path, constants.X_OK);
    return statSync(path).isFile();
  } catch {
    return false;
  }
}

const packageScripts: Partial<Record<ToolName, string>> = {
  codex: 'node_modules/@openai/codex/bin/codex.js',
  claude: 'node_modules/@anthropic-ai/claude-code/cli.js',
};

/** The path of a tool, or of Node.js and the tool's script. */
export function executable(machine: Machine, program: string): string[] | null {
  if (!isTool(program)) return null;
  const managed = target(machine, program)?.file;
  if (managed && isExecutable(managed)) return [managed];
  const isWindows = machine.platform === 'win32';
  const folders = searchPath(machine);
  for (const folder of folders) {
    const file = join(folder, isWindows ? `${program}.exe` : program);
    if (isExecutable(file)) return [file];
    // Packages have a command script there, which only the command interpreter could run.
    const script = isWindows && packageScripts[program] && join(folder, packageScripts[program]);
    if (!script || !statSync(script, { throwIfNoEntry: false })?.isFile()) continue;
    const node = folders.map((each) => join(each, 'node.exe')).find(isExecutable);
    if (node) return [node, script];
  }
  return null;
}

const notStarted = 'Could not start the assistant. Choose the provider again.';

const startTool: typeof startGroup = (command, options) => {
  try {
    return startGroup(command, options);
  } catch {
    // Its arguments are too long, or the user has canceled.
    throw new Error(notStarted);
  }
};

/** Runs a tool in an empty folder and returns what it prints. */
export async function cli(
  machine: Machine,
  program: ToolName,
  args: readonly string[],
  input: string,
  signal: AbortSignal,
  { timeoutMs = longestRun, until, onLoginOutput }: RunOptions = {},
): Promise<string> {
  signal.throwIfAborted();
  const command = executable(machine, program);
  if (!command) throw new Error('Choose the provider again to finish setting it up.');
  const { environment } = machine;
  const passed = program === 'codex' ? [...passedVariables, 'CODEX_HOME'] : passedVariables;
  const env = {
    ...Object.fromEntries(passed.flatMap((name) => (environment[name] ? [[name, environment[name]]] : []))),
    PATH: searchPath(machine).join(delimiter),
  };
  const isCodexStatus = program === 'codex' && args.join(' ') === 'login status';

  return inTemporaryFolder(join(tmpdir(), 'kelvaro-design-'), async (cwd) => {
    const run = startTool([...command, ...args], { cwd, env, signal, mayLeaveOthers: !!onLoginOutput });
    const { stdin, stdout, stderr } = run.child;
    const timer = setTimeout(run.stop, timeoutMs);
    let output = '';
    let isOversize = false;
    let isComplete = !until;
    stdout.setEncoding('utf8').on('data', (chunk: string) => {
      if (onLoginOutput) return onLoginOutput(chunk);
      if (isOversize || output.length + chunk.length > longestOutput) {
        isOversize = true;
        return run.stop();
      }
      output += chunk;
      if (isComplete || !until?.(output)) return;
      isComplete = true;
      stdin.end();
    });
    stderr.setEncoding('utf8').on('data', (chunk: string) => {
      // That is where this tool says who is signed in.
      if (isCodexStatus && /chatgpt/i.test(chunk)) output = 'ChatGPT';
      onLoginOutput?.(chunk);
    });
    if (until) stdin.write(input);
    else if (!onLoginOutput) stdin.end(input);

    const status = await run.ended.catch(() => undefined).finally(() => clearTimeout(timer));
    if (status === undefined || signal.aborted) throw new Error(notStarted);
    if (status === 0 && !isOversize && isComplete) return output.trim();
    if (program === 'claude' && /account is on hold/i.test(output))
      throw new Error('Your Claude account is on hold. Open your account on claude.ai to see why.');
    if (isCodexStatus) throw new Error('Sign in with ChatGPT first.');
    throw new Error(`${program} did not finish. Check your account and usage limits or reconnect.`);
  });
}
