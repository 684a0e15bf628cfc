/*
 * Checks how the tool that adds resources treats `file_path`, using real files in a temporary
 * folder. The module setup builds a project folder with a few assets, a neighbouring file outside
 * it and a link that leads out. Each test then calls the tool through `add` on a fresh project and
 * compares the resulting resources and warnings. The folder is shared by the tests and removed
 * after the last one.
 */
import { mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, it, vi } from 'vitest';
import { callTool, makeToolProject } from '../testing/callTool';

// Vitest moves this call above the imports, so the factory loads `localModules` itself. The code
// under test then believes that it runs on the desktop.
vi.mock('@foundation/optionalRequire', async () => {
  const { localModules } = await import('@editor/app-desktop/testing/localModules');
  return {
    isDesktop: true,
    optionalRequire: (name: keyof typeof localModules) => localModules[name] ?? null,
  };
});

const root = mkdtempSync(join(tmpdir(), 'kelvaro-tool-files-'));
afterAll(() => rmSync(root, { recursive: true }));
const folder = join(root, 'game');
// A folder whose name ends like an image shows that the extension alone is not enough. These
// folders must exist before the files are written.
mkdirSync(join(folder, 'assets', 'folder.png'), { recursive: true });
for (const [file, content] of Object.entries({
  '../secret.png': '',
  'notes.txt': '',
  'assets/hero.png': '',
  'assets/hit.wav': '',
  'assets/hero.atlas': 'hero.png',
  'assets/greedy.atlas': '../../secret.png',
}))
  writeFileSync(join(folder, file), content);
// Makes `link/secret.png` look like a path inside the project folder although it leads to `root`.
// The 'junction' type matters on Windows only.
symlinkSync(root, join(folder, 'link'), 'junction');

/**
 * An empty `projectFile` stands for a project that has never been saved.
 */
async function add(added_resources: object[], projectFile = join(folder, 'game.json')) {
  const project = makeToolProject();
  project.setProjectFile(projectFile);
  const { warnings } = await callTool(project, 'change_project_properties_resources', { added_resources });
  const added = project.getResourcesManager().resources.map(({ name, kind, file }) => [name, kind, file]);
  return { warnings, added };
}

// The atlas brings in the image that it refers to, ahead of itself, so the later request for
// `hero.png` adds nothing. `toEqual` ignores undefined properties, so the result may have
// `warnings` only as undefined.
it('adds files of the folder once, with those that they refer to', async () => {
  expect(
    await add([
      { file_path: './assets/hero.atlas' },
      { file_path: 'assets/hero.png' },
      { file_path: join(folder, 'assets', 'hit.wav'), resource_name: 'Hit' },
    ]),
  ).toEqual({
    added: [
      ['assets/hero.png', 'image', 'assets/hero.png'],
      ['assets/hero.atlas', 'atlas', 'assets/hero.atlas'],
      ['Hit', 'audio', 'assets/hit.wav'],
    ],
  });
});

// Each item must leave the project without resources. A missing file outside the folder is
// reported as outside, not as missing.
it.each([
  [{ file_path: '../secret.png' }, 'outside'],
  [{ file_path: join(root, 'secret.png') }, 'outside'],
  [{ file_path: 'link/secret.png' }, 'outside'],
  [{ file_path: '../missing.png' }, 'outside'],
  [{ file_path: 'assets/greedy.atlas' }, 'refers to, is outside'],
  [{ file_path: 'assets/missing.png' }, 'is not a file'],
  [{ file_path: 'assets/folder.png' }, 'is not a file'],
  [{ file_path: 'notes.txt' }, 'Supported ones'],
  [{ file_path: 'assets/hit.wav', resource_kind: 'image' }, 'Supported ones'],
  [{ resource_name: 'hero.png' }, 'file_path'],
])('skips %j', async (item, text) => {
  expect(await add([item])).toEqual({ added: [], warnings: expect.stringContaining(text) });
});

it('needs a project that is saved on this computer', async () => {
  expect((await add([{ file_path: 'assets/hero.png' }], '')).warnings).toContain('has no folder');
});
