import type { Layer } from '../model/layers/Layer';
import { createResource } from '../model/resources/kinds';
import type { Project } from '../project/Project';
import { ProjectHelper } from '../project/ProjectHelper';
import { resourceKinds } from '../tables/valueTypes';
import { declareWorkshop } from './declareWorkshop';
import { addHarbor } from './richExtension';
import { addGlobalObjects, addSceneObjects, placeInstances } from './richObjects';
import { externalEvents, menuEvents, shoreEvents } from './richSheets';

/**
 * A small game about a lighthouse that has something of everything a project can hold, each with values that
 * differ from the defaults and names that other parts refer to:
 *
 * - The scene `Shore` has an object of every type, the group `Animals`, the layers `Sky`, the base layer and
 *   `Interface`, instances with everything an instance can have, and events of every kind.
 * - `Menu` is the first scene. `Storm` is an external layout and `Weather` are external events, both of `Shore`.
 * - The extension `Harbor` has functions, the behavior `Harbor::Floating` and the custom object `Harbor::Boat`.
 * - Types whose name starts with `Workshop::` are declared by a script.
 */
export function buildRichProject(): Project {
  ProjectHelper.initializePlatforms();
  declareWorkshop();
  const project = ProjectHelper.createNewVNRTProject();
  describeProject(project);
  addResources(project);
  addHarbor(project);
  addGlobalObjects(project);
  addScenes(project);
  return project;
}

function describeProject(project: Project): void {
  project.setName('Lighthouse');
  project.setDescription('Keep the light on.');
  project.setVersion('2.1.0');
  project.setAuthor('Ada Grey');
  project.getAuthorIds().push_back('author-1');
  project.getAuthorUsernames().push_back('ada');
  project.getCategories().push_back('puzzle');
  project.setPackageName('org.example.lighthouse');
  project.setTemplateSlug('lighthouse');
  project.setGameResolutionSize(1280, 720);
  project.setOrientation('portrait');
  project.setScaleMode('nearest');
  project.setPixelsRounding(true);
  project.setMaximumFPS(0);
  project.setPlayableWithGamepad(true);
  project.setUseDeprecatedZeroAsDefaultZOrder(true);
  project.getLoadingScreen().setBackgroundImageResourceName('image').setMinDuration(0.5);
  project.getWatermark().setPlacement('top-right');
  project.getPlatformSpecificAssets().set('android', 'icon-72', 'image');
  project.getExtensionProperties().setValue('Workshop', 'Address', 'https://example.org/');

  const { variables, namedEasings, tests } = project;
  variables.insertNew('Score', 0).setValue(10);
  variables.insertNew('PlayerName', 1).setString('Keeper');
  const settings = variables.insertNew('Settings', 2);
  settings.getChild('Music').setBool(false);
  settings.getChild('Keys').pushNew().setString('Space');
  settings.getChild('Keys').pushNew().setString('Return');
  settings.setFolded(true);
  variables.ensurePersistentUuids();

  namedEasings.insertNewNamedEasing('Swell', 0).setY2(1.5);
  tests.insertNewTest('The light goes on', 0).setSource('await game.start();');
  const folder = tests.getRootFolder().insertNewFolder('Weather', 0);
  const test = tests.insertNewTest('It rains', 1);
  test.setLastRunStatus('passed');
  test.setLastRunAt(1_700_000_000_000);
  tests
    .getRootFolder()
    .moveFolderOrItemToAnotherFolder(tests.getRootFolder().getItemChild('It rains'), folder, 0);
}

/** One of each kind, named after it. */
function addResources(project: Project): void {
  for (const kind of resourceKinds) {
    const resource = createResource(kind);
    resource.setName(kind);
    resource.setFile(`assets/${kind}.file`);
    resource.setUserAdded(true);
    project.resources.addResource(resource);
  }
  project.resources.getResource('image').updateProperty('smoothed', '0');
  project.resources.getResource('audio').setOrigin('varnoth-asset-store', 'https://example.org/waves.ogg');
  project.resources.getResource('atlas').setMetadata('{"embeddedResourcesMapping":{"gull.png":"image"}}');
}

function addScenes(project: Project): void {
  const menu = project.insertNewLayout('Menu', 0);
  menu.events.load(menuEvents);
  project.setFirstLayout('Menu');
  project.setPreviewLayout('Shore');

  const shore = project.insertNewLayout('Shore', 1);
  const root = project.getLayoutsRootFolder();
  root.moveFolderOrItemToAnotherFolder(root.getItemChild('Shore'), root.insertNewFolder('Levels', 0), 0);
  shore.setWindowDefaultTitle('At the shore');
  shore.setBackgroundColor(10, 120, 200);
  shore.setStopSoundsOnStartup(false);
  shore.setResourcesPreloading('never');
  shore.variables.insertNew('Wind', 0).setValue(3);
  shore.variables.insertNew('Visitors', 1).castTo('array');

  const { layers } = shore;
  layers.insertNewLayer('Sky', 0);
  layers.insertNewLayer('Interface', 2);
  addFog(layers.getLayer('Sky'));
  const ui = layers.getLayer('Interface');
  ui.setFollowBaseLayerCamera(true);
  ui.setRenderingType('2d');
  ui.setCameraType('orthographic');
  ui.setLocked(true);

  addSceneObjects(project, shore.objects);
  shore.updateBehaviorsSharedData(project);
  shore.getBehaviorSharedData('Glow').updateProperty('Brightness', '7');
  placeInstances(project, shore.instances);
  shore.events.load(shoreEvents);
  shore.editorSettings.load({ grid: true, gridWidth: 16, zoomFactor: 0.5, selectedLayer: 'Interface' });

  const storm = project.insertNewExternalLayout('Storm', 0);
  storm.setAssociatedLayout('Shore');
  placeInstances(project, storm.instances);
  const weather = project.insertNewExternalEvents('Weather', 0);
  weather.setAssociatedLayout('Shore');
  weather.events.load(externalEvents);
}

function addFog(layer: Layer): void {
  const fog = layer.effects.insertNewEffect('Fog', 0);
  fog.setEffectType('Workshop::Fog');
  fog.setDoubleParameter('density', 0.25);
  fog.setStringParameter('texture', 'image');
  fog.setBooleanParameter('moving', true);
  fog.setFolded(true);
  layer.effects.insertNewEffect('Dusk', 1).setEnabled(false);
}
