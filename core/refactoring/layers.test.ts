/*
 * Checks how layer renames, merges and removals spread through a small project with two scenes,
 * their external layouts and a custom object with two variants. makeProject gives both scenes the
 * same instances, so a change that leaks from Sea to Land would show. layersOf joins the layers of
 * a container into one string, in instance order, for easy comparison. The Z order test loads its
 * own project, because it needs declared layers with an order.
 */
import { expect, test } from 'vitest';
import type { InitialInstancesContainer } from '../model/instances/InitialInstancesContainer';
import type { Project } from '../project/Project';
import { ProjectHelper } from '../project/ProjectHelper';
import { WholeProjectRefactorer as refactorer } from '.';

const at = (...layers: string[]) => layers.map((layer, x) => ({ name: 'Bird', layer, x }));

function makeProject(): Project {
  const project = ProjectHelper.createNewVNRTProject();
  const bird = { name: 'Bird', type: 'Sprite' };
  project.load({
    layouts: ['Sea', 'Land'].map((name) => ({
      name,
      objects: [bird],
      instances: at('Sky', '', 'Sky', 'Ground'),
    })),
    externalLayouts: [
      { name: 'Flock', associatedLayout: 'Sea', instances: at('Sky', 'Sky') },
      { name: 'Herd', associatedLayout: 'Land', instances: at('Sky') },
    ],
    eventsFunctionsExtensions: [
      {
        name: 'Farm',
        eventsBasedObjects: [
          {
            name: 'Nest',
            defaultVariant: { objects: [bird], instances: at('Sky', '') },
            variants: [{ name: 'Old', objects: [bird], instances: at('Sky') }],
          },
        ],
      },
    ],
  });
  return project;
}
const layersOf = ({ instances }: InitialInstancesContainer) => instances.map(({ layer }) => layer).join();

test('the instances of a layer move or go in the scene and its external layouts, and nowhere else', () => {
  const project = makeProject();
  const [sea, land] = [project.getLayout('Sea'), project.getLayout('Land')];
  const [flock, herd] = [project.getExternalLayout('Flock'), project.getExternalLayout('Herd')];
  const read = () => [sea, flock, land, herd].map(({ instances }) => layersOf(instances));

  // Two instances of Sea and two of Flock are on Sky; those of Land, Herd and Nest do not count.
  expect(refactorer.getLayoutAndExternalLayoutLayerInstancesCount(project, sea, 'Sky')).toBe(4);
  refactorer.mergeLayersInScene(project, sea, 'Sky', 'Ground');
  expect(read()).toEqual(['Ground,,Ground,Ground', 'Ground,Ground', 'Sky,,Sky,Ground', 'Sky']);
  // Ground now holds the one that began there and those merged from Sky, so three instances go
  // from Sea and two from Flock.
  refactorer.removeLayerInScene(project, sea, 'Ground');
  expect(read()).toEqual(['', '', 'Sky,,Sky,Ground', 'Sky']);
  // One instance on the base layer and no instance at all both join to the same text, so the
  // lengths tell them apart.
  expect([sea.instances.instances.length, flock.instances.instances.length]).toEqual([1, 0]);
});

// Sea and Flock share one shift. In the first row the moved orders are 2 and 5 and the lowest on
// the target is 5, so the shift is 5 - 1 - 5 = -1, giving 1 and 4. In the second row 6 must pass
// 7, so the shift is 7 + 1 - 6 = 2 and gives 8. In the third row 5 is already below 6 and nothing
// shifts.
test.each([
  ['a lower layer goes behind', 'Ground', '', [1, 5, 7, 6], [4]],
  ['a higher layer comes in front', 'Sky', '', [2, 5, 7, 8], [5]],
  ['a layer in the right order stays as it is', 'Ground', 'Sky', [2, 5, 7, 6], [5]],
])('what joins another layer keeps its place: %s', (_, removed, target, inScene, inExternalLayout) => {
  const project = ProjectHelper.createNewVNRTProject();
  const at = (layer: string, zOrder: number) => ({ name: 'Bird', layer, zOrder });
  project.load({
    layouts: [
      {
        name: 'Sea',
        layers: ['Ground', '', 'Sky'].map((name) => ({ name })),
        instances: [at('Ground', 2), at('', 5), at('', 7), at('Sky', 6)],
      },
    ],
    externalLayouts: [{ name: 'Flock', associatedLayout: 'Sea', instances: [at('Ground', 5)] }],
  });
  const [sea, flock] = [project.getLayout('Sea'), project.getExternalLayout('Flock')];
  refactorer.mergeLayersInScene(project, sea, removed, target);
  const read = ({ instances }: InitialInstancesContainer) => instances.map(({ zOrder }) => zOrder);
  expect([read(sea.instances), read(flock.instances)]).toEqual([inScene, inExternalLayout]);
});

