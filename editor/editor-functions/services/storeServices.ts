/** How tools get what the store has. They ask the user nothing: what is there stays in its version. */
import type { Project, vnObject } from '@core/library';
import type { EventsFunctionsExtensionsState } from '@editor/extensions/EventsFunctionsExtensionsContext';
import { extensionStore } from '@editor/extensions/install/ExtensionStoreContext';
import {
  type InstallCallbacks,
  installRequiredExtensions,
} from '@editor/extensions/install/installExtensions';
import { checkRequiredExtensionsForUpdate } from '@editor/extensions/install/requiredExtensions';
import { isExtensionNameTaken } from '@editor/project/extensions';
import { serializeToJSObject, unserializeFromJSObject } from '@editor/project/serialization/serialization';
import type { AssetShortHeader } from '@editor/services/asset';
import { generationApi } from '@editor/services/generation';
import type { Session } from '@editor/services/makeServiceClient';
import { findAssetShortHeader, getAssetShortHeadersById } from '@editor/stores/assets/AssetCatalogue';
import { doesEffectAssetSupportTarget, isEffectAsset } from '@editor/stores/assets/assetKinds';
import { getAssetStoreObjectType } from '@editor/stores/assets/searchFilters';
import { addEffectAssetToContainer, withAssetObjects } from '@editor/stores/install/addAssetToProject';
import {
  type AssetInstallServices,
  prepareAssets,
  prepareEffectAsset,
} from '@editor/stores/install/installAssets';
import { stores } from '@editor/stores/stores';
import { swapAsset } from '@editor/stores/swapping/swapAsset';
import { canSwapAssetOfObject } from '@editor/stores/swapping/swappableObjects';
import { retryIfFailed } from '@foundation/async/retryIfFailed';
import { generateUniqueName } from '@foundation/generateUniqueName';
import { hasService } from '@foundation/services/serviceUrls';
import { getAppVersionWithHash } from '@foundation/version';
import type { EditorFunctionServices, StoreSearch } from '../model/EditorFunctionServices';
import { asTool } from '../model/editorChanges';
import { refuse } from '../model/results';
import { generationRetries } from './generationServices';

export interface StoreAccess extends InstallCallbacks {
  extensions: EventsFunctionsExtensionsState;
  session: Session | null;
  /** What the user has bought, beside what everybody can use. */
  ownAssets: readonly AssetShortHeader[];
  /** Aborted when the user stops the AI: what the store sends after that must not reach the project. */
  signal?: AbortSignal;
}

/**
 * Resources and events are left out of this group, so the entries for them in the object it is
 * spread into stay as they are.
 */
type StoreServices = Pick<
  EditorFunctionServices,
  | 'ensureExtensionInstalled'
  | 'searchAndInstallAsset'
  | 'searchAndSwapAsset'
  | 'searchAndInstallEffectAsset'
  | 'getAssetStoreTagForNewObject'
>;

/**
 * Each searched word counts once per field that contains it. For "red flag", an asset named "Flag"
 * with the tags "red" and "sprite" and the description "A red flag" gets 4 + 2 + 2 = 8.
 */
const wordWeights = [
  { weight: 4, read: ({ name }: AssetShortHeader) => name },
  { weight: 2, read: ({ tags }: AssetShortHeader) => tags.join(' ') },
  { weight: 1, read: ({ shortDescription }: AssetShortHeader) => shortDescription },
];

/** Every asset has the tag of its type, which alone doesn't make it what was searched. */
const leastRate = 3;

/** The asset that has the most of the words, in its name above all. */
function findBestAsset(assets: readonly AssetShortHeader[], text: string): AssetShortHeader | null {
  // Splits at whatever is neither a letter nor a digit in any script, and drops words of one
  // character: "Flag, a red one!" gives "flag", "red" and "one". An empty text gives no words, so
  // all assets rate 0 and none is returned.
  const words = text
    .toLowerCase()
    .split(/[^\p{L}\p{N}]+/u)
    .filter((word) => word.length > 1);
  const rate = (asset: AssetShortHeader) =>
    wordWeights.reduce((sum, { weight, read }) => {
      // Matches parts of words too, so "flag" is found in "flagpole". A word that was searched
      // twice counts twice.
      const found = read(asset).toLowerCase();
      return sum + weight * words.filter((word) => found.includes(word)).length;
    }, 0);
  // One word in the name (4) is enough. One word that is only among the tags (2) is not, unless
  // the description has it as well (2 + 1 = 3).
  const rated = assets
    .map((asset) => ({ asset, rate: rate(asset) }))
    .filter((each) => each.rate >= leastRate);
  // The first of equals, so that the same search always gives the same asset.
  return rated.sort((a, b) => b.rate - a.rate)[0]?.asset ?? null;
}

