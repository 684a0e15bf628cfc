/** The assets of the store: the objects of the starter templates, exported as asset packs are. */
import '../../scripts/content/loadExtensions';
import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { basename, extname, join } from 'node:path';
import { ExtensionDependencyCache } from '@core/analysis/assets/ExtensionDependencyCache';
import { ObjectAssetSerializer } from '@core/analysis/assets/ObjectAssetSerializer';
import { VectorString } from '@core/binding/collections';
import { MetadataProvider } from '@core/metadata/MetadataProvider';
import type { Project } from '@core/project/Project';
import { ProjectHelper } from '@core/project/ProjectHelper';
import { SerializerElement } from '@core/serialization/SerializerElement';
import { JsPlatform } from '@core/vocabulary/JsPlatform';
import type { Asset, AssetShortHeader, AssetStorePack, PrivateAssetPack } from '@editor/services/asset';
import { backgrounds } from '../../scripts/content/art/backgrounds';
import { creatures } from '../../scripts/content/art/creatures';
import { gauges } from '../../scripts/content/art/gauges';
import { hero } from '../../scripts/content/art/hero';
import { controls, items } from '../../scripts/content/art/items';
import { space } from '../../scripts/content/art/space';
import { terrain } from '../../scripts/content/art/terrain';
import { describeImage } from './images';
import { author, license, modelPicturesFolder, type PackSource, templatesFolder } from './packs';

/** What others can't use in their games as it is: texts mostly, and what the template's events draw. */
const leftOutTypes = [
  'BBText::BBText',
  'TextObject::Text',
  'Lighting::LightObject',
  'PrimitiveDrawing::Drawer',
  'TextInput::TextInputObject',
  'Video::VideoObject',
];

/** The store has names of its own for the most used types. */
const storeTypes: Record<string, string> = {
  Sprite: 'sprite',
  'TiledSpriteObject::TiledSprite': 'tiled',
  'PanelSpriteObject::PanelSprite': '9patch',
};

/**
 * Both the packs and their assets take the tag from here, so the two can't differ: it is the first
 * tag of each asset.
 */
export const getPackTag = ({ name }: PackSource): string => name.toLowerCase();

/**
 * The keys end up as tags of the assets. Their order counts too: a picture name that is in two of
 * these modules goes to the folder named first.
 */
const folders = { hero, creatures, items, controls, space, terrain, backgrounds, gauges };

/** The folder of the pack in which an asset is, by what its first image shows. */
function findFolder(type: string, file: string | undefined): string {
  // "assets/Coin.png" gives "Coin", which is then looked up among the names of the drawn pictures.
  // Without a file, the name stays undefined and no folder matches.
  const name = file && basename(file, extname(file));
  // `hasOwn` and not `in`: a picture called "constructor" would otherwise be found in the first
  // folder, by inheritance.
  const folder = Object.entries(folders).find(([, pictures]) => name && Object.hasOwn(pictures, name));
  if (folder) return folder[0];
  return type === 'Scene3D::Model3DObject' ? 'models' : 'more';
}

/**
 * The same text gives the same id at each start, so ids can be kept between runs. Of the 40 digits
 * of the hash, 30 are used, in the form of a version 4 UUID: the digits 13 and 17 give way to a
 * fixed 4 and 8, and the last 8 are dropped. A hash that starts with
 * 0123456789abcdef0123456789abcdef becomes 01234567-89ab-4def-8123-456789abcdef.
 */
const makeId = (text: string): string =>
  createHash('sha1')
    .update(text)
    .digest('hex')
    .replace(/^(.{8})(.{4}).(.{3}).(.{3})(.{12}).*$/, '$1-$2-4$3-8$4-$5');

/** "SmallMeteor2" as "Small meteor 2". */
const toWords = (name: string): string => {
  // A space goes only where a small letter meets a capital or a digit, so a run of capitals stays
  // together: "UIButton" becomes "Uibutton". The name must not be empty, as the next line reads
  // its first letter.
  const words = name.replace(/([a-z])([A-Z0-9])/g, '$1 $2').toLowerCase();
  return words[0]!.toUpperCase() + words.slice(1);
};

/** Whoever loads a list gets it with the address of the server. */
const getFilesUrl = (pack: PackSource): string =>
  pack.id ? `{server}/files/private-assets/${pack.id}` : `{server}/files/public-assets/${pack.slug}`;

const getModelPictureUrl = (file: string): string => `{server}/files/model-pictures/${file}`;

