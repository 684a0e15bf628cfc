// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { evtTools } from '../engine';
import { registerSceneCode } from '../registry';
import { GamePage } from './GamePage';

test('events go on where a page has no full screen, as on phones', async () => {
  let isFull: boolean | null = null;
  registerSceneCode('Scene', (scene) => () => {
    evtTools.window.setFullScreen(scene, true, true);
    isFull = evtTools.window.isFullScreen(scene);
  });
  const page = new GamePage({ layouts: [{ name: 'Scene' }] });
  await page.game.start();
  page.runFrame(16);
  expect(isFull).toBe(false);
});
