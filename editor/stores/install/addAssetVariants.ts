import type { EventsBasedObjectVariant, Project, ResourcesRenamer, vnObject } from '@core/library';
import { addVariant, findCustomObjectType, followDefaultVariant } from '@editor/project/objects/variants';
import { unserializeFromJSObject } from '@editor/project/serialization/serialization';
import type { ObjectAsset } from './objectAssets';

/** Makes an object that came with the variants use them. */
type FollowVariants = (object: vnObject) => void;

const getVariantKey = (objectType: string, name: string): string => `${objectType}::${name}`;

/**
 * Adds the variants of custom objects that an asset has, once: the user edits copies of them only. They get other names
 * where the user has variants of the same name.
 */
export function addAssetVariants(
  project: Project,
  assetId: string,
  records: ObjectAsset['variants'],
  renamer: ResourcesRenamer,
): FollowVariants {
  const newNames = new Map<string, string>();
  const followVariants: FollowVariants = (object) => {
    const type = object.getType();
    if (!project.hasEventsBasedObject(type)) return;
    const configuration = vn.asCustomObjectConfiguration(object.getConfiguration());
    const newName = newNames.get(getVariantKey(type, configuration.getVariantName()));
    if (newName !== undefined) configuration.setVariantName(newName);
  };
  const added: EventsBasedObjectVariant[] = [];
  for (const { objectType, variant: record } of records) {
    const type = findCustomObjectType(project, objectType);
    if (!type || !record.name) continue;
    const installed = type.eventsBasedObject
      .getVariants()
      .variants.find(
        (each) => each.getAssetStoreAssetId() === assetId && each.getAssetStoreOriginalName() === record.name,
      );
    const name =
      installed?.getName() ??
      addVariant(project, type, record.name, (variant) => {
        const freeName = variant.getName();
        unserializeFromJSObject(variant, record, 'unserializeFrom', project);
        variant.setName(freeName);
        variant.setAssetStoreAssetId(assetId);
        variant.setAssetStoreOriginalName(record.name);
        // It may have been made for another version of the extension, with other children.
        followDefaultVariant(project, type.eventsBasedObject);
        added.push(variant);
      });
    newNames.set(getVariantKey(objectType, record.name), name);
  }
  // Children are custom objects, too, of which the variants are only known now.
  for (const child of added.flatMap((variant) => variant.getObjects().objects)) {
    vn.ResourceExposer.exposeObjectResources(child, renamer);
    followVariants(child);
  }
  return followVariants;
}
