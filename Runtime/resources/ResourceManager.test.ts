import type { GameData, SceneData } from '@core/tables/savedFormat';
import { expect, test, vi } from 'vitest';
import { LostFileError } from './loadFile';
import { ResourceManager } from './ResourceManager';

const names = (...all: string[]) => all.map((name) => ({ name }));

test('a closed scene frees what no other scene needs, including preloaded ones', async () => {
  const scene = (name: string, ...used: string[]): SceneData => ({ name, usedResources: names(...used) });
  const [menu, level, end] = [scene('Menu', 'logo', 'crate'), scene('Level', 'hero', 'crate'), scene('End')];
  level.objects = [{ name: 'Boss', type: 'Sprite', usedResources: names('boss') }];
  const game: GameData = {
    properties: { sceneResourcesUnloading: 'at-scene-exit' },
    layouts: [menu, level, end],
  };
  const files = names('logo', 'crate', 'hero', 'boss').map(({ name }) => ({
    name,
    kind: 'image',
    file: name,
  }));
  const resources = new ResourceManager(files);
  resources.setLoader('image', { load: async () => {}, unload: () => {} });

  await resources.loadScene(game, menu);
  await resources.preloadScenes(game, [level, end]);
  resources.unloadScene(game, menu, [end]);
  expect(resources.isSceneLoaded(level)).toBe(true);
  expect(resources.getLoadedNames().sort()).toEqual(['crate', 'hero']);

  await resources.loadObject(level.objects[0]!);
  expect(resources.getLoadedNames()).toContain('boss');
  resources.unloadScene(game, level, [end]);
  expect(resources.getLoadedNames()).toEqual([]);
  expect([level, end].map((each) => resources.isSceneLoaded(each))).toEqual([false, true]);
  expect(resources.isObjectLoaded(level.objects[0]!)).toBe(false);

  const loading = resources.loadObject(level.objects[0]!);
  resources.unloadScene(game, level, [end]);
  await loading;
  expect(resources.isObjectLoaded(level.objects[0]!)).toBe(false);
});

test('a resource that was deleted, or is of another kind now, is freed by the loader that has it', async () => {
  const images = new Set<string>();
  const resources = new ResourceManager(
    ['gone', 'turned'].map((name) => ({ name, kind: 'image', file: name })),
  );
  resources.setLoader('image', {
    load: async ({ name }) => void images.add(name),
    unload: ({ name }) => void images.delete(name),
  });
  resources.setLoader('video', { load: async () => {}, unload: () => {} });
  await resources.loadAll(['gone', 'turned']);
  resources.setResources([{ name: 'turned', kind: 'video', file: 'turned' }]);
  for (const name of resources.getLoadedNames()) await resources.reload(name);
  expect([...images]).toEqual([]);
  expect(resources.getLoadedNames()).toEqual(['turned']);
});

test('a file that was changed while it loaded replaces the old one, however late that arrives', async () => {
  const resources = new ResourceManager([{ name: 'hero', kind: 'image', file: 'old' }]);
  const arrivals = new Map<string, () => void>();
  let shown: string | undefined;
  resources.setLoader('image', {
    async load(_resource, url) {
      await new Promise<void>((resolve) => arrivals.set(url, resolve));
      shown = url;
    },
    unload: () => {},
  });
  void resources.load('hero');
  resources.setResources([{ name: 'hero', kind: 'image', file: 'new' }]);
  const isReloaded = resources.reload('hero');
  arrivals.get('new')?.();
  arrivals.get('old')!();
  await expect.poll(() => arrivals.has('new')).toBe(true);
  arrivals.get('new')!();
  await isReloaded;
  expect(shown).toBe('new');
});

test('a scene whose events were lost on their way is loaded again', async () => {
  vi.spyOn(console, 'error').mockImplementationOnce(() => {});
  const resources = new ResourceManager([]);
  resources.loadEvents = vi.fn(async () => {}).mockRejectedValueOnce(new Error('offline'));
  const level = { name: 'Level' };
  const load = async () => {
    await resources.preloadScenes({}, [level]);
    return resources.isSceneLoaded(level);
  };
  expect([await load(), await load()]).toEqual([false, true]);
});

test('the game waits once for a file that is lost on its way, and is told when it arrives after all', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const resources = new ResourceManager(
    ['hero', 'gone'].map((name) => ({ name, kind: 'image', file: name })),
  );
  const loads: string[] = [];
  let answer = async () => {
    throw new Error('it is damaged', { cause: new LostFileError('the network failed') });
  };
  resources.setLoader('image', {
    async load({ name }) {
      loads.push(name);
      if (name === 'gone') throw new Error('the server answered 404');
      await answer();
    },
    unload: () => {},
  });
  const onMissedFile = vi.spyOn(resources, 'onMissedFile');
  const level = { name: 'Level' };
  await resources.preloadScenes({}, [level]);
  expect(resources.isSceneLoaded(level), 'the game has yet to wait for it').toBe(false);
  await resources.loadScene({}, level);
  expect(resources.isSceneLoaded(level)).toBe(true);
  expect(loads).toEqual(['hero', 'gone', 'hero']);

  let arrive = () => {};
  answer = () =>
    new Promise((resolve) => {
      arrive = resolve as () => void;
    });
  const boss = { name: 'Boss', type: 'Sprite', usedResources: names('hero', 'gone') };
  resources.onSceneStarted({}, level);
  // As after a hot reload.
  await resources.loadScene({}, { ...level });
  await resources.loadObject(boss);
  expect(resources.isObjectLoaded(boss)).toBe(true);
  await resources.reload('hero');
  expect(onMissedFile).not.toHaveBeenCalled();
  arrive();
  await expect.poll(() => loads).toEqual(['hero', 'gone', 'hero', 'hero', 'hero']);
  arrive();
  await expect.poll(() => onMissedFile.mock.calls.length).toBe(2);
  resources.onSceneStarted({}, level);
  resources.retryLost();
  expect(loads).toHaveLength(5);
  vi.restoreAllMocks();
});