/**
 * `file` is relative to the folder of the template until `makeAsset` hands copies with full URLs
 * to `parts`.
 */
interface ResourceRecord {
  name: string;
  kind: string;
  file: string;
}
interface Animation {
  directions?: { sprites: object[] }[];
}
/**
 * Only the fields that are read or changed here. Animations are in one of two places, depending on
 * the type of the object: directly on it, or in its `content`.
 */
interface ObjectAsset {
  object: {
    animations?: Animation[];
    content?: { animations?: Animation[] };
    behaviors?: { content?: { useDefaultControls?: boolean } }[];
    persistentUuid?: string;
  };
  resources: ResourceRecord[];
}

export interface StoreAsset {
  header: AssetShortHeader;
  asset: Asset;
}

/**
 * What objects and effects have in common for `makeAsset`. Without a `folder`, it is found by the
 * first image.
 */
interface Description {
  /** What makes the asset another one. */
  content: object;
  name: string;
  objectType: string;
  folder?: string;
  /** By which the editor finds the assets that are objects of a type. */
  typeTag?: string;
  resources: ResourceRecord[];
  animations?: Animation[];
}

/**
 * Builds the short header and the full asset together, so that id, name, type, tags and license
 * are the same in both. What differs between objects and effects comes from `parts`, which gets
 * the resources with their URLs filled in.
 */
function makeAsset(
  pack: PackSource,
  { content, name, objectType, resources, animations = [], ...description }: Description,
  parts: (resources: ResourceRecord[]) => Pick<Asset, 'objectAssets' | 'effectAssets'>,
): StoreAsset {
  const filesUrl = getFilesUrl(pack);
  const image = resources.find(({ kind }) => kind === 'image')?.file;
  // The picture is read from the disk, in the folder of the template, while the URLs made from the
  // same relative path point to where it is served.
  const facts = image ? describeImage(join(templatesFolder, pack.slug, image)) : null;
  const model = resources.find(({ kind }) => kind === 'model3D')?.file;
  // A model has no image to show, so a picture of it stands in, by the same base name: "Tree.glb"
  // of the pack "forest" has "forest/Tree.png". It is used only when the resources hold no image.
  const modelPicture = model && `${pack.slug}/${basename(model, '.glb')}.png`;
  const previewUrl = image ? `${filesUrl}/${image}` : modelPicture && getModelPictureUrl(modelPicture);
  const shared = {
    id: makeId(`${pack.slug} ${JSON.stringify(content)}`),
    name,
    objectType,
    tags: [
      getPackTag(pack),
      description.folder ?? findFolder(objectType, image),
      pack.viewpoint,
      ...(description.typeTag ? [description.typeTag] : []),
    ],
    license,
  };
  // The frames are those of the longest animation, counted in its first direction: animations with
  // 4 and 6 sprites give 6. One without directions counts as 1, and the leading 0 keeps `Math.max`
  // from returning -Infinity when there are no animations.
  return {
    header: {
      ...shared,
      shortDescription: `From the game ${pack.name}`,
      previewImageUrls: previewUrl ? [previewUrl] : [],
      ...(facts && { width: facts.width, height: facts.height }),
      dominantColors:
        facts?.dominantColors ??
        (modelPicture ? describeImage(join(modelPicturesFolder, modelPicture)).dominantColors : []),
      animationsCount: animations.length,
      maxFramesCount: Math.max(0, ...animations.map((each) => each.directions?.[0]?.sprites.length ?? 1)),
      ...(pack.id && { assetPackId: pack.id }),
    },
    asset: {
      ...shared,
      description: `${name}, as in the game **${pack.name}**.`,
      authors: [author],
      ...parts(resources.map((resource) => ({ ...resource, file: `${filesUrl}/${resource.file}` }))),
    },
  };
}

/** In their template, events tell the characters where to go. In other games, the keys do. */
function turnOnDefaultControls({ behaviors = [] }: ObjectAsset['object']): void {
  // Changes the record in place. Behaviors that don't have the setting are left without it.
  for (const { content } of behaviors)
    if (content?.useDefaultControls === false) content.useDefaultControls = true;
}

/**
 * Takes the global objects first, then those of each scene. The same object can come up several
 * times; `readPack` removes the copies by id.
 */
