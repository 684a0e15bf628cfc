/*
 * Checks how the command-line link or PATH entry is made on each platform, without ever starting a
 * real program. The Linux link tests work on real temporary folders, while the Windows and
 * elevation tests pass in a recording runner, then look at the arguments it was given and at the
 * message that the user would get.
 */
import { mkdtempSync, readlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { elevateUnixSymlink, installCliInPath } from './installCliInPath';

/** Records what would be run, and fails with the given error. */
function recordRuns(error?: object) {
  const runs: string[][] = [];
  const run = async (program: string, args: string[]) => {
    // Recorded before the error is thrown, so that a test of a failing run can still inspect what
    // was attempted.
    runs.push([program, ...args]);
    if (error) throw error;
  };
  return { runs, run };
}

test('the link is made, and replaces an older one', async () => {
  // The inner folder doesn't exist yet, so the installation has to create it.
  const binFolder = join(mkdtempSync(join(tmpdir(), 'kelvaro-bin-')), 'bin');
  // The second pass finds the link of the first. Creating a symbolic link over an existing one
  // fails, so success depends on the old one being removed.
  for (const executable of ['/opt/old', '/opt/new']) {
    const result = await installCliInPath(executable, { platform: 'linux', binFolder });
    expect(result).toEqual({ status: 'success', message: 'Kelvaro CLI available as "varnoth".' });
  }
  expect(readlinkSync(join(binFolder, 'varnoth'))).toBe('/opt/new');
});

test('a conflicting file is reported', async () => {
  // A plain file stands where the folder should be. Creating the folder fails with a code other
  // than EACCES or EPERM, so no administrator is asked and the error is reported directly.
  const file = join(mkdtempSync(join(tmpdir(), 'kelvaro-bin-')), 'file');
  writeFileSync(file, '');
  const { status, message } = await installCliInPath('/opt/new', { platform: 'linux', binFolder: file });
  expect(status).toBe('error');
  expect(message).toContain(`Could not create "${file}/varnoth": `);
});

test('on Windows the folder is passed to the script as data, whatever its name', async () => {
  const { runs, run } = recordRuns();
  // PowerShell also accepts the typographic apostrophe as a quote, so either character could end a
  // quoted string in the script.
  const folder = "C:\\Users\\O’Brien's";
  const result = await installCliInPath(`${folder}\\kelvaro.exe`, { platform: 'win32', run });
  expect(result.message).toBe('Kelvaro added to PATH. Open a new terminal to use the CLI.');
  const script = runs[0]?.at(-1) ?? '';
  expect(script).toContain(Buffer.from(folder).toString('base64'));
  expect(script).not.toContain('Brien');

  const failed = await installCliInPath('C:\\k.exe', {
    platform: 'win32',
    run: recordRuns(new Error('no')).run,
  });
  expect(failed).toEqual({ status: 'error', message: 'Failed to update PATH: no' });
});

test.each([
  ['linux', { code: 126, message: '' }, 'Kelvaro CLI installation was cancelled.'],
  ['darwin', { code: 1, message: 'User canceled. (-128)' }, 'Kelvaro CLI installation was cancelled.'],
  [
    'linux',
    { code: 'ENOENT', message: 'no pkexec' },
    'Could not create "/usr/local/bin/varnoth". Run manually: sudo mkdir -p "/usr/local/bin" && sudo ln -sf "/opt/it\'s here" "/usr/local/bin/varnoth"',
  ],
])(
  'without the right to make the link an administrator is asked (%s, %j)',
  async (platform, error, message) => {
    const { runs, run } = recordRuns(error);
    const result = await elevateUnixSymlink("/opt/it's here", '/usr/local/bin/varnoth', { platform, run });
    expect(result).toEqual({ status: 'error', message });
    // The name arrives whole, whatever shell reads it.
    expect(JSON.stringify(runs[0])).toContain(platform === 'darwin' ? 'administrator privileges' : 'pkexec');
    // The shell form of a quote inside single quotes is '\''. For macOS the command is also a
    // string literal of AppleScript, which doubles the backslash.
    expect(runs[0]?.at(-1)).toContain(
      platform === 'darwin' ? "'/opt/it'\\\\''s here'" : "'/opt/it'\\''s here'",
    );
  },
);