// The variant argument is left out in both calls, so only the default variant is worked on and Old
// keeps Sky.
test('a custom object has layers for its default variant, and each other variant its own', () => {
  const nest = makeProject().getEventsBasedObject('Farm::Nest');
  const read = () =>
    [nest.defaultVariant, ...nest.variants.variants].map(({ instances }) => layersOf(instances));
  refactorer.mergeLayersInEventsBasedObject(nest, 'Sky', 'Tree');
  expect(read()).toEqual(['Tree,', 'Sky']);
  refactorer.removeLayerInEventsBasedObject(nest, 'Tree');
  expect(read()).toEqual(['', 'Sky']);
});

test('new instances go where users want them, also after that layer was renamed', () => {
  const project = makeProject();
  const [sea, flock] = [project.getLayout('Sea'), project.getExternalLayout('Flock')];
  for (const { editorSettings } of [sea, flock]) editorSettings.load({ selectedLayer: 'Sky', grid: true });
  refactorer.renameLayerInScene(project, sea, 'Sky', 'Heaven');
  expect(flock.editorSettings.save()).toEqual({ selectedLayer: 'Heaven', grid: true });
  refactorer.removeLayerInScene(project, sea, 'Heaven');
  expect([sea, flock].map(({ editorSettings }) => editorSettings.save()['selectedLayer'])).toEqual(['', '']);
});

test('what behaviors have chosen follows a renamed layer', () => {
  const project = makeProject();
  const sea = project.getLayout('Sea');
  const { properties, sharedProperties } = project
    .getEventsFunctionsExtension('Farm')
    .behaviors.insertNew('Migrating', 0);
  // Two ways to declare a layer property: by its own type, or as a string with extra info. Both
  // must follow a rename.
  properties.insertNew('Over', 0).setType('Layer');
  sharedProperties.insertNew('Home', 0).setType('String').addExtraInfo('layer');
  const swan = project.objects.insertNewObject(project, 'Sprite', 'Swan', 0);
  for (const object of [swan, sea.objects.getObject('Bird')])
    object.addNewBehavior(project, 'Farm::Migrating', 'Migrating');
  const ofObjects = [sea.objects.getObject('Bird'), swan].map((object) => object.getBehavior('Migrating'));
  for (const behavior of ofObjects) behavior.updateProperty('Over', 'Sky');
  // The behavior was only just added, so the shared data must catch up before Sea can be asked for
  // it.
  refactorer.updateBehaviorsSharedData(project);
  const shared = sea.getBehaviorSharedData('Migrating');
  shared.updateProperty('Home', 'Sky');
  // This override sits in an external layout, so the rename has to reach instances outside the
  // scene too.
  const placed = project.getExternalLayout('Flock').instances.insertNewInitialInstance();
  placed.setObjectName('Swan');
  const own = placed.addNewBehaviorOverriding(project, 'Farm::Migrating', 'Migrating');
  own.updateProperty('Over', 'Sky');

  const rename = (oldName: string, newName: string) => {
    refactorer.renameLayerInScene(project, sea, oldName, newName);
    return [...ofObjects, own, shared].map(({ content }) => content.toPlain());
  };
  expect(rename('Sky', 'Heaven')).toEqual([
    { Over: 'Heaven' },
    { Over: 'Heaven' },
    { Over: 'Heaven' },
    { Home: 'Heaven' },
  ]);
  // Once Land declares Heaven as well, Swan at index 1 keeps the old name. Before that, no other
  // scene declared Sky, so Swan followed.
  project.getLayout('Land').layers.insertNewLayer('Heaven', 0);
  expect(rename('Heaven', 'Air')[1], 'a global object may mean the layer of the other scene').toEqual({
    Over: 'Heaven',
  });
});
