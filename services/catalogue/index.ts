/**
 * What the store has: made from the starter templates when somebody first asks for it, which takes a second. It never
 * changes.
 */
import type {
  AssetShortHeader,
  AssetStorePack,
  CreditedName,
  PrivateAssetPack,
  StoreFilters,
  StoreResource,
} from '@editor/services/asset';
import { getPackTag, makePack, makePrivatePack, readPack, type StoreAsset } from './assets';
import { makeExtensionFiles } from './extensions';
import { license, type PackSource, packs } from './packs';
import { makeResourceLists } from './resources';

export { resourceFiles } from './resources';

/** A pack that must be bought, with all its assets. */
export interface PrivatePack {
  record: PrivateAssetPack;
  /**
   * Objects come first, then effects, both in the order in which the pack was read.
   */
  headers: AssetShortHeader[];
}

interface Catalogue {
  /** By their ids, also those that must be bought. */
  assets: ReadonlyMap<string, StoreAsset>;
  /** By their names: the lists that the answers of the asset service refer to. */
  lists: {
    assets: object[];
    effects: object[];
    filters: StoreFilters;
    packs: { starterPacks: AssetStorePack[] };
    authors: CreditedName[];
    licenses: CreditedName[];
    resources: StoreResource[];
    resourcesV2: StoreResource[];
    extensions: object;
    behaviors: object;
    objects: object;
  };
  privatePacks: PrivatePack[];
  /** By their names: extensions, and their descriptions. */
  extensions: ReadonlyMap<string, object>;
}

/**
 * A pack without a product id costs nothing. This decides whether its assets go into the lists or
 * only into the private packs and the map by id.
 */
const isFree = ({ id }: PackSource): boolean => id === undefined;

/**
 * Gets the assets of free packs only, so no tags of packs that must be bought show up in the
 * filters. The tree has two levels: packs, and the folders in them.
 */
function makeFilters(assets: readonly StoreAsset[]): StoreFilters {
  const allTags = [...new Set(assets.flatMap(({ header }) => header.tags))];
  const tagsTree = packs.filter(isFree).map((pack) => {
    const name = getPackTag(pack);
    // This relies on the order of the tags in a header: first the tag of the pack, then the
    // folder. With another order, packs would have no folders or wrong ones.
    const inside = assets.filter(({ header }) => header.tags[0] === name);
    const folders = [...new Set(inside.map(({ header }) => header.tags[1]!))];
    return {
      name,
      children: folders.map((folder) => ({ name: folder, children: [], allChildrenTags: [] })),
      allChildrenTags: folders,
    };
  });
  return { allTags, defaultTags: packs.filter(isFree).map(getPackTag), tagsTree };
}

function makeCatalogue(): Catalogue {
  // Each pack is read once here, and the lists, the private packs and the map all share the same
  // asset objects.
  const contents = packs.map((pack) => ({ pack, content: readPack(pack) }));
  const extensions = makeExtensionFiles();
  const free = contents.filter(({ pack }) => isFree(pack));
  // Has the assets of all packs, free or not, so that one that must be bought can be found by its
  // id although no list shows it.
  const all = contents.flatMap(({ content }) => [...content.objects, ...content.effects]);
  const headersOf = (assets: StoreAsset[]) => assets.map(({ header }) => header);
  return {
    assets: new Map(all.map((each) => [each.asset.id, each])),
    lists: {
      assets: headersOf(free.flatMap(({ content }) => content.objects)),
      effects: headersOf(free.flatMap(({ content }) => content.effects)),
      filters: makeFilters(free.flatMap(({ content }) => [...content.objects, ...content.effects])),
      packs: { starterPacks: free.map(({ pack, content }) => makePack(pack, content)) },
      authors: [{ name: 'Kelvaro', website: '{server}/website/authors/kelvaro' }],
      licenses: [{ name: license, website: 'https://creativecommons.org/publicdomain/zero/1.0/' }],
      ...makeResourceLists(),
      ...extensions.lists,
    },
    privatePacks: contents.flatMap(({ pack, content }) =>
      pack.id
        ? {
            record: makePrivatePack(pack, pack.id, content),
            headers: headersOf([...content.objects, ...content.effects]),
          }
        : [],
    ),
    extensions: extensions.files,
  };
}

/**
 * Made at the first call and then kept: callers share one object, so a change to it would reach
 * them all. If making it throws, nothing is kept, and the next call tries again.
 */
let catalogue: Catalogue | undefined;
export function getCatalogue(): Catalogue {
  catalogue ??= makeCatalogue();
  return catalogue;
}
