import { expect, test } from 'vitest';
import { ProjectHelper } from '../project/ProjectHelper';
import type { JsonRecord } from '../serialization/json';
import { action, always, event } from '../testing/writeEvents';
import { findUsedResources } from './usedResources';

const picture = (texture: string): JsonRecord => ({
  name: texture,
  type: 'TiledSpriteObject::TiledSprite',
  content: { texture },
});
const custom = (name: string, ...objects: JsonRecord[]): JsonRecord => ({
  name,
  defaultVariant: { objects },
});

test('each scene loads what it shows, also inside custom objects and in the events that it links', () => {
  ProjectHelper.initializePlatforms();
  const project = ProjectHelper.createNewVNRTProject();
  const names = ['hero', 'frame', 'icon', 'night', 'shop', 'boss', 'title', 'badge', 'gold', 'unused'];
  project.load({
    resources: { resources: names.map((name) => ({ kind: 'image', name, file: `${name}.png` })) },
    properties: {
      loadingScreen: { backgroundImageResourceName: 'title' },
      platformSpecificAssets: { 'android-icon-72': 'title', 'android-icon-48': 'badge' },
    },
    objects: [picture('hero')],
    externalEvents: [
      {
        name: 'Weather',
        events: [always(action('TiledSpriteObject::TiledSprite::SetImage', 'frame', 'night'))],
      },
    ],
    layouts: [
      {
        name: 'Level',
        objects: [
          { name: 'Menu', type: 'Kit::Menu' },
          { name: 'SecondMenu', type: 'Kit::Menu' },
          { ...picture('boss'), resourcesPreloading: 'manually' },
        ],
        events: [event('link', [], [], { target: 'Weather' })],
      },
      { name: 'Shop', objects: [picture('shop'), picture('gold')] },
    ],
    eventsFunctionsExtensions: [
      {
        name: 'Kit',
        eventsFunctions: [
          {
            name: 'Upgrade',
            parameters: [{ name: 'Image', type: 'imageResource' }],
            events: ['gold', 'Image'].map((image) =>
              always(action('TiledSpriteObject::TiledSprite::SetImage', 'Medal', image)),
            ),
          },
        ],
        // They contain each other, which must not cause infinite recursion.
        eventsBasedObjects: [
          custom('Menu', picture('frame'), { name: 'Button', type: 'Kit::Button' }),
          custom('Button', picture('icon'), { name: 'Menu', type: 'Kit::Menu' }),
        ],
      },
    ],
  });
  const { everywhere, inScenes, ofObjects } = findUsedResources(project);
  const inScene = (name: string) => [...(inScenes.get(project.getLayout(name)) ?? [])].sort();
  expect([...everywhere]).toEqual(['hero', 'gold', 'title']);
  expect(inScene('Level')).toEqual(['frame', 'icon', 'night']);
  expect(inScene('Shop')).toEqual(['gold', 'shop']);
  expect([...ofObjects].map(([{ name }, used]) => [name, ...used])).toEqual([['boss', 'boss']]);

  const { inVariants } = findUsedResources(project, { isInGameEdition: true });
  const { defaultVariant } = project.getEventsBasedObject('Kit::Button');
  expect([...(inVariants.get(defaultVariant) ?? [])].sort()).toEqual(['frame', 'icon']);
});

test('what texts and code name is loaded before any scene, as is what only behaviors share in the scene', () => {
  ProjectHelper.initializePlatforms();
  const project = ProjectHelper.createNewVNRTProject();
  const names = ["king's road", 'gold', 'flag', 'other'];
  const property = { name: 'Flag', type: 'Resource', extraInformation: ['image'] };
  project.load({
    resources: {
      resources: names.map((name) => ({
        kind: 'image',
        name,
        file: `${name}.png`,
      })),
    },
    layouts: [
      {
        name: 'Level',
        behaviorsSharedData: [{ name: 'Team', type: 'Kit::Team', content: { Flag: 'flag' } }],
        events: [
          always(action('SetLayerEffectStringParameter', '', '"Sky"', '"top"', '"king\'s road"')),
          event('jsCode', [], [], { inlineCode: "hero.setTexture('gold');" }),
        ],
      },
      { name: 'Shop', objects: names.map(picture) },
    ],
    eventsFunctionsExtensions: [
      { name: 'Kit', eventsBasedBehaviors: [{ name: 'Team', sharedPropertyDescriptors: [property] }] },
    ],
  });
  const { everywhere, inScenes } = findUsedResources(project);
  expect([...everywhere].sort()).toEqual(['gold', "king's road"]);
  expect([...(inScenes.get(project.getLayout('Level')) ?? [])]).toEqual(['flag']);
});
