/*
 * Checks replaceTogether and finishReplacing on real files, with real processes that get killed, a
 * full or read-only disk, and plans that no save would have written. The modules are bundled once
 * into a library in a temporary root, because the child processes run in plain Node and import it
 * from there. Tests get a new folder below that root, write their script there or in the root, and
 * compare what is on disk afterwards. The variables for the folder and its main file are shared
 * and set before each test, so helpers that use them work only inside a test.
 */
import { spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import {
  chmodSync,
  existsSync,
  linkSync,
  lstatSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { setTimeout as delay } from 'node:timers/promises';
import { rolldown } from 'rolldown';
import { afterAll, beforeAll, beforeEach, describe, expect, test } from 'vitest';
import { finishReplacing, replaceTogether } from './replaceTogether';

const root = mkdtempSync(join(tmpdir(), 'replace-together-'));
const library = join(root, 'replaceTogether.mjs');
let folder: string;
let game: string;

// The entry exports both modules again by absolute path, so scripts can import replaceFile as well
// as replaceTogether from the one bundle.
beforeAll(async () => {
  const entry = join(root, 'entry.ts');
  const modules = ['replaceFile', 'replaceTogether'].map((name) => join(import.meta.dirname, `${name}.ts`));
  writeFileSync(entry, modules.map((module) => `export * from ${JSON.stringify(module)};`).join('\n'));
  const build = await rolldown({ input: entry, platform: 'node' });
  await build.write({ file: library });
  // mkdtemp lets only the owner in. The test that runs its script as another user needs to get
  // through this folder to the library.
  chmodSync(root, 0o755);
});
beforeEach(() => {
  folder = mkdtempSync(join(root, 'project-'));
  game = join(folder, 'game.json');
});
afterAll(() => rmSync(root, { recursive: true, force: true }));

/** A script that saves projects in a process of its own. */
const makeScript = (code: string): string => {
  // The script lies in the test's own folder, so it shows up when a test lists that folder.
  const script = join(folder, 'save.mjs');
  writeFileSync(script, `import { replaceTogether } from ${JSON.stringify(library)};\n${code}`);
  return script;
};

const noOwnDisk = 'A disk of its own can only be made on Linux.';
/** Runs a command with the folder mounted as a disk. */
const onOwnDisk = (diskOptions: string, ...command: string[]) =>
  spawnSync(
    'unshare',
    ['-rm', 'sh', '-c', `mount -t tmpfs -o ${diskOptions} none "$0" && exec "$@"`, folder, ...command],
    { encoding: 'utf8' },
  );

describe('Whoever opens the files', () => {
  // Odd versions write odd.json and even ones remove it, so a mix of two saves shows in the
  // contents as well as in which files exist.
  test('finds all of the same save, whenever the process was killed', async () => {
    // A version is printed only after its save has resolved. The number of printed lines is
    // therefore the number of saves that must have survived.
    const script = makeScript(`
      const [folder] = process.argv.slice(2);
      for (let version = 1; ; version++) {
        const content = version + '\\n' + 'x'.repeat(50_000);
        const odd = folder + '/layouts/odd.json';
        const files = ['game.json', 'layouts/a.json', 'layouts/b.json', 'externalEvents/c.json']
          .map((name) => ({ path: folder + '/' + name, content }));
        await replaceTogether(folder + '/game.json', version % 2
          ? { files: [...files, { path: odd, content }], removed: [] }
          : { files, removed: [odd] });
        process.stdout.write(version + '\\n');
      }`);

    const saveAndKill = async (time: number): Promise<void> => {
      const project = mkdtempSync(join(root, 'killed-'));
      const child = spawn(process.execPath, [script, project], { stdio: ['ignore', 'pipe', 'inherit'] });
      let output = '';
      child.stdout.on('data', (data) => {
        output += data;
      });
      // Before the first save is complete there may be no main file to read.
      await once(child.stdout, 'data');
      await delay(time);
      child.kill('SIGKILL');
      // Unlike "exit", "close" comes after the output has been read to its end, so no printed
      // version is missed.
      await once(child, 'close');

      // The kill can fall between two moves, when the files are still of different versions. This
      // call completes the change if it was committed.
      await finishReplacing(join(project, 'game.json'));
      const read = (name: string) => readFileSync(join(project, name), 'utf8').split('\n')[0];
      const version = Number(read('game.json'));
      expect(version).toBeGreaterThanOrEqual(output.trim().split('\n').length);
      for (const name of ['layouts/a.json', 'layouts/b.json', 'externalEvents/c.json'])
        expect(Number(read(name))).toBe(version);
      expect(existsSync(join(project, 'layouts/odd.json'))).toBe(version % 2 === 1);
      // Neither the folder of an uncommitted save nor that of a finished plan may remain.
      expect(readdirSync(project).sort()).toEqual(['externalEvents', 'game.json', 'layouts']);
    };
    // The random delay of up to 30 ms lets the 40 kills hit different steps of a save.
    for (let round = 0; round < 10; round++)
      await Promise.all([0, 1, 2, 3].map(() => saveAndKill(Math.random() * 30)));
  });

  test('finds the old ones when the disk is full', async (context) => {
    // A trial run of a command that does nothing tells whether such a disk can be mounted here.
    if (onOwnDisk('size=1m', 'true').status !== 0) return context.skip(noOwnDisk);
    // The script can't lie in the test's folder, as the mounted disk hides what was there.
    const script = join(root, 'full.mjs');
    // The disk holds 1,048,576 bytes. The first save takes 400,000, and the second would need
    // 800,000 more while the old files are still there, so it fails. The last needs 420,000 beside
    // the old 400,000, which fits only if the failed save has cleared away its part.
    writeFileSync(
      script,
      `import { readdirSync, readFileSync } from 'node:fs';
      import { replaceTogether } from ${JSON.stringify(library)};
      const [folder] = process.argv.slice(2);
      const save = (length) => replaceTogether(folder + '/game.json', { removed: [], files: [
        { path: folder + '/game.json', content: 'x'.repeat(length) },
        { path: folder + '/layouts/a.json', content: 'x'.repeat(length) },
      ]});
      await save(200_000);
      const code = await save(400_000).then(() => 'saved', (error) => error.code);
      const left = readdirSync(folder);
      const sizes = ['game.json', 'layouts/a.json'].map((name) => readFileSync(folder + '/' + name).length);
      await save(210_000);
      console.log(JSON.stringify([code, sizes, left]));`,
    );
    // The mount exists only for this command, so the script has to look at the files itself and
    // print what it finds.
    const { stdout, stderr } = onOwnDisk('size=1m', process.execPath, script, folder);
    // If the last save failed, its error would end the script and appear here.
    expect(stderr).toBe('');
    expect(JSON.parse(stdout)).toEqual(['ENOSPC', [200_000, 200_000], ['game.json', 'layouts']]);
  });

  test.skipIf(process.platform === 'win32')('finds the old ones when one may not be written', () => {
    mkdirSync(join(folder, 'layouts'));
    for (const name of ['game.json', 'layouts/a.json']) writeFileSync(join(folder, name), 'old');
    const script = makeScript(`
      const [folder] = process.argv.slice(2);
      const files = ['game.json', 'layouts/a.json'].map((name) => ({ path: folder + '/' + name, content: 'new' }));
      const outcome = replaceTogether(folder + '/game.json', { files, removed: [] });
      console.log(await outcome.then(() => 'saved', (error) => error.code));`);
    // The folder and the main file stay writable for the other user, so that only the layouts
    // folder stands in the way. The save has to notice this before the commit, or the main file
    // would already be new.
    chmodSync(folder, 0o777);
    chmodSync(join(folder, 'game.json'), 0o666);
    chmodSync(join(folder, 'layouts'), 0o555);
    // Permissions don't apply to root.
    const user = process.getuid?.() === 0 ? { uid: 65534, gid: 65534 } : {};
    const { stdout } = spawnSync(process.execPath, [script, folder], { encoding: 'utf8', ...user });
    // Without this, the cleanup at the end couldn't delete the file in the folder.
    chmodSync(join(folder, 'layouts'), 0o755);
    expect(stdout.trim()).toBe('EACCES');
    expect(readFileSync(game, 'utf8')).toBe('old');
    expect(readdirSync(folder).sort()).toEqual(['game.json', 'layouts', 'save.mjs']);
  });
});

// The second path lies in two folders that don't exist. The reason has to be the read-only disk
// there too, not the missing folder.
test('reports a read-only disk, also for folders that would be new', (context) => {
  if (onOwnDisk('ro', 'true').status !== 0) return context.skip(noOwnDisk);
  const script = join(root, 'readOnly.mjs');
  writeFileSync(
    script,
    `import { replaceTogether } from ${JSON.stringify(library)};
    for (const name of ['game.json', 'new/folder/game.json']) {
      const path = process.argv[2] + '/' + name;
      const saving = replaceTogether(path, { files: [{ path, content: 'new' }], removed: [] });
      console.log(await saving.then(() => 'saved', (error) => error.code));
    }`,
  );
  expect(onOwnDisk('ro', process.execPath, script, folder).stdout).toBe('EROFS\nEROFS\n');
});

describe('A plan that is found beside a project', () => {
  // The project is one level down, so that a path with ".." still ends in this test's folder.
  const at = (name: string) => join(folder, 'project', name);
  const read = (name: string) => readFileSync(at(name), 'utf8');
  const write = (name: string, content: string) => {
    mkdirSync(dirname(at(name)), { recursive: true });
    writeFileSync(at(name), content);
  };
  // A string is written as it is, which allows a plan that isn't valid JSON. The file 0 is what
  // the first target would receive.
  const leavePlan = (plan: unknown) => {
    write('game.json.saved/0', 'planned');
    write('game.json.saved/plan.json', typeof plan === 'string' ? plan : JSON.stringify(plan));
  };
  const save = (removed: string[] = []) =>
    replaceTogether(at('game.json'), { files: [{ path: at('game.json'), content: 'saved' }], removed });
  beforeEach(() => write('game.json', 'sound'));

  // These names fail for different reasons: they lead out of the project, lie outside of its
  // folders for parts, don't end in .json, or pass through a link that leads elsewhere.
  test.each([
    '../outside.json',
    '.git/config',
    'package.json',
    'link/outside.json',
    'layouts/notes.txt',
    'layouts/link/outside.json',
    'externalEvents/outside.json',
  ])('does not touch %s, and neither does a save', async (name) => {
    mkdirSync(at('layouts'));
    // The links lead to the folder above the project. Windows creates junctions without special
    // rights, and other systems ignore the type.
    for (const link of ['link', 'layouts/link', 'externalEvents']) symlinkSync(folder, at(link), 'junction');
    write(name, 'mine');
    // A plan can do harm in two ways, by overwriting a file or by removing it. The choice
    // "replace" rules out that the file is spared merely for being newer.
    for (const plan of [
      { targets: [name], removed: [] },
      { targets: [], removed: [name] },
    ]) {
      leavePlan(plan);
      await finishReplacing(at('game.json'), 'replace');
    }
    // A foreign file among the removed ones is skipped and the save succeeds, whereas one that is
    // to be written makes the save fail.
    await save([at(name)]);
    const files = [{ path: at(name), content: 'theirs' }];
    await expect(replaceTogether(at('game.json'), { files, removed: [] })).rejects.toThrow(
      'not in the folders',
    );
    expect(read(name)).toBe('mine');
  });

  test.each<[string, () => void]>([
    ['is cut off', () => leavePlan('{"targets": [')],
    ['is null', () => leavePlan(null)],
    ['names no files', () => leavePlan({ targets: [1], removed: 'all' })],
    ['is a plain file', () => write('game.json.saved', 'a backup')],
  ])('and %s keeps it neither from opening nor from being saved', async (_title, damage) => {
    damage();
    expect(await finishReplacing(at('game.json'))).toEqual([]);
    expect(read('game.json')).toBe('sound');
    await save();
    expect(read('game.json')).toBe('saved');
    // What had the plan's name is renamed and not deleted, since it could be a backup of the user.
    expect(readdirSync(at('.')).sort()).toEqual(['game.json', expect.stringMatching(/^game\.json\.saved-/)]);
  });

  test.each([
    ['keep', 'sound'],
    ['replace', 'planned'],
  ] as const)('waits for a choice before it goes over a newer file: %s', async (choice, content) => {
    // A version is made of modification time and size. The main file has 5 bytes, so it can't
    // match a recorded size of 3, whatever its time.
    leavePlan({ targets: ['game.json'], removed: [], versions: { 'game.json': '1000-3' } });
    expect(await finishReplacing(at('game.json'))).toEqual(['game.json']);
    expect(read('game.json')).toBe('sound');
    await finishReplacing(at('game.json'), choice);
    // Both choices use up the plan, so the question isn't asked again.
    expect([read('game.json'), await finishReplacing(at('game.json'))]).toEqual([content, []]);
  });
});

test('opening a project clears what killed processes left, and nothing else', async () => {
  // Both stop in the middle: one waits, one is killed.
  const script = join(root, 'interrupted.mjs');
  // The write never ends, so the temporary file stays open and unrenamed. The output comes once
  // that file exists, and the timer keeps the process alive.
  writeFileSync(
    script,
    `
    import { replaceFile, replaceTogether } from ${JSON.stringify(library)};
    const [folder] = process.argv.slice(2);
    void replaceFile(folder + '/assets/image/hero.png', () => {
      console.log('writing');
      return new Promise(() => setInterval(() => {}, 1000));
    });`,
  );
  const images = join(folder, 'assets', 'image');
  mkdirSync(images, { recursive: true });
  const start = async () => {
    const child = spawn(process.execPath, [script, folder], { stdio: ['ignore', 'pipe', 'inherit'] });
    await once(child.stdout, 'data');
    return child;
  };
  // Both have to run before one is killed: replaceFile clears a folder before its first write
  // there, so a later start could remove the file of the dead process itself.
  const [running, killed] = [await start(), await start()];
  try {
    killed.kill('SIGKILL');
    await once(killed, 'close');
    const find = (processId?: number) =>
      readdirSync(images).filter((name) => name.includes(`-${processId}-`));
    expect([find(running.pid), find(killed.pid)]).toEqual([[expect.anything()], [expect.anything()]]);

    // A save writes into a folder that is named in the same way.
    const leaveSave = (processId?: number) => {
      // The part that stands for the computer is taken from a real temporary file, so that the
      // folder's name looks like one from the same machine.
      const [, computer] = /partial-([\da-f]+)-/.exec(find(running.pid)[0]!)!;
      const path = `${game}.saving-${computer}-${processId}`;
      mkdirSync(path);
      writeFileSync(join(path, '0'), 'new');
      return path;
    };
    const saves = [running, killed].map(({ pid }) => leaveSave(pid));
    // These names only resemble those of temporary files.
    const ofUser = ['.kelvaro-partial-notes', 'hero.png.saving'].map((name) => join(images, name));
    for (const path of ofUser) writeFileSync(path, 'mine');

    await finishReplacing(game);
    expect([find(running.pid), find(killed.pid)]).toEqual([[expect.anything()], []]);
    // The save of the living process has to stay, as it could still be going on.
    expect([...saves, ...ofUser].map(existsSync)).toEqual([true, false, true, true]);
  } finally {
    running.kill('SIGKILL');
  }
});

test('keeps apart what two windows save at once', async () => {
  const paths = ['game.json', 'layouts/a.json', 'layouts/b.json'].map((name) => join(folder, name));
  const save = (content: string) =>
    replaceTogether(game, { files: paths.map((path) => ({ path, content })), removed: [] });
  // The saves queue up in the order of the calls, so the last one wins in all three files.
  await Promise.all(['one', 'two', 'three'].map(save));
  expect(paths.map((path) => readFileSync(path, 'utf8'))).toEqual(['three', 'three', 'three']);
});

test('writes only what has changed, and always the main file', async () => {
  const scene = join(folder, 'layouts/scene.json');
  const save = () =>
    replaceTogether(game, {
      files: [
        { path: game, content: 'game' },
        { path: scene, content: 'scene' },
      ],
      removed: [],
    });
  await save();
  // A replaced file is a new one with another inode, while a skipped file keeps its own. Equal
  // contents alone wouldn't show the difference.
  const before = { game: statSync(game).ino, scene: statSync(scene).ino };
  await save();
  expect(statSync(scene).ino).toBe(before.scene);
  expect(statSync(game).ino).not.toBe(before.game);
});

test('removes no file that it keeps under another spelling of its name', async () => {
  const former = join(folder, 'layouts/Menu.json');
  const scene = join(folder, 'layouts/menu.json');
  mkdirSync(join(folder, 'layouts'));
  writeFileSync(former, 'scene');
  // One file has both names anyway where the disk ignores case.
  if (!existsSync(scene)) linkSync(former, scene);
  // The first round leaves the file unwritten and the second replaces it. In both, the two names
  // have to be compared before anything is moved, because afterwards a hard link would no longer
  // be the same file.
  for (const content of ['scene', 'changed']) {
    await replaceTogether(game, { files: [{ path: scene, content }], removed: [former] });
    expect([existsSync(former), readFileSync(scene, 'utf8')]).toEqual([true, content]);
  }
});

test.skipIf(process.platform === 'win32')(
  'leaves permissions and the link to a project as they are',
  async () => {
    const real = join(folder, 'elsewhere', 'real.json');
    const scene = join(folder, 'layouts', 'scene.json');
    for (const path of [real, scene]) {
      mkdirSync(dirname(path));
      writeFileSync(path, 'old');
      // Set explicitly, because the mode given on creation is reduced by the umask.
      chmodSync(path, 0o664);
    }
    symlinkSync(real, game);
    const files = [game, scene].map((path) => ({ path, content: 'new' }));
    // The new content goes to the link's target, and the link itself stays.
    await replaceTogether(game, { files, removed: [], followsLink: true });
    expect(lstatSync(game).isSymbolicLink()).toBe(true);
    for (const path of [real, scene])
      expect([readFileSync(path, 'utf8'), statSync(path).mode & 0o777]).toEqual(['new', 0o664]);

    // A project from elsewhere can bring a link in place of its autosave.
    await replaceTogether(game, { files: [{ path: game, content: 'autosave' }], removed: [] });
    // Without followsLink the link is replaced by a plain file, and its former target keeps the
    // content of the save before.
    expect([readFileSync(real, 'utf8'), readFileSync(game, 'utf8')]).toEqual(['new', 'autosave']);
  },
);
