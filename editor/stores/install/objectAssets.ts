/** The objects that an asset of the store, or a file of a pack, describes. */
import { SafeExtractor } from '@foundation/SafeExtractor';

export interface ResourceRecord {
  name: string;
  kind: string;
  file: string;
}

/**
 * Texts that are missing or of another type arrive as '', so users of these records test for
 * emptiness: an object without a type and a variant without a name are skipped. The records keep
 * their further fields at runtime, which unserializing needs.
 */
export interface ObjectAsset {
  object: { name: string; type: string };
  resources: ResourceRecord[];
  requiredExtensions: { extensionName: string; extensionVersion: string }[];
  variants: { objectType: string; variant: { name: string } }[];
}

/** The record, with each of the keys as a string. */
const withTexts = <Key extends string>(record: unknown, ...keys: Key[]) => ({
  ...SafeExtractor.extractObject(record),
  ...(Object.fromEntries(
    keys.map((key) => [key, SafeExtractor.extractStringProperty(record, key) ?? '']),
  ) as Record<Key, string>),
});

const readList = (record: unknown, key: string) => SafeExtractor.extractArrayProperty(record, key) ?? [];

const readResources = (record: unknown): ResourceRecord[] =>
  readList(record, 'resources').map((each) => withTexts(each, 'name', 'kind', 'file'));

/** They come from anyone, so no field is trusted to have its type. */
export function readObjectAssets(record: unknown): ObjectAsset[] {
  // Only a missing list throws; an empty one gives an empty result. Assets that may have effects
  // alone must be checked first, as `disownChangedAssetFiles` does.
  const assets = SafeExtractor.extractArrayProperty(record, 'objectAssets');
  if (!assets) throw new Error('The file describes no objects.');
  return assets.map((asset) => ({
    object: withTexts(SafeExtractor.extractObjectProperty(asset, 'object'), 'name', 'type'),
    resources: readResources(asset),
    requiredExtensions: readList(asset, 'requiredExtensions').map((each) =>
      withTexts(each, 'extensionName', 'extensionVersion'),
    ),
    variants: readList(asset, 'variants').map((each) => ({
      ...withTexts(each, 'objectType'),
      variant: withTexts(SafeExtractor.extractObjectProperty(each, 'variant'), 'name'),
    })),
  }));
}

/**
 * Without effects the result is empty instead of an error, which is how
 * `addEffectAssetToContainer` recognizes an asset that is no effect.
 */
export const readEffectAssets = (record: unknown): { effect: object; resources: ResourceRecord[] }[] =>
  readList(record, 'effectAssets').map((asset) => ({
    effect: SafeExtractor.extractObjectProperty(asset, 'effect') ?? {},
    resources: readResources(asset),
  }));

export interface AssetAnimationRecord {
  name: string;
  /** The URLs of its images. */
  frames: string[];
  /** In seconds. */
  timeBetweenFrames: number;
}

/** Reads the animations of the first object, if it has any. */
export function readAssetAnimations(record: unknown): AssetAnimationRecord[] {
  const [objectAsset] = readList(record, 'objectAssets');
  // Sprites name a resource, not a URL. If 'a.png' is listed and 'b.png' isn't, sprites with these
  // two images give one frame, because the unknown one is dropped. Of resources with the same
  // name, the last one counts.
  const urls = new Map(readResources(objectAsset).map(({ name, file }) => [name, file]));
  const object = SafeExtractor.extractObjectProperty(objectAsset, 'object');
  return readList(object, 'animations').map((animation) => {
    // Only the first direction is read. If it has no sprites, the animation stays in the result
    // with empty frames.
    const [direction] = readList(animation, 'directions');
    return {
      name: SafeExtractor.extractStringProperty(animation, 'name') ?? '',
      frames: readList(direction, 'sprites').flatMap(
        (sprite) => urls.get(SafeExtractor.extractStringProperty(sprite, 'image') ?? '') ?? [],
      ),
      timeBetweenFrames: SafeExtractor.extractNumberProperty(direction, 'timeBetweenFrames') ?? 0.1,
    };
  });
}