/** Knows what the chat is about, unlike a search for words. Null if it finds nothing, or can't be asked. */
async function searchOnline(
  session: Session,
  {
    exactOrPartialAssetId,
    searchTerms = '',
    description = '',
    twoDimensionalViewKind = '',
    ...chat
  }: StoreSearch,
  objectType: string,
): Promise<AssetShortHeader | null> {
  const { relatedAiRequestId, lastUserMessage, lastAssistantMessages } = chat;
  const body = {
    searchTerms,
    description,
    objectType,
    twoDimensionalViewKind,
    exactOrPartialAssetId,
    relatedAiRequestId,
    lastUserMessage,
    lastAssistantMessages,
    varnothVersionWithHash: getAppVersionWithHash(),
  };
  // A failure of all tries is only logged and becomes null, the same as an empty result. `search`
  // then goes on to the local list, so an outage of the service doesn't fail the tool.
  try {
    const { results } = await retryIfFailed(generationRetries, () =>
      generationApi('POST /asset-search', { session, body }),
    );
    return results[0]?.asset ?? null;
  } catch (error) {
    console.warn('Unable to search assets online. The list of the store is searched instead.', error);
    return null;
  }
}

async function search(
  { session, ownAssets }: Pick<StoreAccess, 'session' | 'ownAssets'>,
  request: StoreSearch,
  objectType: string,
  isWanted: (asset: AssetShortHeader) => boolean,
): Promise<AssetShortHeader | null> {
  // Goes from the most exact source to the least: the asset with the given id, the online search,
  // then the rating of words. `isWanted` filters only the last one, so callers must check the fit
  // of what they get from the first two.
  const { exactOrPartialAssetId: id } = request;
  await stores.assets.load();
  const { content, error } = stores.assets.store.getState();
  // `load` reports a failure through the state of the store, so the missing content is what has to
  // be checked here.
  if (!content) throw new Error('The asset store could not be loaded.', { cause: error });
  const byId = getAssetShortHeadersById(content, ownAssets);
  const named = id && findAssetShortHeader(byId, id);
  if (named) return named;
  // Without a session or the generation service, the online search is skipped, and the local list
  // alone decides.
  const found = session && hasService('generation') ? await searchOnline(session, request, objectType) : null;
  // An id that nothing matches ends the search. Falling through to the words could return an asset
  // other than the one asked for.
  if (found || id) return found;
  // `join` turns missing fields into empty strings, which the splitting into words drops again.
  const text = [request.searchTerms, request.description, request.twoDimensionalViewKind].join(' ');
  return findBestAsset(Object.values(byId ?? {}).filter(isWanted), text);
}

/**
 * A misfit is reported with this status too, so that the tool gets one kind of answer with a
 * message that says what to do next.
 */
const nothingFound = (message = 'No assets found.') =>
  ({ status: 'nothing-found', message, assetShortHeader: null }) as const;

/** Why an asset can't be added as the wanted effect; null if it can. */
function describeMisfit(
  asset: AssetShortHeader,
  { effectType, effectTarget: target }: { effectType: string | null; effectTarget: 'layer' | 'object' },
): string | null {
  // The checks go from general to specific: is it an effect, is it the requested type, can it be
  // used on this target. The first that fails gives the message, and a null `effectType` skips the
  // second.
  const { objectType: type } = asset;
  const named = `Asset with id "${asset.id}" is`;
  if (!isEffectAsset(asset)) return `${named} a "${type}" object, not an effect.`;
  if (effectType && type !== effectType)
    return `${named} a "${type}" effect, not a "${effectType}": leave the effect type out or give the one of the asset.`;
  if (doesEffectAssetSupportTarget(asset, target)) return null;
  // For the target "layer" this reads "an effect made for objects, not layers".
  const other = target === 'layer' ? 'objects' : 'layers';
  return `${named} an effect made for ${other}, not ${target}s: choose another asset, or add a "${type}" effect without an asset and set its properties.`;
}

/**
 * Makes the services that read from the store and write to this project. They share one
 * `AssetInstallServices` object, so the stop signal and the extension callbacks are the same for
 * assets, swaps and effects. Calling it also starts loading two catalogues, without waiting for
 * them.
 */
