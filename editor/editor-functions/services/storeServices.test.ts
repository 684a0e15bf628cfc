/*
 * Checks the store-backed services, mostly by running whole tool calls through the dispatcher with
 * `openStore` put over the offline services. The first test follows successful creations and
 * swaps, then searches that must fail. The others are about timing: a dialog opens, or the user
 * stops the AI, while a call is still waiting. Those compare the serialized state before and
 * after, or look for the extension, to show that nothing was changed.
 */
import type { Project } from '@core/library';
import { declareExtensions } from '@core/testing/declareExtensions';
import type { EventsFunctionsExtensionsState } from '@editor/extensions/EventsFunctionsExtensionsContext';
import { extensionStore } from '@editor/extensions/install/ExtensionStoreContext';
import { openInDialog } from '@editor/project/testing/openInDialog';
import type { AssetShortHeader } from '@editor/services/asset';
import { startTestServices } from '@editor/services/testing/startTestServices';
import { getServiceUrl } from '@foundation/services/serviceUrls';
import { expect, it, vi } from 'vitest';
import { getCatalogue } from '../../../services/catalogue';
import { callTool, levelScope, makeToolProject } from '../testing/callTool';
import { makeStoreServices } from './storeServices';

// Replaces texture loading with a fixed 32 by 32 size, so that installing an image asset doesn't
// depend on decoding a real picture.
vi.mock('@editor/rendering/CanvasResourcesLoader', () => ({
  CanvasResourcesLoader: {
    loadCanvasTexture: async () => ({ width: 32, height: 32 }),
    getInvalidCanvasTexture: () => null,
  },
}));

getCatalogue();
await startTestServices();

/**
 * Passed as an asset the user owns, with its image under the private assets service. A search for
 * "dragon" rates it 4 by its name alone, above the least rate of 3, so it is found and the failure
 * comes later, while it is being installed.
 */
const dragon: AssetShortHeader = {
  id: 'dragon',
  name: 'Dragon',
  shortDescription: '',
  tags: [],
  objectType: 'sprite',
  previewImageUrls: [`${getServiceUrl('privateAssets')}/dragon.png`],
  license: '',
  maxFramesCount: 1,
  animationsCount: 1,
  dominantColors: [],
};

/**
 * The null session keeps `search` away from the online search, so results come from the word
 * rating and are the same in each run.
 */
const openStore = (project: Project, signal?: AbortSignal) => {
  const extensions = {
    reloadProjectEventsFunctionsExtensions: () => declareExtensions(project),
  } as unknown as EventsFunctionsExtensionsState;
  const callbacks = { onWillInstallExtension() {}, onExtensionInstalled() {} };
  return makeStoreServices(
    project,
    { ...callbacks, extensions, session: null, ownAssets: [dragon], signal },
    async () => true,
  );
};
/**
 * `args` comes after the scope, so a test could give its own `scope`; the services of the store
 * replace the offline ones for this call only.
 */
const callWithStore = (project: Project, args: object, signal?: AbortSignal) =>
  callTool(project, 'create_or_replace_object', { scope: levelScope, ...args }, openStore(project, signal));

it('creates objects from assets, with their extensions, and gives them other looks', async () => {
  const project = makeToolProject();
  const objects = project.getLayout('Level').getObjects();
  expect(await callWithStore(project, { object_name: 'Pole', search_terms: 'flag' })).toMatchObject({
    success: true,
    message: expect.stringContaining(
      'Created object "Pole" (type "Sprite", scene "Level") from asset store.',
    ),
  });
  const pole = objects.getObject('Pole');
  // Reads the image name from the object again at each call, because the swap changes what the
  // configuration holds.
  const getImage = () =>
    vn
      .asSpriteConfiguration(pole.getConfiguration())
      .getAnimations()
      .getAnimation(0)
      .getDirection(0)
      .getSprite(0)
      .getImageName();
  expect(getImage()).toContain('flag');

  const swapped = await callWithStore(project, {
    object_name: 'Pole',
    replace_existing_object: true,
    search_terms: 'mushroom',
  });
  expect(swapped).toMatchObject({ success: true, message: expect.stringContaining('looks like "Mushroom"') });
  expect(getImage()).toContain('mushroom');
  // The swap has to change the existing object, not add a second one beside it.
  expect(objects.getObjectsCount()).toBe(1);

  // Text objects are turned down by `canSwapAssetOfObject` before any search, so the message is
  // about the type and not about missing assets.
  objects.insertNewObject(project, 'TextObject::Text', 'Title', 1);
  const title = { object_name: 'Title', replace_existing_object: true, search_terms: 'score text' };
  expect(await callWithStore(project, title)).toMatchObject({
    success: false,
    message: expect.stringContaining("can't get the look of an asset"),
  });

  // This asset needs an extension, which has to be in the project once the object has been
  // created.
  await callWithStore(project, { object_name: 'Stars', search_terms: 'starfield' });
  expect(project.hasEventsFunctionsExtensionNamed('SpaceBehaviors')).toBe(true);
  expect(
    await callWithStore(project, { object_name: 'Timer', object_type: 'Countdown::Countdown' }),
  ).toMatchObject({ success: true });
  // No word matches, and no object type is given that could be created from scratch instead.
  expect(await callWithStore(project, { object_name: 'X', search_terms: 'zeppelin' })).toMatchObject({
    success: false,
  });
  expect(await callWithStore(project, { object_name: 'X', search_terms: 'dragon' })).toMatchObject({
    success: false,
    message: expect.stringContaining('no profile was found'),
  });
});