function listObjectAssets(pack: PackSource, project: Project): StoreAsset[] {
  const cache = new ExtensionDependencyCache();
  return [project.objects, ...project.layouts.map((layout) => layout.objects)]
    .flatMap(({ objects }) => objects)
    .filter(({ type }) => !leftOutTypes.includes(type))
    .map((object) => {
      const element = new SerializerElement();
      ObjectAssetSerializer.serializeTo(project, object, object.name, element, new VectorString(), cache);
      const [record] = (element.toPlain() as unknown as { objectAssets: [ObjectAsset] }).objectAssets;
      // Has to come before the content is taken out: the id is then made from the settings that
      // the asset is delivered with.
      turnOnDefaultControls(record.object);
      // The UUID is left out of what the id is made from, so that objects alike but for their UUID
      // count as one. The asset itself keeps it, as it is built from `record`.
      const { persistentUuid: _, ...content } = record.object;
      return makeAsset(
        pack,
        {
          content,
          name: toWords(object.name),
          objectType: storeTypes[object.type] ?? object.type,
          typeTag: MetadataProvider.getObjectMetadata(JsPlatform.get(), object.type).assetStoreTag,
          resources: record.resources,
          animations: record.object.animations ?? record.object.content?.animations,
        },
        (resources) => ({ objectAssets: [{ ...record, resources }] }),
      );
    });
}

function listEffectAssets(pack: PackSource, project: Project): StoreAsset[] {
  // Effects refer to resources by name only, so the full records are needed to look them up.
  const allResources = project.resources.resources.map((resource) => resource.save());
  return project.layouts
    .flatMap(({ layers }) => layers.layers)
    .flatMap(({ effects }) => effects.effects)
    .filter((effect) => effect.getEffectType().startsWith('Scene3D::'))
    .map((effect) => {
      const record = effect.save();
      // Any text parameter may name a resource. Values that name none, such as a color, simply
      // match nothing in the filter below.
      const names = Object.values(record.stringParameters ?? {});
      return makeAsset(
        pack,
        {
          content: record,
          name: effect.getName(),
          objectType: effect.getEffectType(),
          folder: 'effects',
          resources: allResources.filter(({ name }) => names.includes(name)),
        },
        (resources) => ({ effectAssets: [{ effect: { ...record, enabled: true }, resources }] }),
      );
    });
}

/** The levels of a game have the same background. */
const withoutCopies = (assets: StoreAsset[]): StoreAsset[] => [
  ...new Map(assets.map((each) => [each.asset.id, each])).values(),
];

export interface PackContent {
  objects: StoreAsset[];
  effects: StoreAsset[];
}

/**
 * When assets share an id, the map in `withoutCopies` keeps the place of the first and the value
 * of the last.
 */
export function readPack(pack: PackSource): PackContent {
  const file = join(templatesFolder, pack.slug, `${pack.slug}.json`);
  const project = ProjectHelper.createNewVNRTProject();
  project.load(JSON.parse(readFileSync(file, 'utf8')));
  project.setProjectFile(file);
  return {
    objects: withoutCopies(listObjectAssets(pack, project)),
    effects: withoutCopies(listEffectAssets(pack, project)),
  };
}

/**
 * Two sprites and a tiled one give `{ sprite: 2, tiled: 1 }`. The values add up to the
 * `assetsCount` of `makePack`.
 */
function countKinds({ objects, effects }: PackContent): Record<string, number> {
  const counts: Record<string, number> = {};
  for (const { header } of [...objects, ...effects])
    counts[header.objectType] = (counts[header.objectType] ?? 0) + 1;
  return counts;
}

export const makePack = (pack: PackSource, content: PackContent): AssetStorePack => ({
  name: pack.name,
  tag: getPackTag(pack),
  thumbnailUrl: `{server}/files/public-assets/${pack.slug}/preview.png`,
  assetsCount: content.objects.length + content.effects.length,
  authors: [{ name: author }],
  licenses: [{ name: license }],
  categories: ['full-game-pack', 'character', 'props'],
  content: countKinds(content),
});

/**
 * The id is passed separately because a `PackSource` may have none. It must equal `pack.id`, which
 * the headers of the assets carry as `assetPackId`.
 */
export const makePrivatePack = (pack: PackSource, id: string, content: PackContent): PrivateAssetPack => ({
  id,
  name: pack.name,
  tag: getPackTag(pack),
  longDescription: `All that is in the game **${pack.name}**.`,
  previewImageUrls: [`{server}/files/public-assets/${pack.slug}/preview.png`],
  content: countKinds(content),
  createdAt: '2024-05-01T10:00:00Z',
  updatedAt: '2024-05-01T10:00:00Z',
});
