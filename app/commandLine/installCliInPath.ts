/*
 * Makes the program startable by name from a terminal. On Windows it adds the executable's folder
 * to the user's PATH through a PowerShell script; elsewhere it creates a symbolic link, and
 * repeats that with administrator rights when the first attempt is denied. Each path catches its
 * errors and turns them into a result with a message, so callers look at the status instead of
 * catching. Platform, program runner and link folder can be replaced by the caller, which lets
 * tests run any branch on any system.
 */
import { execFile } from 'node:child_process';
import { mkdirSync, rmSync, symlinkSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { promisify } from 'node:util';
import { ProductConfig } from '../ProductConfig';

export interface InstallationResult {
  status: 'success' | 'error';
  message: string;
}

/** Runs a program to completion; rejects with an error that has its exit code. */
export type RunProgram = (program: string, args: string[]) => Promise<unknown>;

/**
 * What the installation takes from its surroundings. The Windows branch has no use for the folder,
 * and the elevation gets the finished link path instead.
 */
interface System {
  platform: string;
  run: RunProgram;
  binFolder: string;
}

const cliName = 'varnoth';
const { productName } = ProductConfig;

const success = (message: string): InstallationResult => ({ status: 'success', message });
const failure = (message: string): InstallationResult => ({ status: 'error', message });
/**
 * Shared by the direct and the elevated way, so the user reads the same message whichever one made
 * the link.
 */
const linkMade = success(`${productName} CLI available as "${cliName}".`);

/** Quotes an argument for a command shell. */
const shellQuote = (value: string): string => `'${value.replaceAll("'", `'\\''`)}'`;

/** Lets the program be started by name from any terminal. It never rejects: the message is for the user. */
export function installCliInPath(
  executable: string,
  system: Partial<System> = {},
): Promise<InstallationResult> {
  // The promisified execFile takes the arguments as a list and starts no shell, so they need no
  // quoting at this level. It rejects when the program can't be started or exits with a code other
  // than zero.
  const { platform = process.platform, run = promisify(execFile), binFolder = '/usr/local/bin' } = system;
  return platform === 'win32'
    ? installCliInPathOnWindows(executable, run)
    : installCliInPathOnUnix(executable, { platform, run, binFolder });
}

/** Names in the entry, such as "%USERPROFILE%", must stay names: so it is read and written as it stands. */
const windowsScript = (folder: string): string => `
$ErrorActionPreference = 'Stop'
$folder = [Text.Encoding]::UTF8.GetString([Convert]::FromBase64String('${Buffer.from(folder).toString('base64')}'))
$key = [Microsoft.Win32.Registry]::CurrentUser.CreateSubKey('Environment')
$parts = @($key.GetValue('Path', '', 'DoNotExpandEnvironmentNames') -split ';' | Where-Object { $_ })
if ($parts -notcontains $folder) {
  $key.SetValue('Path', (($parts + $folder) -join ';'), [Microsoft.Win32.RegistryValueKind]::ExpandString)
}
$key.Close()
$broadcast = Add-Type -Name Broadcast -Namespace Kelvaro -PassThru -MemberDefinition '[DllImport("user32.dll", CharSet = CharSet.Auto)] public static extern IntPtr SendMessageTimeout(IntPtr window, uint message, UIntPtr wide, string text, uint flags, uint timeout, out UIntPtr result);'
$result = [UIntPtr]::Zero
[void]$broadcast::SendMessageTimeout([IntPtr]0xffff, 0x1A, [UIntPtr]::Zero, 'Environment', 2, 5000, [ref]$result)
`;

async function installCliInPathOnWindows(executable: string, run: RunProgram): Promise<InstallationResult> {
  try {
    // PATH lists folders, so the last separator and the file name are cut off: "C:\Apps\k.exe"
    // becomes "C:\Apps". Either kind of slash counts.
    const script = windowsScript(executable.replace(/[\\/][^\\/]*$/, ''));
    await run('powershell.exe', ['-NoProfile', '-ExecutionPolicy', 'Bypass', '-Command', script]);
    return success(`${productName} added to PATH. Open a new terminal to use the CLI.`);
  } catch (error) {
    return failure(`Failed to update PATH: ${(error as Error).message}`);
  }
}

async function installCliInPathOnUnix(executable: string, system: System): Promise<InstallationResult> {
  const link = join(system.binFolder, cliName);
  try {
    mkdirSync(dirname(link), { recursive: true });
    // An existing link would make the next call fail with EEXIST. With force, a missing one is no
    // error, so a first installation passes too.
    rmSync(link, { force: true });
    symlinkSync(executable, link);
    return linkMade;
  } catch (error) {
    const { code, message } = error as NodeJS.ErrnoException;
    // Only a lack of rights is worth asking an administrator about. Other errors, such as a file
    // in place of the folder, are reported as they are.
    if (code === 'EACCES' || code === 'EPERM') return elevateUnixSymlink(executable, link, system);
    return failure(`Could not create "${link}": ${message}`);
  }
}

/** Asks the system to ask for an administrator. */
export async function elevateUnixSymlink(
  executable: string,
  link: string,
  { platform, run }: Omit<System, 'binFolder'>,
): Promise<InstallationResult> {
  const folder = dirname(link);
  // This text is read by a shell, so each path is quoted. The options -p and -f let it succeed
  // when the folder or an older link exists.
  const command = `mkdir -p ${shellQuote(folder)} && ln -sf ${shellQuote(executable)} ${shellQuote(link)}`;
  try {
    if (platform === 'darwin')
      await run('osascript', [
        '-e',
        `do shell script ${JSON.stringify(command)} with administrator privileges`,
      ]);
    else await run('pkexec', ['sh', '-c', command]);
    return linkMade;
  } catch (error) {
    const { code, message } = error as { code?: unknown; message: string };
    // osascript tells of a cancelled dialog only in its message, while pkexec uses exit codes 126
    // and 127. If pkexec is not installed, the code is the string "ENOENT", which matches neither
    // and leads to the manual instructions.
    const isCancelled =
      platform === 'darwin' ? /-128|user canceled/i.test(message) : code === 126 || code === 127;
    if (isCancelled) return failure(`${productName} CLI installation was cancelled.`);
    return failure(
      `Could not create "${link}". Run manually: sudo mkdir -p "${folder}" && sudo ln -sf "${executable}" "${link}"`,
    );
  }
}
