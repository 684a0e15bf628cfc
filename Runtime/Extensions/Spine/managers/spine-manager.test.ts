import { ResourceManager, type RuntimeGame } from '@runtime/engine';
import { expect, test, vi } from 'vitest';
import { getSkeletonData } from './spine-manager';

const files: Record<string, string> = {
  'hero.json': '{ "skeleton": { "spine": "4.2" }, "bones": [{ "name": "root" }] }',
};
vi.mock('../../../resources/loadFile', async (importOriginal) => {
  const original = await importOriginal<typeof import('../../../resources/loadFile')>();
  const loadFile = async (path: string, type: string) => {
    const text = files[path];
    if (text === undefined) throw new original.LostFileError('offline');
    return type === 'text' ? text : new TextEncoder().encode(text).buffer;
  };
  return { ...original, loadFile };
});
// Without what draws them.
vi.mock('../spine-runtime/spine-runtime', async () => ({
  spineRuntime: await import('@esotericsoftware/spine-core'),
}));

test('a skeleton whose atlas was lost on its way is shown once that has arrived', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const metadata = JSON.stringify({ embeddedResourcesMapping: { 'hero.atlas': 'atlas' } });
  const resources = new ResourceManager([
    { name: 'hero', kind: 'spine', file: 'hero.json', metadata },
    { name: 'atlas', kind: 'atlas', file: 'hero.atlas' },
  ]);
  const game = { resources, renderer: { images: new Map() } } as unknown as RuntimeGame;
  await resources.loadAll(['hero', 'atlas']);
  expect(getSkeletonData(game, 'hero')).toBeNull();
  files['hero.atlas'] = '';
  await resources.loadAll(['hero', 'atlas']);
  expect(getSkeletonData(game, 'hero')?.bones).toHaveLength(1);
  vi.restoreAllMocks();
});
