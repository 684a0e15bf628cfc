import { expect, test } from 'vitest';
import { playScene } from '../testing/playScene';

test('a text has its real size once its font has loaded, even if events asked for it before', async () => {
  const { scene } = await playScene([{ name: 'Title', type: 'TextObject::Text', usedResources: [] }], []);
  const renderer = { measure: () => ({ width: 70, height: 20 }), update() {}, place() {}, destroy() {} };
  scene.setRenderer({
    addObject: (object) => Object.assign(object, { renderer }),
    removeObjects() {},
    updateLayers() {},
    destroy() {},
  });
  const title = scene.createObject('Title')!;
  expect(title.getWidth()).toBeGreaterThan(0);
  await expect.poll(() => title.getRight()).toBe(70);
});