export function makeStoreServices(
  project: Project,
  { extensions, session, ownAssets, signal, ...callbacks }: StoreAccess,
  storeNewResources: () => Promise<unknown>,
): StoreServices {
  // To be called after waiting and before touching the project, since the user can stop the AI
  // during any wait. Without a signal it lets everything pass.
  const checkIsWanted = (): void => {
    if (signal?.aborted) refuse('The user stopped the AI.');
  };
  const services: AssetInstallServices = {
    ...callbacks,
    stores,
    extensionStore,
    session,
    signal,
    async installExtension(options) {
      // An error and not a refusal of the tool's own: an extension that needs a newer editor can't
      // be installed by retrying with other arguments.
      if (options.requiredExtensionInstallation.isVarnothUpdateNeeded)
        throw new Error('This needs a newer version of the editor.');
      // Checked on both sides of the installation: the first check keeps it from starting, the
      // second keeps the caller from going on to add objects after a stop.
      checkIsWanted();
      await installRequiredExtensions({ extensions, store: extensionStore }, options, []);
      checkIsWanted();
      return true;
    },
    onFetchNewlyAddedResources: async () => void (await storeNewResources()),
  };

  /** Says why an asset that was named by its id doesn't fit, too. */
  async function findObjectAsset(request: StoreSearch & { objectType: string }) {
    // An empty object type stays empty and means that assets of any type fit, as long as they
    // aren't effects. Otherwise the type is translated to the one the store files its assets
    // under, which is what `fits` compares.
    const type = request.objectType && getAssetStoreObjectType(request.objectType);
    const fits = (asset: AssetShortHeader) => !isEffectAsset(asset) && (!type || asset.objectType === type);
    const asset = await search({ session, ownAssets }, request, type, fits);
    checkIsWanted();
    if (!asset) return nothingFound();
    // Can happen although `fits` leaves effects out, because assets found by id or online weren't
    // filtered. The message points to the way effects are added instead of just saying that the
    // type is wrong.
    if (isEffectAsset(asset))
      return nothingFound(
        `Asset with id "${asset.id}" is a "${asset.objectType}" effect, not an object: it is added as an effect of a layer.`,
      );
    return fits(asset)
      ? asset
      : nothingFound(
          `Asset with id "${asset.id}" has type "${asset.objectType}", which does not match the requested type "${request.objectType}".`,
        );
  }

  // New objects look for assets of their type, but don't wait for the store.
  for (const catalogue of [stores.assets, stores.objects]) void catalogue.load();

  return {
    getAssetStoreTagForNewObject(type) {
      // Answers at once, as its caller doesn't await it. Until the list of assets has loaded there
      // is no tag, even if the metadata has one.
      if (!stores.assets.store.getState().content) return null;
      const metadata = vn.MetadataProvider.getObjectMetadata(project.getCurrentPlatform(), type);
      const headers = stores.objects.store.getState().content?.headers;
      // The tag in the metadata comes first, then the one of the store's header for the same type.
      // `||` also passes over an empty tag.
      return (
        metadata.getAssetStoreTag() || headers?.find((each) => each.type === type)?.assetStoreTag || null
      );
    },

    async ensureExtensionInstalled({ extensionName }) {
      // A taken name counts as installed, so the registry isn't even loaded and the version isn't
      // compared.
      if (isExtensionNameTaken(extensionName, project)) return;
      const registry = await extensionStore.getRegistry();
      const header = registry[extensionName];
      if (!header)
        refuse(
          `Extension "${extensionName}" does not exist in the extension registry. Use a different extension or behavior.`,
        );
      // Uses the wrapper above and not the installer directly, which brings the version check and
      // the checks for a stop.
      await services.installExtension({
        project,
        requiredExtensionInstallation: checkRequiredExtensionsForUpdate({
          project,
          requiredExtensions: [{ extensionName, extensionVersion: header.version }],
          extensionShortHeadersByName: registry,
        }),
        importedSerializedExtensions: [],
        updateMode: 'safeOnly',
        reason: 'extension',
        signal,
        ...callbacks,
      });
    },

    async searchAndInstallAsset(request) {
      // The fields that the tool expects beside the status also when nothing was created.
      const none = { createdObjects: [], isTheFirstOfItsTypeInProject: false };
      const found = await findObjectAsset(request);
      if ('status' in found) return { ...found, ...none };
      // One header goes in, so at most one asset comes out. A null result becomes an empty list,
      // which the next check refuses.
      const [asset] = (await prepareAssets(services, project, [found])) ?? [];
      const { objectsContainer: container, objectName } = request;
      // Preparing takes time, in which the scene or the project can be closed. Using a container
      // that is no longer alive has to be prevented before the first insertion.
      if (!asset || !container.isAlive) refuse('The project was closed.');
      let isTheFirstOfItsTypeInProject = false;
      // Copies one object of the asset into the container, at its end. The order matters: the
      // project is scanned before the insertion, as the new object would otherwise be found as one
      // of its type.
      const insert = (source: vnObject): vnObject => {
        const type = source.getType();
        // Stays true once it is. If an asset brings two sprites to a project without any, the
        // first sets it and the second no longer scans, although a sprite exists by then.
        isTheFirstOfItsTypeInProject ||= !vn.UsedObjectTypeFinder.scanProject(project, type);
        // Made for each object anew, after the previous one was inserted, so that the several
        // objects of one asset don't get the same name.
        const name = generateUniqueName(objectName, (each) => container.hasObjectNamed(each));
        const object = container.insertNewObject(project, type, name, container.getObjectsCount());
        // The record of the source contains its own name, which would undo the unique one, so the
        // name is put over it before loading.
        const record = { ...(serializeToJSObject(source) as object), name };
        unserializeFromJSObject(object, record, 'unserializeFrom', project);
        // Loading took over what was saved of the source, so the copy gets an identifier of its
        // own; otherwise two objects made from one asset could share it.
        object.resetPersistentUuid();
        return object;
      };
      const createdObjects = withAssetObjects(project, asset, (objects) => objects.map(insert));
      // Comes after the insertion, when the project has the new resources whose files are to be
      // stored.
      await storeNewResources();
      return {
        status: 'asset-installed',
        message: 'Asset installed successfully.',
        assetShortHeader: found,
        createdObjects,
        isTheFirstOfItsTypeInProject,
      };
    },

    async searchAndSwapAsset({ place, object, ...request }) {
      // Checked before searching, so an object that can't be swapped costs no request.
      if (!canSwapAssetOfObject(object))
        return nothingFound(`Objects of the type "${object.getType()}" can't get the look of an asset.`);
      // Put after the spread, so that the type of the existing object wins over one in the
      // request: a swap changes the look, never the type.
      const found = await findObjectAsset({ ...request, objectType: object.getType() });
      if ('status' in found) return found;
      // Gets the live object and its place, and returns a falsy value if the object is gone by the
      // time the asset is ready.
      const isSwapped = await swapAsset(services, { place, object, assetShortHeader: found }, asTool);
      if (!isSwapped) refuse('The object was deleted, or the project was closed.');
      return { status: 'asset-installed', message: 'Asset installed successfully.', assetShortHeader: found };
    },

    async searchAndInstallEffectAsset(request) {
      const { effectsContainer, effectName, effectType, exactOrPartialAssetId: id } = request;
      const fits = (asset: AssetShortHeader) => !describeMisfit(asset, request);
      const found = await search({ session, ownAssets }, request, effectType ?? '', fits);
      // Three outcomes: an asset was found and is checked again, an id matched nothing and is
      // named in the message, or a search by words was empty. In the last case `misfit` is empty
      // too, and the default message is used.
      const misfit = found ? describeMisfit(found, request) : id && `No asset found with id "${id}".`;
      if (!found || misfit) return { ...nothingFound(misfit || undefined), effect: null };
      // The callback lets the preparation see whether the layer still exists, which can change
      // while it waits.
      const asset = await prepareEffectAsset(services, project, found, () => effectsContainer.isAlive);
      if (!asset) refuse('The layer was deleted, or the project was closed.');
      // Asked after the last wait before the edit. From here to the insertion nothing is awaited,
      // so no dialog can open in between and later overwrite the new effect.
      if (request.isInDialog())
        return {
          status: 'error',
          message: 'It is open in a dialog. Ask the user to close it, then retry.',
          assetShortHeader: null,
          effect: null,
        };
      // The tool reports the edit.
      const editEffects = <Result>(change: () => Result) => change();
      const installation = { project, effectsContainer, effectName, editEffects };
      const effect = addEffectAssetToContainer(installation, asset);
      // Runs also if no effect was added.
      await storeNewResources();
      return effect
        ? {
            status: 'asset-installed',
            message: 'Asset installed successfully.',
            assetShortHeader: found,
            effect,
          }
        : {
            status: 'error',
            message: 'Asset found but failed to install it.',
            assetShortHeader: null,
            effect: null,
          };
    },
  };
}
