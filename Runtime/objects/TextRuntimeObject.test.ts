/*
 * Checks the size of texts in a played scene: a size measured by the renderer comes to replace an
 * earlier one, and a width set at scale 0 isn't lost. The first test sets a fake renderer that
 * measures 70 by 20.
 */
import { expect, test } from 'vitest';
import { playScene } from '../testing/playScene';

test('a text has its real size once its font has loaded, even if events asked for it before', async () => {
  const { scene } = await playScene([{ name: 'Title', type: 'TextObject::Text', usedResources: [] }], []);
  const renderer = { measure: () => ({ width: 70, height: 20 }), update() {}, place() {}, destroy() {} };
  scene.setRenderer({
    addObject: (object) => Object.assign(object, { renderer }),
    removeObjects() {},
    updateLayers() {},
    updateCameras() {},
    destroy() {},
  });
  const title = scene.createObject('Title')!;
  expect(title.getWidth()).toBeGreaterThan(0);
  await expect.poll(() => title.getRight()).toBe(70);
});

test('a text that gets a width while it is scaled to nothing has it when it grows again', async () => {
  const { scene } = await playScene([{ name: 'Title', type: 'TextObject::Text' }], []);
  const title = scene.createObject('Title')!;
  title.setScale(0);
  // At scale 0 the width is stored undivided, so 60 is what scale 1 shows again.
  title.setWidth(60);
  title.setScale(1);
  expect(title.getWidth()).toBe(60);
});
