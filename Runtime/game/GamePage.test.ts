// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { evtTools } from '../engine';
import { registerSceneCode } from '../registry';
import { loadLibrary } from '../resources/libraries';
import { GamePage } from './GamePage';

test('a scene that was opened is drawn once its events have run, unless the game is paused', async () => {
  registerSceneCode('Menu', (scene) => () => {
    if (scene.hasJustBegun()) evtTools.scene.pushScene(scene, 'Level');
  });
  registerSceneCode('Level', (scene) => () => {
    if (!scene.hasJustBegun()) evtTools.scene.popScene(scene);
  });
  const level = { name: 'Level' };
  const page = new GamePage({ layouts: [{ name: 'Menu' }, level] });
  const drawn: string[] = [];
  page.onDrawn = () => {
    const scene = page.game.getSceneStack().getCurrentScene();
    drawn.push(`${scene?.getName()} ${scene?.getFrameNumber()}`);
  };
  await page.game.start();
  await expect.poll(() => page.game.resources.isSceneLoaded(level)).toBe(true);
  page.runFrame(16);
  page.game.pause(true);
  page.runFrame(16);
  page.game.pause(false);
  for (let frame = 0; frame < 3; frame++) page.runFrame(16);
  expect(drawn).toEqual(['Level 0', 'Level 1', 'Menu 2']);
});

test('layers follow the camera of the base layer in frames that are not drawn, too', async () => {
  registerSceneCode('Scene', (scene) => () => scene.getLayer('').setCameraX(700));
  const layers = [{ name: '' }, { name: 'Sky', followBaseLayerCamera: true }];
  const page = new GamePage({ layouts: [{ name: 'Scene', layers }] });
  await page.game.start();
  page.runFrame(16, false);
  expect(page.game.getSceneStack().getCurrentScene()?.getLayer('Sky').getCameraX()).toBe(700);
});

test('a stretched game gets its proportions back when the player leaves the full screen', async () => {
  const page = new GamePage({ layouts: [{ name: 'Scene' }] }, { isInGameEdition: true });
  page.requestFrame = () => {};
  // Nothing draws this game.
  vi.spyOn(console, 'error').mockImplementationOnce(() => {});
  await page.start();
  page.game.setKeepsRatio(false);
  const keepsRatioWith = (fullscreenElement: Element | null) => {
    Object.assign(document, { fullscreenElement });
    document.dispatchEvent(new Event('fullscreenchange'));
    return page.game.keepsRatio();
  };
  expect([keepsRatioWith(document.documentElement), keepsRatioWith(null)]).toEqual([false, true]);
  page.dispose();
});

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

test('keys that are pressed while the game loads are not for its first scene', async () => {
  const pressed: boolean[] = [];
  registerSceneCode('Scene', (scene) => () => {
    pressed.push(scene.getGame().input.isAnyKeyPressed());
  });
  const resources = [{ kind: 'image', name: 'hero', file: 'hero.png' }];
  const page = new GamePage({ layouts: [{ name: 'Scene' }], resources: { resources } }, { isPreview: true });
  page.requestFrame = () => {};
  vi.spyOn(console, 'error').mockImplementationOnce(() => {});
  const press = async () => {
    for (const type of ['keydown', 'keyup']) window.dispatchEvent(new KeyboardEvent(type, { code: 'Space' }));
  };
  page.game.resources.setLoader('image', { load: press, unload() {} });
  await page.start();
  page.runFrame(16);
  expect(pressed).toEqual([false]);
  page.dispose();
});

test('a game fits the screen once the turned phone has its new size', async () => {
  let onSized = () => {};
  vi.stubGlobal(
    'ResizeObserver',
    class {
      constructor(run: () => void) {
        onSized = run;
      }
      observe() {}
      disconnect() {}
    },
  );
  vi.spyOn(console, 'error').mockImplementationOnce(() => {});
  const properties = { windowWidth: 800, windowHeight: 600 };
  const page = new GamePage({ properties, layouts: [{ name: 'Scene' }] }, { isInGameEdition: true });
  page.requestFrame = () => {};
  await page.start();
  window.dispatchEvent(new Event('resize'));
  Object.assign(window, { innerWidth: 400, innerHeight: 800 });
  onSized();
  expect([page.element.style.width, page.element.style.top]).toEqual(['400px', '250px']);
  page.dispose();
  vi.unstubAllGlobals();
});

test('players are told when their browser is too old for a library', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  loadLibrary('Physics', () => Promise.reject(new WebAssembly.CompileError('invalid opcode 0xfd')));
  const page = new GamePage({ layouts: [{ name: 'Scene' }] }, { isPreview: true });
  page.requestFrame = () => {};
  await page.start();
  expect(page.element.textContent).toContain('iOS 16.4');
  page.dispose();
});
