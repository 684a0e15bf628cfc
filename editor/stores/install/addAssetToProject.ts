/** Puts what an asset of the store describes into the project. The services' answers are outside input. */
import type {
  Effect,
  EffectsContainer,
  ObjectFolderOrObject,
  ObjectsContainer,
  Project,
  Resource,
  ResourcesRenamer,
  vnObject,
} from '@core/library';
import { getInsertionFolderAndPosition } from '@editor/project/folders';
import { type AddedObjects, editNewObjects, insertObject } from '@editor/project/objects/insertObjects';
import type { ObjectsPlace } from '@editor/project/objects/objectEdits';
import { objectToMapStringString } from '@editor/project/objectToMapStringString';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import {
  unserializeFromJSObject,
  unserializeResourceFromJSObject,
} from '@editor/project/serialization/serialization';
import { disownChangedFiles } from '@editor/resources/disownChangedFiles';
import { editResources } from '@editor/resources/resourceEdits';
import { createNewResource } from '@editor/resources/resourceKinds';
import { getEmbeddedResourcesMapping, updateResourceJsonMetadata } from '@editor/resources/resourceMetadata';
import type { Asset } from '@editor/services/asset';
import { generateUniqueName } from '@foundation/generateUniqueName';
import { isPrivateAssetUrl } from '../assets/assetKinds';
import { addAssetVariants } from './addAssetVariants';
import { type ObjectAsset, type ResourceRecord, readEffectAssets, readObjectAssets } from './objectAssets';

/** The assets of which the project has objects: global ones, and those of a container or of all scenes. */
export const getAssetStoreIdsInProject = (
  project: Project,
  objectsContainer?: ObjectsContainer,
): ReadonlySet<string> =>
  new Set(
    [
      project.getObjects(),
      ...(objectsContainer ? [objectsContainer] : project.layouts.map((each) => each.getObjects())),
    ]
      .flatMap(({ objects }) => objects.map((object) => object.getAssetStoreId()))
      .filter(Boolean),
  );

/** The origin of resources, beside what tells their file from others: the path of its URL. */
const assetStoreOriginName = 'varnoth-asset-store';

/** Neither the server nor a token belongs into a project. */
const getOriginIdentifier = (url: string): string => new URL(url).pathname;

export const setStoreOrigin = (resource: Resource, url: string): void =>
  resource.setOrigin(assetStoreOriginName, getOriginIdentifier(url));

const isWebAddress = ({ file }: ResourceRecord): boolean => /^https?:/i.test(file) && URL.canParse(file);

/** To be called before the files at these URLs are added. */
export const disownChangedStoreFiles = (project: Project, urls: readonly string[]): Promise<void> =>
  disownChangedFiles(
    project,
    urls.map((url) => ({
      originName: assetStoreOriginName,
      originIdentifier: getOriginIdentifier(url),
      url,
    })),
  );

/** To be called before the assets are added. */
export const disownChangedAssetFiles = (project: Project, assets: readonly Asset[]): Promise<void> =>
  disownChangedStoreFiles(
    project,
    assets
      .flatMap((asset) => [
        ...(asset.objectAssets ? readObjectAssets(asset) : []),
        ...readEffectAssets(asset),
      ])
      .flatMap(({ resources }) => resources.filter(isWebAddress))
      .map(({ file }) => file),
  );

/**
 * Adds the resources that the project doesn't have yet. Returns the names that they have there, where they differ: other
 * assets may have a file of the same name.
 */
function addResources(
  project: Project,
  assetName: string,
  records: ResourceRecord[],
): Record<string, string> {
  // Exports would publish whatever file of this computer the asset names.
  const files = records.filter(isWebAddress);
  const resources = project.getResourcesManager();
  const installed = new Map(
    resources.resources
      .filter((resource) => resource.getOriginName() === assetStoreOriginName)
      .map((resource) => [resource.getOriginIdentifier(), resource.getName()]),
  );
  const added = files.filter(({ file }) => !installed.has(getOriginIdentifier(file)));
  // All get the same prefix: some are found by the names of others, such as normal maps.
  const isTaken = (prefix: string) => added.some(({ name }) => resources.hasResource(prefix + name));
  const prefix = isTaken('') ? `${generateUniqueName(assetName, (folder) => isTaken(`${folder}/`))}/` : '';
  const newNames: Record<string, string> = {};
  for (const { name, file } of files)
    newNames[name] = installed.get(getOriginIdentifier(file)) ?? prefix + name;

  const makeResource = (record: ResourceRecord): Resource[] => {
    const resource = createNewResource(record.kind);
    if (!resource) return [];
    unserializeResourceFromJSObject(resource, record);
    resource.setName(newNames[record.name]!);
    resource.setUserAdded(false);
    setStoreOrigin(resource, record.file);
    const embedded = getEmbeddedResourcesMapping(resource);
    if (embedded)
      updateResourceJsonMetadata(resource, {
        embeddedResourcesMapping: Object.fromEntries(
          Object.entries(embedded).map(([path, name]) => [path, newNames[String(name)] ?? name]),
        ),
      });
    return [resource];
  };
  const made = added.flatMap(makeResource);
  // Their files couldn't be fetched when they were added. Older projects have a token in these URLs, which has expired.
  const unfetched = files.filter(({ name, file }) => {
    const isInstalled = installed.has(getOriginIdentifier(file));
    return isInstalled && isPrivateAssetUrl(resources.getResource(newNames[name]!).getFile());
  });
  if (made.length > 0 || unfetched.length > 0)
    editResources(project, () => {
      for (const { name, file } of unfetched) resources.getResource(newNames[name]!).setFile(file);
      for (const resource of made) {
        resources.addResource(resource);
        resource.delete();
      }
    });
  return Object.fromEntries(Object.entries(newNames).filter(([name, newName]) => name !== newName));
}

