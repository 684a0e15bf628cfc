/*
 * Runs a small game in a real browser with the scripts of the extension, to check that they
 * register themselves and work together. The scene's code leaves its findings in `window.seen`,
 * which the test waits for and compares. The browser is closed after all tests, and the game at
 * the end of its own.
 */
import { closeBrowser } from '@core/testing/openPage';
import { afterAll, expect, test } from 'vitest';
import { openGame } from '../../testing/openGame';

const folder = 'Extensions/ExampleJsExtension';
afterAll(closeBrowser);

test('a game uses the object, the behavior, the effect and the functions of the extension', async () => {
  const dummy = {
    name: 'Dummy',
    type: 'MyDummyExtension::DummyObject',
    content: { property1: 'Hello from an extension' },
    behaviors: [{ name: 'Shared', type: 'MyDummyExtension::DummyBehaviorWithSharedData' }],
    effects: [
      {
        name: 'Faint',
        effectType: 'MyDummyExtension::DummyEffect',
        doubleParameters: { opacity: 0.5 },
      },
    ],
  };
  // The name 'Shared' must be the same here and in the object's behaviors, because `getSharedText`
  // looks the data up by the behavior's name.
  const layout = {
    name: 'Scene',
    r: 255,
    v: 255,
    b: 255,
    layers: [{ name: '' }],
    objects: [dummy],
    instances: [{ name: 'Dummy', x: 100, y: 100 }],
    behaviorsSharedData: [
      {
        name: 'Shared',
        type: 'MyDummyExtension::DummyBehaviorWithSharedData',
        content: { sharedProperty1: 'Ours' },
      },
    ],
  };
  const game = await openGame({
    data: { firstLayout: 'Scene', layouts: [layout] },
    scripts: [
      'examplejsextensiontools',
      'dummyruntimeobject',
      'dummyruntimeobject-renderer',
      'dummywithshareddataruntimebehavior',
      'dummyeffect',
    ].map((name) => `${folder}/${name}.js`),
    code: `vnrt.registerSceneCode('Scene', (scene) => () => {
      const [dummy] = scene.getLivingObjects('Dummy');
      window.seen = [vnrt.evtTools.exampleJsExtension.getString(), dummy.getBehavior('Shared').getSharedText()];
    });`,
  });
  // The scene's code runs later than the opening of the page, so the test waits until the value is
  // there.
  await game.page.waitForFunction('window.seen');
  expect(await game.page.evaluate('window.seen')).toEqual(['Hello World', 'Ours']);
  // Also fails when the game works but has reported something on the way.
  expect(game.messages).toEqual([]);
  await game.close();
});
