/*
 * Adds assets to real projects of the core library and looks at the objects, resources and
 * variants that result. Most tests get a fresh project with one scene from setUp and add assets
 * through its shortcut. Some take assets from the local catalogue, others write small ones by hand
 * to provoke a single case, such as a clash of names, an expired token or a file that isn't from
 * the web.
 */
import type { ObjectFolderOrObject, Project, vnObject } from '@core/library';
import { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import type { Asset } from '@editor/services/asset';
import { ProductConfig } from '@foundation/ProductConfig';
import { afterEach, expect, it } from 'vitest';
import { getCatalogue } from '../../../services/catalogue';
import { addAssetToProject, getAssetStoreIdsInProject } from './addAssetToProject';
import { readObjectAssets } from './objectAssets';

// The configuration is shared by all tests of the file, and one of them sets the address.
afterEach(() => {
  ProductConfig.servicesUrl = '';
});

/**
 * The shortcut adds to the scene, not to the global objects, and returns only the objects that
 * were added.
 */
function setUp() {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const layout = project.insertNewLayout('Scene', 0);
  const place = {
    project,
    layout,
    globalObjectsContainer: project.getObjects(),
    objectsContainer: layout.getObjects(),
  };
  const accessor = new ProjectScopedContainersAccessor({ project, layout });
  const add = (asset: Asset, target?: ObjectFolderOrObject) =>
    addAssetToProject({ place, accessor, target }, asset).objects;
  return { project, layout, add };
}

/**
 * Goes the way from the object to its files: it collects the names of the resources that the
 * object uses and looks each up in the project. A clash of names thus shows up as the wrong file.
 */
function findFiles(project: Project, object: vnObject): string[] {
  const resources = project.getResourcesManager();
  const helper = new vn.ResourcesInUseHelper(resources);
  vn.ResourceExposer.exposeObjectResources(object, helper);
  return helper
    .getAllResources()
    .toNewVectorString()
    .toJSArray()
    .map((name) => resources.getResource(name).getFile());
}

it('gives each asset of the store its own files, whatever others call theirs', () => {
  const { project, add } = setUp();
  const server = 'http://127.0.0.1:1234';
  // The detour through JSON fills in the server's address wherever it occurs, and gives the test
  // copies, so the catalogue itself stays as it is.
  const assets = [...getCatalogue().assets.values()]
    .filter(({ asset }) => asset.objectAssets)
    .map(({ asset }): Asset => JSON.parse(JSON.stringify(asset).replaceAll('{server}', server)));
  // Without this, an empty catalogue would pass the loop unnoticed.
  expect(assets.length).toBeGreaterThan(100);
  for (const asset of assets) {
    const [object] = add(asset);
    // Several resources may share a file, hence the set; both sides are sorted because the order
    // doesn't matter.
    const wanted = readObjectAssets(asset).flatMap(({ resources }) => resources.map(({ file }) => file));
    expect(findFiles(project, object!).sort(), asset.name).toEqual([...new Set(wanted)].sort());
  }
  // Each asset can be recognised afterwards by its own store id.
  expect(getAssetStoreIdsInProject(project).size).toBe(assets.length);

  // Adding the first asset again has to give its object another name but reuse the resources, so
  // their count stays.
  const count = project.getResourcesManager().resources.length;
  expect(add(assets[0]!)[0]!.getName()).not.toBe(assets[0]!.name);
  expect(project.getResourcesManager().resources.length).toBe(count);
});

it('gives a global object no name by which a scene would hide it', () => {
  const { project, add } = setUp();
  const [asset] = [...getCatalogue().assets.values()].filter(({ asset: { objectAssets } }) => objectAssets);
  const [inScene] = add(asset!.asset);
  // Here the project's global objects are the place to add to, and no scene is given. The name
  // already used in the scene must be avoided nevertheless.
  const place = { project, globalObjectsContainer: null, objectsContainer: project.getObjects() };
  const accessor = new ProjectScopedContainersAccessor({ project });
  const [global] = addAssetToProject({ place, accessor }, asset!.asset).objects;
  expect(global!.getName()).not.toBe(inScene!.getName());
});

it('adds an asset although the object was deleted beside which it was to stand', () => {
  const { project, layout, add } = setUp();
  const objects = layout.getObjects();
  objects.insertNewObject(project, 'Sprite', 'Boat', 0);
  // Taken before the object is removed, so the target refers to something that the scene no longer
  // has.
  const target = objects.getRootFolder().getObjectChild('Boat');
  objects.removeObject('Boat');
  const asset = { name: 'Ship', objectAssets: [{ object: { type: 'Sprite' } }] } as unknown as Asset;
  expect(add(asset, target).map((object) => object.getName())).toEqual(['Ship']);
});

it('has characters that the keys move, without the events of their template', () => {
  // Assets without objects give undefined here, which the filter drops.
  const characters = [...getCatalogue().assets.values()]
    .map(({ asset }) => JSON.stringify(asset.objectAssets))
    .filter((objects) => objects?.includes('"useDefaultControls":'));
  // Bound to the catalogue: another character with this setting there needs a new number here.
  expect(characters).toHaveLength(2);
  for (const objects of characters) expect(objects).toContain('"useDefaultControls":true');
});

it('takes only files of the web, and keeps neither the server nor a token', () => {
  const { project, add } = setUp();
  const resource = (name: string, file: string) => ({ name, kind: 'image', file });
  add({
    name: 'Ship',
    objectAssets: [
      {
        object: { name: 'Ship', type: 'Sprite' },
        resources: [
          resource('a', 'https://store.example.org/ship.png?token=secret'),
          resource('b', '/etc/passwd'),
          resource('c', 'file:///etc/passwd'),
        ],
      },
    ],
  } as unknown as Asset);
  // Of the three resources only the first gets into the project; the plain path and the file URL
  // are dropped.
  const [ship, ...others] = project.getResourcesManager().resources;
  expect(others).toEqual([]);
  // Host and token are gone from the identifier, so the same file is recognised with another
  // token.
  expect(ship!.getOriginIdentifier()).toBe('/ship.png');
});

it('replaces an expired token when the files of a bought asset were never fetched', () => {
  ProductConfig.servicesUrl = 'https://store.example.org';
  const { project, add } = setUp();
  const url = 'https://store.example.org/files/private-assets/pack/ship.png';
  const addShip = (token: string) => {
    const resources = [{ name: 'ship', kind: 'image', file: `${url}?token=${token}` }];
    add({ name: 'Ship', objectAssets: [{ object: { type: 'Sprite' }, resources }] } as unknown as Asset);
    return project.getResourcesManager().resources.map((resource) => resource.getFile());
  };
  addShip('old');
  // Still one resource: the second time only its token has changed.
  expect(addShip('new')).toEqual([`${url}?token=new`]);
  // Stands for a file that has been fetched into the project. From then on a newer token must not
  // replace it.
  project.getResourcesManager().getResource('ship').setFile('assets/ship.png');
  expect(addShip('newer')).toEqual(['assets/ship.png']);
});

it('brings the variants of custom objects once, beside those that the user has made', () => {
  const { project, add } = setUp();
  const extension = project.insertNewEventsFunctionsExtension('Ships', 0);
  const ship = extension.getEventsBasedObjects().insertNew('Ship', 0);
  ship.getObjects().insertNewObject(project, 'Sprite', 'Hull', 0);
  // The user's variant has the name that the asset's will have, and the resource below shares its
  // name with the asset's image but not its file.
  const own = ship.getVariants().insertNewVariant('Red', 0);
  // Only after the object and the variant are inserted, so that the variant gets its Hull too.
  vn.EventsBasedObjectVariantHelper.complyVariantsToEventsBasedObject(project, ship);
  const hull = new vn.ImageResource();
  hull.load({ name: 'hull', file: 'own.png' });
  project.getResourcesManager().addResource(hull);

  const child = {
    name: 'Hull',
    type: 'Sprite',
    animations: [{ directions: [{ sprites: [{ image: 'hull' }] }] }],
  };
  const asset = {
    id: 'flagship',
    name: 'Flagship',
    objectAssets: [
      {
        object: { name: 'Flagship', type: 'Ships::Ship', variant: 'Red' },
        resources: [{ name: 'hull', kind: 'image', file: 'https://store.example.org/hull.png' }],
        variants: [{ objectType: 'Ships::Ship', variant: { name: 'Red', objects: [child] } }],
      },
    ],
  } as unknown as Asset;
  const getVariantNames = () => ship.getVariants().variants.map((variant) => variant.getName());
  const getUsedVariant = ([object]: vnObject[]) =>
    vn.asCustomObjectConfiguration(object!.getConfiguration()).getVariantName();
  // "Red" is taken by the user's variant, so the asset's becomes "Red2" and its object points
  // there. The second time that one is found and used again, instead of a third.
  expect(getUsedVariant(add(asset))).toBe('Red2');
  expect(getUsedVariant(add(asset))).toBe('Red2');
  expect(getVariantNames().sort()).toEqual(['Red', 'Red2']);
  const findImages = (variant: typeof own) => findFiles(project, variant.getObjects().getObject('Hull'));
  // The user's variant still has a Hull without images, so nothing of the asset was written into
  // it.
  expect(findImages(own)).toEqual([]);
  // The asset's image must lead to the store's file, although the user's resource of the same name
  // was there first.
  expect(findImages(ship.getVariants().getVariant('Red2'))).toEqual(['https://store.example.org/hull.png']);
});
