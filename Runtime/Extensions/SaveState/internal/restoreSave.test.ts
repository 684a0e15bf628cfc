import { expect, test, vi } from 'vitest';
import { playScene } from '../../../testing/playScene';
import { createSave } from './createSave';
import { restoreSave } from './restoreSave';

test('a game whose scenes lose their events on the way stays as it is', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const settings = {
    data: { properties: { sceneResourcesPreloading: 'never' }, layouts: [{ name: 'Cave' }] },
  };
  const { game: saved } = await playScene([], [], settings);
  await saved.loadScene(saved.findScene('Cave')!);
  saved.getSceneStack().push('Cave');
  const save = createSave(saved, ['default']);

  const { game } = await playScene([], [], settings);
  game.resources.loadEvents = () => Promise.reject(new Error('offline'));
  await expect(restoreSave(game, save, ['default'], false)).rejects.toThrow('Cave');
  expect(game.getSceneStack()._stack.map((scene) => scene.getName())).toEqual(['Scene']);
});