function withRenamer<Result>(
  project: Project,
  newNames: Record<string, string>,
  use: (renamer: ResourcesRenamer) => Result,
): Result {
  const map = objectToMapStringString(newNames);
  const renamer = new vn.ResourcesRenamer(project.getResourcesManager(), map);
  map.delete();
  try {
    return use(renamer);
  } finally {
    renamer.delete();
  }
}

/**
 * Adds what the objects of an asset need. In the project it may have other names: `followParts` makes an object use
 * them.
 */
function withAssetParts<Result>(
  project: Project,
  asset: Asset,
  objectAssets: readonly ObjectAsset[],
  use: (followParts: (object: vnObject) => void) => Result,
): Result {
  const resources = objectAssets.flatMap((each) => each.resources);
  const variants = objectAssets.flatMap((each) => each.variants);
  return withRenamer(project, addResources(project, asset.name, resources), (renamer) => {
    const followVariants = addAssetVariants(project, asset.id, variants, renamer);
    return use((object) => {
      vn.ResourceExposer.exposeObjectResources(object, renamer);
      followVariants(object);
    });
  });
}

export interface AssetPlace {
  place: ObjectsPlace;
  accessor: ProjectScopedContainersAccessor;
  /** The folder into which new objects go, or the object after which they do. */
  target?: ObjectFolderOrObject | undefined;
}

/** The caller then has the files fetched: until that is done, the resources are URLs. */
export function addAssetToProject(
  { place, accessor, target }: AssetPlace,
  asset: Asset,
  requestedObjectName?: string,
): AddedObjects {
  const objectAssets = readObjectAssets(asset);
  // An agent may have deleted the target while the asset was loaded.
  const neighbor = target?.isAlive ? target : place.objectsContainer.rootFolder;
  return withAssetParts(place.project, asset, objectAssets, (followParts) =>
    editNewObjects(place, () =>
      objectAssets.flatMap(({ object }) => {
        if (!object.type) return [];
        const name = requestedObjectName || object.name || asset.name;
        const newObject = { name, type: object.type, object };
        const node = insertObject(place, accessor, newObject, getInsertionFolderAndPosition(neighbor));
        if (!node) return [];
        followParts(node.getObject());
        node.getObject().setAssetStoreId(asset.id);
        return [node];
      }),
    ),
  );
}

/** Adds the resources and variants of an asset, and lends its objects, which are part of nothing. */
export function withAssetObjects<Result>(
  project: Project,
  asset: Asset,
  use: (objects: vnObject[]) => Result,
): Result {
  const objectAssets = readObjectAssets(asset).filter(({ object }) => object.type);
  if (objectAssets.length === 0) throw new Error(`The asset "${asset.name}" has no object.`);
  const container = new vn.ObjectsContainer(vn.ObjectsContainer.Unknown);
  try {
    const objects = withAssetParts(project, asset, objectAssets, (followParts) =>
      objectAssets.map(({ object: record }, index) => {
        const object = container.insertNewObject(project, record.type, record.name, index);
        unserializeFromJSObject(object, record, 'unserializeFrom', project);
        object.setAssetStoreId(asset.id);
        followParts(object);
        return object;
      }),
    );
    return use(objects);
  } finally {
    container.delete();
  }
}

interface EffectInstallation {
  project: Project;
  effectsContainer: EffectsContainer;
  effectName: string;
  /** Reports the edit of what has the effects. */
  editEffects<Result>(change: () => Result): Result;
}

/** Replaces the effect of that name, if there is one. Returns null for an asset that is no effect. */
export function addEffectAssetToContainer(
  { project, effectsContainer: effects, effectName, editEffects }: EffectInstallation,
  asset: Asset,
): Effect | null {
  const [effectAsset] = readEffectAssets(asset);
  if (!effectAsset) return null;
  const newNames = addResources(project, asset.name, effectAsset.resources);
  return withRenamer(project, newNames, (renamer) =>
    editEffects(() => {
      const effect = effects.hasEffectNamed(effectName)
        ? effects.getEffect(effectName)
        : effects.insertNewEffect(effectName, effects.getEffectsCount());
      unserializeFromJSObject(effect, effectAsset.effect);
      effect.setName(effectName);
      vn.ResourceExposer.exposeEffectResources(effect, renamer);
      return effect;
    }),
  );
}
