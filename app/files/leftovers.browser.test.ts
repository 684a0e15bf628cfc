/** What the program writes beside the user's files, and in the temporary folder that all users share. */
import { spawnSync } from 'node:child_process';
import {
  cpSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  rmSync,
  statSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { openDesktopEditor } from '@editor/app-desktop/testing/openDesktopEditor';
import { runPaletteCommand } from '@editor/app-desktop/testing/visitEditors';
import { expect, onTestFinished, test, vi } from 'vitest';
import { makePartialPath, writer } from './partialFiles';

// User ids and the permission bits checked below don't exist on Windows, where process.getuid is
// undefined.
test.runIf(process.getuid)(
  'a preview is private, and opening a project clears what a killed process left',
  async () => {
    const home = mkdtempSync(join(tmpdir(), 'kelvaro-leftovers-'));
    const [game, shared, documents] = ['game', 'shared', 'documents'].map((name) => join(home, name)) as [
      string,
      string,
      string,
    ];
    for (const folder of [shared, documents]) mkdirSync(folder);
    cpSync('app/www/templates/blank-2d', game, { recursive: true });
    const { pid } = spawnSync(process.execPath, ['-e', '']);
    // Only the process id at the end changes: 1a2b3c4d-500 becomes 1a2b3c4d-700 if the child was
    // 700. The computer's part has to stay, since files of other computers are never taken for
    // abandoned.
    const killed = writer.replace(/\d+$/, `${pid}`);
    const leftover = makePartialPath(join(game, 'assets', 'hero.png')).replace(writer, killed);
    const save = join(game, `blank-2d.json.saving-${killed}`);
    // It shares the prefix of partial files but lacks the random id that follows, so it has to
    // stay.
    const ofUser = join(game, 'assets', '.kelvaro-partial-notes');
    for (const folder of [join(game, 'assets'), save]) mkdirSync(folder, { recursive: true });
    for (const path of [leftover, join(save, '0'), ofUser]) writeFileSync(path, '');

    // Another user has put links where the program may look for its own folders.
    const letters = ['1-1', `${pid}-1`].map((name) => join(documents, name));
    // These are what a clean-up would find if it followed the links; one bears the id of the
    // exited process.
    for (const folder of letters) mkdirSync(folder);
    for (const name of ['VNTMP-', 'VNGeneratedEventsFunctions-'])
      symlinkSync(documents, join(shared, name + process.getuid!()));
    // Temporary folders are looked up through this variable, so it is set before the editor
    // starts.
    vi.stubEnv('TMPDIR', shared);
    const editor = await openDesktopEditor(home, join(game, 'blank-2d.json'));
    // Registered before the first check, so that a failing test cleans up too. The editor closes
    // first, as it works in the folder that is then removed.
    onTestFinished(async () => {
      await editor.close();
      vi.unstubAllEnvs();
      rmSync(home, { recursive: true, force: true, maxRetries: 10 });
    });
    await editor.page.waitForSelector('#toolbar-preview-button:enabled');
    await expect.poll(() => [leftover, save, ofUser].map(existsSync)).toEqual([false, false, true]);

    await runPaletteCommand('Launch new preview')(editor.page);
    const preview = await editor.waitForPage((page) => page.url().includes('//play-'));
    await preview.waitForSelector('canvas');
    // The planted link has only one number after its prefix, so it isn't counted as a preview
    // folder.
    const folders = readdirSync(shared).filter((name) => /^VNTMP-\d+-\d/.test(name));
    expect(folders).toHaveLength(1);
    expect(statSync(join(shared, folders[0]!)).mode & 0o777).toBe(0o700);
    // The same two names must be left: nothing was written or removed through the links.
    expect(readdirSync(documents)).toEqual(letters.map((path) => path.slice(documents.length + 1)).sort());
  },
);
