/*
 * Merges the saved records of an object and of a store asset with `swapLook`, and writes the
 * result back into the same object as one edit. The asset is prepared first, then the first images
 * of both are measured so that the shown size can be kept. The user can go on working during these
 * waits, so the state of the object is checked again after them.
 */
import type { Project, vnObject } from '@core/library';
import { type EditOptions, edit } from '@editor/project/edits/edit';
import { isObjectBeingEdited, type ObjectsPlace } from '@editor/project/objects/objectEdits';
import { serializeToJSObject, unserializeFromJSObject } from '@editor/project/serialization/serialization';
import type { AssetShortHeader } from '@editor/services/asset';
import { withAssetObjects } from '../install/addAssetToProject';
import { type AssetInstallServices, prepareAssets } from '../install/installAssets';
import { type ImageSize, type ObjectRecord, swapLook } from './swapLook';

const getRecord = (object: vnObject): ObjectRecord => serializeToJSObject(object) as ObjectRecord;

/**
 * Resolves to null when there is no first frame or its image can't be loaded; `swapLook` then
 * leaves scale and points as they are. The loader is imported once there is an image to measure.
 */
async function findFirstImageSize(project: Project, { animations }: ObjectRecord): Promise<ImageSize | null> {
  const image = animations?.[0]?.directions[0]?.sprites[0]?.image;
  if (!image) return null;
  const { CanvasResourcesLoader } = await import('@editor/rendering/CanvasResourcesLoader');
  const texture = await CanvasResourcesLoader.loadCanvasTexture(project, image);
  return texture === CanvasResourcesLoader.getInvalidCanvasTexture() ? null : texture;
}

interface Swap {
  place: ObjectsPlace;
  object: vnObject;
  assetShortHeader: AssetShortHeader;
}

/**
 * Gives an object the look of an asset. Its name, events, behaviors and instances stay. Returns null when the user
 * decided otherwise; rejects when the asset can't be had or is of another type.
 */
export async function swapAsset(
  services: AssetInstallServices,
  { place, object, assetShortHeader }: Swap,
  options?: EditOptions,
): Promise<true | null> {
  const { project } = place;
  const assets = await prepareAssets(services, project, [assetShortHeader]);
  if (!assets || !object.isAlive) return null;
  const ownSize = await findFirstImageSize(project, getRecord(object));
  if (!object.isAlive) return null;
  const { width, height } = assetShortHeader;
  try {
    // Returns a plain record, so the later steps don't need the asset's object itself.
    const look = withAssetObjects(project, assets[0]!, ([assetObject]) => getRecord(assetObject!));
    // A missing or zero dimension in the header leads to measuring the image instead.
    const assetSize = width && height ? { width, height } : await findFirstImageSize(project, look);
    // Nothing is awaited between here and the edit, so what these checks establish still holds
    // when it is applied.
    services.signal?.throwIfAborted();
    if (!object.isAlive) return null;
    if (isObjectBeingEdited(object))
      throw new Error(`"${object.getName()}" was opened in the object editor: close it, then retry.`);
    // The object is serialized anew, not taken from before the waits, so changes made in the
    // meantime survive.
    const record = swapLook(getRecord(object), look, ownSize, assetSize);
    if (!record)
      throw new Error(
        `An object of the type ${object.getType()} can't look like "${assetShortHeader.name}".`,
      );
    edit(
      { kind: 'objects', place, object, hasResourceChanged: true },
      () => unserializeFromJSObject(object, record, 'unserializeFrom', project),
      options,
    );
  } finally {
    // Runs on success, on an early return and on errors inside the `try`, and is awaited before
    // the caller gets its result.
    await services.onFetchNewlyAddedResources();
  }
  return true;
}
