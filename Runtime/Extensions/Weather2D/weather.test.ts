/*
 * Sets the wind and a fading sky through the event functions, saves and restores the game before
 * the fade has had its full second, and checks that the wind is kept and the sky still arrives at
 * red.
 */
import { evtTools } from '@runtime/engine';
import { expect, test } from 'vitest';
import { playScene } from '../../testing/playScene';
import { createSave } from '../SaveState/internal/createSave';
import { restoreSave } from '../SaveState/internal/restoreSave';
import { getSceneWeather } from './weather2d-a-core';

test('a loaded game has the wind that events set, and goes on changing the sky', async () => {
  const rain = { name: 'Rain', effectType: 'Weather2D::Rain', doubleParameters: { wind: 0.2 } };
  const { game, scene, run } = await playScene([], [], {
    scene: { layers: [{ name: '', effects: [rain] }] },
  });
  const tools = evtTools['weather2d'] as Record<string, (...values: unknown[]) => unknown>;
  tools['setWind']!(scene, -0.8, 0);
  tools['setSkyColors']!(scene, '', '255;0;0', '0;0;255', 1);
  run(30);
  // The trip through JSON text leaves plain data only, so the restore has to build class instances
  // again.
  await restoreSave(game, JSON.parse(JSON.stringify(createSave(game, ['default']))), ['default'], false);
  run(60);
  // Looked up after the restore and by name, because the scene's data lists only the rain.
  const sky = scene.getLayer('').effects.find('Weather: Sky');
  expect([getSceneWeather(scene).wind, sky?.texts['topColor']]).toEqual([-0.8, '255;0;0']);
});
