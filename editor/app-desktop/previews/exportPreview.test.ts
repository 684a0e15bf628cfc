import { mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { createCoreLibrary } from '@core/initialize';
import { getSharedScripts } from '@core/tables/runtimeScripts';
import type { PreviewLaunchOptions } from '@editor/preview/PreviewLauncher';
import { edit } from '@editor/project/edits/edit';
import { openDrafts } from '@editor/project/edits/internal/drafts';
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { makeFolder } from '../testing/localModules';
import { exportPreview } from './exportPreview';

const main = vi.hoisted(() => ({ folder: '', savedFiles: [] as string[] }));
vi.mock('@foundation/optionalRequire', async () => {
  const { localModules } = await import('../testing/localModules');
  const channels = {
    sendSync: () => 'http://127.0.0.1:1/templates/',
    async invoke(channel: string, bytes: Uint8Array, file: string) {
      if (channel !== 'local-file-save-from-arraybuffer') throw new Error('Only the page can read it.');
      main.savedFiles.push(file);
      writeFileSync(file, bytes);
    },
  };
  const system = { promises: { claimTemporaryFolder: async () => main.folder } };
  const modules = { ...localModules, channels, system };
  return { isDesktop: true, optionalRequire: (name: keyof typeof modules) => modules[name] ?? null };
});
vi.mock('@editor/preview/findVNRT', () => ({ findVNRT: async () => ({ vnrtRoot: main.folder }) }));
vi.mock('./LocalPreviewDebuggerServer', () => ({
  localPreviewDebuggerServer: { startServer: async () => {}, getServerAddress: () => null },
}));
vi.stubGlobal('vn', createCoreLibrary());

beforeEach(() => {
  main.folder = makeFolder();
  mkdirSync(join(main.folder, 'Runtime'));
  writeFileSync(join(main.folder, 'Runtime', 'index.html'), '<!--SCRIPTS-->');
  for (const script of getSharedScripts(new Set(['inGameEditor', 'gameplayTests'])))
    writeFileSync(join(main.folder, 'Runtime', script), '');
  return () => rmSync(main.folder, { recursive: true });
});

const services = {
  crashReportUploadLevel: 'none',
  updateCode: async () => {},
  getIncludeFileHashs: () => ({}),
  getResourceAccess: () => null,
};

it('copies the files that only the editor has, which games of another origin cannot load', async () => {
  vi.stubGlobal('fetch', async (url: string) => new Response(`content of ${url}`));
  const project = vn.ProjectHelper.createNewVNRTProject();
  const [first, second] = ['blob:http://kelvaro.localhost/1', 'blob:http://kelvaro.localhost/2'];
  const logo = { kind: 'image', name: 'Logo', file: first, metadata: '{"extension":".svg"}' };
  project.load({
    resources: { resources: [logo] },
    layouts: [
      {
        name: 'Scene',
        objects: [{ name: 'Logo', type: 'TiledSpriteObject::TiledSprite', content: { texture: 'Logo' } }],
      },
    ],
  });
  const options = {
    project,
    sceneName: 'Scene',
    isForInGameEdition: true,
  } as unknown as PreviewLaunchOptions;
  const reload = () => exportPreview(options, services, /* isHotReload */ true);

  const { folder, reloadMessage } = await reload();
  expect(JSON.stringify(reloadMessage)).not.toContain('blob:');
  // Servers tell the type of a file by its extension.
  const file = join(folder, 'assets', 'Logo.svg');
  expect(readFileSync(file, 'utf8')).toBe(`content of ${first}`);
  await reload();
  expect(main.savedFiles).toEqual([file]);
  project.getResourcesManager().getResource('Logo').setFile(second);
  await reload();
  expect(readFileSync(file, 'utf8')).toBe(`content of ${second}`);
});

it('writes the game as soon as the code of its extensions is up to date', async () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const options = { project } as PreviewLaunchOptions;
  const updateCode = async () => {
    project.setName('Up to date');
    setTimeout(() => edit({ kind: 'properties', place: { project } }, () => project.setName('Edited again')));
  };
  const { folder } = await exportPreview(options, { ...services, updateCode }, /* isHotReload */ true);
  expect(readFileSync(join(folder, 'data.js'), 'utf8')).toContain('Up to date');
});

it('plays no gameplay test with the changes of a dialog that may still be canceled', async () => {
  const draft = { changesCount: 1 } as Parameters<typeof openDrafts.add>[0];
  openDrafts.add(draft);
  onTestFinished(() => void openDrafts.delete(draft));
  const project = vn.ProjectHelper.createNewVNRTProject();
  const start = (isForGameplayTest: boolean) =>
    exportPreview({ project, isForGameplayTest } as PreviewLaunchOptions, services, /* isHotReload */ true);
  await expect(start(true)).rejects.toThrow('Apply or cancel the changes in the open dialog first.');
  await start(false);
});
