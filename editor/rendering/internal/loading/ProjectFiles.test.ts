// @vitest-environment happy-dom
import { createCoreLibrary } from '@core/initialize';
import { removeResources } from '@editor/resources/resourceEdits';
import { expect, it, onTestFinished, vi } from 'vitest';
import { ObjectsRenderingService } from '../../ObjectsRenderingService';
import { ProjectFiles } from './ProjectFiles';

const readTexture = vi.hoisted(() => vi.fn());
vi.mock('./fileReaders', async (importOriginal) => ({
  ...(await importOriginal<typeof import('./fileReaders')>()),
  readTexture,
}));
vi.stubGlobal('vn', createCoreLibrary());

it('frees the images of closed scenes when there is no room for another', async () => {
  readTexture.mockImplementation(async (url: string, _name, _isSmooth, reserve: (pixels: number) => void) => {
    reserve(400_000_000);
    return { url, source: { pixelWidth: 20_000, pixelHeight: 20_000, unload() {}, once() {} } };
  });
  const project = vn.ProjectHelper.createNewVNRTProject();
  const names = ['old', 'shown', 'new', 'newer'];
  project.load({
    resources: {
      resources: names.map((name) => ({ kind: 'image', name, file: `https://x.example/${name}` })),
    },
  });
  const shown = ['shown'];
  const files = new ProjectFiles(project, () => {
    for (const name of shown) files.images.get(name);
  });
  const load = async (name: string) => (await files.images.get(name)!.settled).error?.message;
  for (const name of ['old', 'shown', 'new']) expect(await load(name)).toBeUndefined();
  expect(names.filter((name) => files.images.peek(name))).toEqual(['shown', 'new']);
  shown.push('new');
  expect(await load('newer')).toContain('megapixels');
  expect(files.images.peek('new')?.value).toBeDefined();
});

it('downloads again what has failed when the connection is back, unless it was deleted', async () => {
  const logError = vi.spyOn(console, 'error').mockImplementation(() => {});
  onTestFinished(() => logError.mockRestore());
  readTexture.mockRejectedValue(new TypeError('Failed to fetch'));
  const project = vn.ProjectHelper.createNewVNRTProject();
  const names = ['kept', 'deleted'];
  project.load({
    resources: {
      resources: names.map((name) => ({ kind: 'image', name, file: `https://x.example/${name}` })),
    },
  });
  const files = new ProjectFiles(project, () => {});
  onTestFinished(() => files.clear());
  for (const name of names) await files.images.get(name)?.settled;
  removeResources(project, ['deleted']);
  readTexture.mockClear();
  window.dispatchEvent(new Event('online'));
  const requested = readTexture.mock.calls.map(([, name]) => name);
  expect(names.filter((name) => requested.includes(name))).toEqual(['kept']);
  await files.images.get('kept')?.settled;
});

it('reloads atlases once that name each other', async () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const names = ['one', 'two', 'three', 'four'];
  const metadata = JSON.stringify({ embeddedResourcesMapping: Object.fromEntries(names.entries()) });
  project.load({
    resources: { resources: names.map((name) => ({ kind: 'atlas', name, file: name, metadata })) },
  });
  const files = new ProjectFiles(project, () => {});
  onTestFinished(() => files.clear());
  const reload = vi.spyOn(files.images, 'reload');
  await files.reload('one');
  expect(reload.mock.calls.map(([name]) => name)).toEqual(names);
});

it('reads tile maps again once a file that they lacked can be downloaded', async () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const names = ['map', 'missing'];
  project.load({
    resources: {
      resources: names.map((name) => ({ kind: 'tilemap', name, file: `https://x.example/${name}` })),
    },
  });
  const clearMaps = vi.fn();
  ObjectsRenderingService.registerClearCache(clearMaps);
  let isOnline = false;
  const download = vi.fn(async (url: string) => {
    if (!isOnline) throw new TypeError('Failed to fetch');
    return url.includes('missing') ? new Response(null, { status: 404 }) : new Response('{}');
  });
  vi.stubGlobal('fetch', download);
  const files = new ProjectFiles(project, () => {});
  onTestFinished(() => {
    files.clear();
    vi.unstubAllGlobals();
  });
  for (const name of names)
    await expect(files.readJson(`https://x.example/${name}`)).rejects.toThrow("can't be reached");
  isOnline = true;
  for (const requests of [4, 5]) {
    window.dispatchEvent(new Event('online'));
    await expect.poll(() => download.mock.calls.length).toBe(requests);
    await expect.poll(() => files.jsonErrors.size).toBe(1);
  }
  expect(clearMaps.mock.calls).toEqual([[project]]);
});
