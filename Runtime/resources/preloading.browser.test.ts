import { ProjectHelper } from '@core/project/ProjectHelper';
import { declareExtensions } from '@core/testing/declareExtensions';
import { drawing } from '@core/testing/drawing';
import { closeBrowser } from '@core/testing/openPage';
import { playProject } from '@core/testing/playProject';
import { action, awaited, condition, when } from '@core/testing/writeEvents';
import { afterAll, expect, test } from 'vitest';
import { getColors } from '../testing/getColors';

afterAll(closeBrowser);

const picture = (name: string, texture: string) => ({
  name,
  type: 'TiledSpriteObject::TiledSprite',
  content: { texture, width: 100, height: 100 },
});
const image = (name: string, color: string) => ({
  kind: 'image',
  name,
  file: drawing(8, 8, `<rect width="8" height="8" fill="${color}"/>`),
});

test('objects that are preloaded with an action come without their scene, and are seen once they are there', async () => {
  ProjectHelper.initializePlatforms();
  const project = ProjectHelper.createNewVNRTProject();
  project.load({
    resources: { resources: [image('boss', '#00ff00'), image('crate', '#0000ff')] },
    eventsFunctionsExtensions: [
      {
        name: 'Kit',
        eventsBasedObjects: [
          {
            name: 'Crate',
            defaultVariant: {
              areaMaxX: 100,
              areaMaxY: 100,
              objects: [
                {
                  name: 'Wood',
                  type: 'Sprite',
                  animations: [{ directions: [{ sprites: [{ image: 'crate' }] }] }],
                },
              ],
              instances: [{ name: 'Wood', customSize: true, width: 100, height: 100 }],
            },
          },
        ],
      },
    ],
  });
  declareExtensions(project);
  const arena = {
    name: 'Arena',
    variables: [{ name: 'Ready', type: 'number', value: 0 }],
    objects: [
      { ...picture('Boss', 'boss'), resourcesPreloading: 'manually' },
      { name: 'Placed', type: 'Kit::Crate', resourcesPreloading: 'manually' },
    ],
    instances: [{ name: 'Placed', x: 200 }],
    events: [
      when(
        [condition('DepartScene')],
        [
          awaited(action('PreloadObject', 'Boss')),
          action('Create', 'Boss', '0', '0'),
          action('SetNumberVariable', 'Ready', '=', '1'),
        ],
      ),
    ],
  };
  project.insertNewLayout('Arena', 0).load(arena, project);
  const game = await playProject(project);
  const getLoaded = () => game.page.evaluate<string[]>('gamePage.game.resources.getLoadedNames()');
  expect(await getLoaded()).not.toContain('boss');
  const playOn = async () => {
    await game.run(1);
    return game.look(['Ready']);
  };
  await expect.poll(playOn).toEqual({ Ready: 1 });
  expect(await getLoaded()).toContain('boss');
  const points: [number, number][] = [
    [50, 50],
    [250, 50],
  ];
  const seeFrame = async () => (await Promise.all([getColors(game, points), game.run(1)]))[0];
  await expect.poll(seeFrame).toEqual(['#00ff00', '#0000ff']);
  expect(game.messages).toEqual([]);
  await game.close();
});
