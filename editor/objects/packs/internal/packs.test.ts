/*
 * Takes packs through the whole way in memory: serialize a source project, archive it, open it,
 * analyze it and import it into a new project. `makeSourcePack` gives the usual content and
 * `prepareImport` does everything up to the import, which a test starts with `run`. Variants are
 * told apart by a number, 11 for those of the pack and 99 for those of the project. A few tests
 * check naming and folder rules without importing anything.
 */
import { createCoreLibrary } from '@core/initialize';
import type { Project } from '@core/library';
import { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import type { TextFile } from '@foundation/files/zipArchives';
import { expect, test, vi } from 'vitest';
import { type AssetImport, importSelectedAssets } from './importAssets';
import { getResourceArchivePath, listObjectFiles } from './packFormat';
import { analyzeSelectedAssets, openAssetPack, type ReportProgress } from './readPack';
import { archivePack, humanizeObjectName, serializePackContent } from './writePack';

// The tested code reaches the core library through this global, so it has to be set before any
// test runs.
globalThis.vn = createCoreLibrary();

const makeSprite = (name: string, image: string) => ({
  name,
  type: 'Sprite',
  animations: [{ directions: [{ sprites: [{ image }] }] }],
});

/** A scene with a custom object in a folder, whose default child has an image, and a text. */
function makeSourcePack(variantNames = ['Red']) {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const extension = project.insertNewEventsFunctionsExtension('Ships', 0);
  extension.setVersion('1.2.0');
  const ship = extension.getEventsBasedObjects().insertNew('Ship', 0);
  const hull = ship.getObjects().insertNewObject(project, 'Sprite', 'Hull', 0);
  hull.getConfiguration().load({ animations: makeSprite('', 'hull').animations }, project);
  // The width of 11 marks these variants as the pack's own.
  for (const name of variantNames) ship.getVariants().insertNewVariant(name, 0).setAreaMaxX(11);
  const image = new vn.ImageResource();
  // The path has mixed separators and leads out of the project, and the metadata names a file of
  // the project. Both must be dealt with on the way.
  image.load({ name: 'hull', file: '..\\art//hull.png', metadata: '{"localFilePath":"game.json"}' });
  project.getResourcesManager().addResource(image);

  const layout = project.insertNewLayout('Sea', 0);
  const objects = layout.getObjects();
  const folder = objects.getRootFolder().insertNewFolder('Fleet', 0);
  const flagship = objects.insertNewObjectInFolder(project, 'Ships::Ship', 'Flagship', folder, 0);
  // Makes Red the only variant that an object uses, which is why the other ones never appear as
  // conflicts below.
  vn.asCustomObjectConfiguration(flagship.getConfiguration()).setVariantName('Red');
  objects.insertNewObject(project, 'TextObject::Text', 'Score', 1);
  return serializePackContent(project, layout);
}

/**
 * The entry that belongs to "..\art//hull.png": "_" takes the place of the leading "..", and the
 * separators become single slashes.
 */
const hullFile = new Map([['resources/_/art/hull.png', new Blob(['picture'])]]);

/**
 * `setUp` runs before the pack is analyzed, because the analysis depends on what the project
 * already contains.
 */
async function prepareImport(
  textFiles: TextFile[],
  blobs: Map<string, Blob>,
  setUp?: (project: Project) => void,
) {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const layout = project.insertNewLayout('Scene', 0);
  setUp?.(project);
  const pack = await openAssetPack(project, await archivePack(textFiles, blobs), () => {});
  const analysis = await analyzeSelectedAssets(project, pack, pack.objectFiles, () => {});
  // Can be called more than once, always on the same project and analysis. `replaced` overrides
  // only what stands before it, so the callbacks below remain as they are.
  const run = (report: ReportProgress = () => {}, replaced?: Partial<AssetImport>) =>
    importSelectedAssets(
      {
        place: {
          project,
          layout,
          globalObjectsContainer: project.getObjects(),
          objectsContainer: layout.getObjects(),
        },
        accessor: new ProjectScopedContainersAccessor({ project, layout }),
        pack,
        analysis,
        replacedExtensionNames: [],
        replacedVariants: [],
        ...replaced,
        extensions: { reloadProjectEventsFunctionsExtensions: vi.fn() },
        // The callbacks do nothing. In particular no resource is fetched into storage, so files
        // keep their object URLs and the tests can read them back.
        onWillInstallExtension() {},
        onExtensionInstalled() {},
        onFetchNewlyAddedResources: vi.fn(),
      },
      report,
    );
  return { project, layout, pack, analysis, run };
}

test('a custom object arrives with its folder, its extension, its variant and the images of its children', async () => {
  const { textFiles, resourceNames } = makeSourcePack();
  // The text object Score has no entry in the list, although it is in the same scene.
  expect(textFiles.map(({ filePath }) => filePath)).toEqual([
    'objects/Fleet/Flagship.asset.json',
    'extensions/Ships.json',
    'Metadata.json',
  ]);
  expect(resourceNames).toEqual(['hull']);

  // Takes the name Flagship among the global objects, so the imported object has to get another
  // one.
  const { project, layout, pack, run } = await prepareImport(textFiles, hullFile, (target) =>
    target.getObjects().insertNewObject(target, 'Sprite', 'Flagship', 0),
  );
  expect(pack.missingFiles).toEqual([]);
  await run();
  // The folder arrives with the object, which became Flagship2 because of the global object.
  expect(layout.getObjects().getRootFolder().save()).toEqual({
    children: [{ folderName: 'Fleet', children: [{ objectName: 'Flagship2' }] }],
  });
  const red = project.getEventsBasedObject('Ships::Ship').getVariants().getVariant('Red');
  expect(red.getObjects().hasObjectNamed('Hull')).toBe(true);
  const image = project.getResourcesManager().getResource('hull');
  expect(await (await fetch(image.getFile())).text()).toBe('picture');
  // With its `localFilePath`, the picture would have been written over the project.
  expect(JSON.parse(image.getMetadata())).toEqual({ extension: '.png' });
});

// An older version in the project is offered as an update, and the same version as a plain
// replacement. A newer one is not mentioned at all.
test.each([
  ['1.0.0', [{ name: 'Ships', label: 'Ships (1.0.0 → 1.2.0)', isUpdate: true }]],
  ['1.2.0', [{ name: 'Ships', label: 'Ships', isUpdate: false }]],
  ['2.0.0', []],
])('what is offered to a project that has the extension at %s', async (version, conflicts) => {
  const { analysis } = await prepareImport(makeSourcePack().textFiles, hullFile, (project) =>
    project.insertNewEventsFunctionsExtension('Ships', 0).setVersion(version),
  );
  expect(analysis).toMatchObject({ newExtensionNames: [], conflictedExtensions: conflicts });
});

test('a replaced extension leaves the variants of the project alone, except for those that were chosen', async () => {
  const { textFiles } = makeSourcePack(['Red', 'Blue', 'Green']);
  // Green is missing here on purpose: it exists only in the pack and should arrive together with
  // the extension.
  const names = ['Red', 'Blue'];
  const setUp = (project: Project) => {
    const extension = project.insertNewEventsFunctionsExtension('Ships', 0);
    const { variants } = extension.getEventsBasedObjects().insertNew('Ship', 0);
    // 99 marks the project's variants, so any that are overwritten show up with 11.
    for (const name of names) variants.insertNewVariant(name, 0).setAreaMaxX(99);
  };
  for (const isRedChosen of [false, true]) {
    const { project, analysis, run } = await prepareImport(textFiles, hullFile, setUp);
    // Blue is in the project and in the pack, too, but no imported object uses it, so the user
    // isn't asked about it.
    expect(analysis.conflictedVariants).toMatchObject([{ variant: { name: 'Red' } }]);
    await run(undefined, {
      replacedExtensionNames: ['Ships'],
      replacedVariants: isRedChosen ? analysis.conflictedVariants : [],
    });
    const { variants } = project.getEventsBasedObject('Ships::Ship').getVariants();
    // Only Red depends on the choice. Blue keeps its 99 although its extension is replaced, and
    // Green comes in with 11.
    expect(Object.fromEntries(variants.map((each) => [each.getName(), each.getAreaMaxX()]))).toEqual({
      Red: isRedChosen ? 11 : 99,
      Blue: 99,
      Green: 11,
    });
    // The project's variants were made without children, so finding Hull in all of them shows that
    // they follow the default variant of the new extension.
    expect(variants.every((each) => each.getObjects().hasObjectNamed('Hull'))).toBe(true);
  }
});

test.each([
  ['under a false name', '{"name":"Other"}', 'holds another one'],
  ['that is damaged', '{"name":"Ships","eventsFunctions":7}', 'should be a list'],
])('a cancellation, or an extension %s, leaves the project as it was', async (_, text, reason) => {
  // Swaps only the text of the extension and leaves the objects and metadata valid, so the failure
  // can come from nowhere else.
  const textFiles = makeSourcePack().textFiles.map((file) =>
    file.filePath.startsWith('extensions/') ? { ...file, text } : file,
  );
  const { project, run } = await prepareImport(textFiles, hullFile);
  const before = JSON.stringify(project.save());
  // Cancels by throwing from the progress report, after the resources were read but before the
  // extension is.
  const cancel: ReportProgress = ({ step }) => {
    if (step === 'installing-extensions') throw new Error('Canceled');
  };
  await expect(run(cancel)).rejects.toThrow('Canceled');
  // Runs on the same project after the cancellation, so one comparison at the end covers both
  // cases.
  await expect(run()).rejects.toThrow(reason);
  expect(JSON.stringify(project.save())).toBe(before);
});

test('a damaged resource is refused before the extension is installed', async () => {
  // The object file comes first in the pack, as the first test shows.
  const [file, ...others] = makeSourcePack().textFiles;
  const content = JSON.parse(file!.text);
  // An object where a text is expected makes the resource fail while it is loaded.
  content.objectAssets[0].resources[0].metadata = { damaged: true };
  const textFiles = [{ ...file!, text: JSON.stringify(content) }, ...others];
  const { project, run } = await prepareImport(textFiles, hullFile);
  await expect(run()).rejects.toThrow('should be a text');
  expect(project.getEventsFunctionsExtensionsCount()).toBe(0);
});

test('a missing file is reported, and its path is only kept inside of the project', async () => {
  // One path inside of the project, three that lead out of it in different ways, and a web
  // address.
  const files = ['art/a.png', '/etc/passwd', 'art/../../b.png', 'C:\\c.png', 'https://example.com/d.png'];
  const resources = files.map((file) => ({ name: file, kind: 'image', file }));
  const text = JSON.stringify({ objectAssets: [{ object: makeSprite('A', files[0]!), resources }] });
  const { project, pack, run } = await prepareImport([{ filePath: 'objects/A.asset.json', text }], new Map());
  // Only four of the five: the web address needs no file in the pack.
  expect(pack.missingFiles).toHaveLength(4);
  await run();
  const kept = files.map((name) => project.getResourcesManager().getResource(name).getFile());
  // The relative path is kept even though its file is missing, so it can be added later. The three
  // that leave the project become empty, and the address stays as it is.
  expect(kept).toEqual([files[0], '', '', '', files[4]]);
});

test('a renamed file of a browser keeps its type', async () => {
  // Ends without a file extension, as ".example" is followed by a slash. The type can only come
  // from the metadata.
  const file = 'blob:https://editor.example/1';
  const resources = [{ name: 'Song', kind: 'audio', file, metadata: '{"extension":".ogg"}' }];
  const text = JSON.stringify({ objectAssets: [{ object: makeSprite('Radio', ''), resources }] });
  // The helper is used because the double slash of the URL becomes a single one in the entry's
  // name.
  const blobs = new Map([[getResourceArchivePath(file), new Blob(['music'])]]);
  const { project, run } = await prepareImport([{ filePath: 'objects/Radio.asset.json', text }], blobs);
  await run();
  const song = project.getResourcesManager().getResource('Song');
  expect(JSON.parse(song.getMetadata())).toEqual({ extension: '.ogg' });
});

test('a model has its textures in a saved project of the browser, too', async () => {
  const resources = [{ name: 'ship', kind: 'model3D', file: 'art/ship.glb' }];
  const text = JSON.stringify({ objectAssets: [{ object: makeSprite('Ship', ''), resources }] });
  const json = JSON.stringify({ asset: { version: '2.0' }, images: [{ uri: 'hull.png' }] });
  // Five numbers of 4 bytes come before the JSON, so the total length is 20 more than that of the
  // JSON, while the fourth number gives the length of the JSON alone.
  const header = Uint32Array.of(0x46546c67, 2, 20 + json.length, json.length, 0x4e4f534a);
  const blobs = new Map([
    ['resources/art/ship.glb', new Blob([header, json])],
    ['resources/art/hull.png', new Blob(['picture'])],
  ]);
  const { project, run } = await prepareImport([{ filePath: 'objects/Ship.asset.json', text }], blobs);
  // With a project file set, only the absence of `fs` can make the import treat the model as
  // standing alone.
  project.setProjectFile('id-of-the-project');
  await run();
  const model = await fetch(project.getResourcesManager().getResource('ship').getFile());
  // The texture's content is found in the model's own file, so it was embedded and not left as a
  // reference.
  expect(await model.text()).toContain('picture');
});

// Underscores, inner capitals and digits start a new word, while a run of capitals stays whole.
// The first letter keeps its case, as "my Object" shows.
test('names are spelled out for the store', () => {
  expect(['PlayerShip_blue2', 'HUD', 'myObject'].map(humanizeObjectName)).toEqual([
    'Player Ship Blue 2',
    'HUD',
    'my Object',
  ]);
});

test('an object that lies in thousands of folders goes into one that can be shown', () => {
  // Of 3000 nested folders only the first 50 remain, and the object still gets its name from the
  // last part of the path.
  const [file] = listObjectFiles([`objects/${'a/'.repeat(3000)}Ship.asset.json`]);
  expect(file).toMatchObject({ objectName: 'Ship', folderPathElements: Array(50).fill('a') });
});
