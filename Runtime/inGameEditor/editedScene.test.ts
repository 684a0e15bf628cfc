/*
 * Checks that the scene built for a custom object passes on the resource list of its variant. The
 * project has two images and the variant uses one, so loading that scene must leave the other
 * alone.
 */
import { expect, test } from 'vitest';
import { playScene } from '../testing/playScene';
import { makeEditedScene } from './editedScene';

test('a custom object that is edited only loads what it uses', async () => {
  const defaultVariant = { usedResources: [{ name: 'frame' }] };
  const { game } = await playScene([], [], {
    data: {
      resources: { resources: ['frame', 'film'].map((name) => ({ kind: 'image', name, file: name })) },
      eventsFunctionsExtensions: [{ name: 'Kit', eventsBasedObjects: [{ name: 'Menu', defaultVariant }] }],
    },
    scene: { usedResources: [] },
  });
  // The stub loads nothing, so only the names that were requested count.
  game.resources.setLoader('image', { load: async () => {}, unload() {} });
  const { scene } = makeEditedScene(game, {
    sceneName: null,
    externalLayoutName: null,
    eventsBasedObjectType: 'Kit::Menu',
    eventsBasedObjectVariantName: null,
  })!;
  await game.resources.loadScene(game.data, scene);
  expect(game.resources.getLoadedNames()).toEqual(['frame']);
});