it('gives no look that a dialog would take back, also if that opens meanwhile', async () => {
  const project = makeToolProject();
  const pole = project.getLayout('Level').objects.insertNewObject(project, 'Sprite', 'Pole', 0);
  const before = JSON.stringify(pole.save());
  const swap = { object_name: 'Pole', replace_existing_object: true, search_terms: 'mushroom' };
  // Not awaited on purpose: the dialog opens while the call is waiting for the store, which is the
  // moment to test. Awaiting here would finish the swap first.
  const call = callWithStore(project, swap);
  openInDialog(pole);
  expect((await call).message).toContain('was opened in the object editor');
  // The second call starts with the dialog already open, so it is turned down with another message
  // than the first.
  expect((await callWithStore(project, swap)).message).toContain('is open in the object editor');
  expect(JSON.stringify(pole.save())).toBe(before);
});

it('adds no effect to a layer that a dialog has open, also if that opens meanwhile', async () => {
  const project = makeToolProject();
  const layer = project.getLayout('Level').getLayers().getLayer('');
  // Takes whichever effect the catalogue lists first. It is asked for by its id, so the word
  // rating plays no part.
  const [effect] = getCatalogue().lists.effects as AssetShortHeader[];
  const addSky = () =>
    callTool(
      project,
      'change_scene_properties_layers_effects_groups',
      {
        scope: levelScope,
        changed_layer_effects: [{ layer_name: '', effect_name: 'Sky', asset_id: effect!.id }],
      },
      openStore(project),
    );
  const before = JSON.stringify(layer.save());
  const call = addSky();
  openInDialog(layer);
  // The array is filled in order: first the call during which the dialog opened, then a new one
  // that starts with it open. Both must report the dialog and neither may claim an addition.
  for (const result of [await call, await addSky()]) {
    expect(JSON.stringify(result)).toContain('is open in a dialog');
    expect(JSON.stringify(result)).not.toContain('Added');
  }
  expect(JSON.stringify(layer.save())).toBe(before);
});

// Each row leads the call along another path: an asset is found, the object could be created from
// its type after an empty search, or only an extension is needed. After the stop, none of them may
// leave a trace in the project.
it.each([
  ['an asset is found', { search_terms: 'flag' }],
  ['nothing is found', { search_terms: 'zeppelin', object_type: 'Sprite' }],
  ['an extension is loaded', { object_type: 'Countdown::Countdown' }],
])('changes nothing when the user stops the AI before %s', async (_, args) => {
  const project = makeToolProject();
  const before = JSON.stringify(project.save());
  const stop = new AbortController();
  const call = callWithStore(project, { object_name: 'Late', ...args }, stop.signal);
  // Runs before the pending call can settle, so the signal is already aborted when the call gets
  // its next answer.
  stop.abort();
  expect(await call).toMatchObject({ success: false });
  expect(JSON.stringify(project.save())).toBe(before);
});

it('installs no extension when the user stops the AI during its download', async () => {
  const project = makeToolProject();
  // `ensureExtensionInstalled` returns at once for a name that is taken, and then there would be
  // no download to interrupt.
  vn.JsPlatform.get().removeExtension('Blinking');
  const stop = new AbortController();
  // Keeps the real function before the spy replaces it; calling it through the store inside the
  // mock would call the mock again without end.
  const { getExtension } = extensionStore;
  // Lets the real download finish and aborts just before handing over its result, so the check
  // made before the installation has passed and only a later one can stop it.
  const download = vi.spyOn(extensionStore, 'getExtension').mockImplementation(async (header) => {
    const extension = await getExtension(header);
    stop.abort();
    return extension;
  });
  const installation = openStore(project, stop.signal).ensureExtensionInstalled({
    extensionName: 'Blinking',
  });
  await expect(installation).rejects.toThrow();
  // Shows that the rejection came after the download had begun, and not from an earlier refusal.
  expect(download).toHaveBeenCalled();
  expect(project.hasEventsFunctionsExtensionNamed('Blinking')).toBe(false);
  download.mockRestore();
});
