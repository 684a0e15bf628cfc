import { list, record } from '@editor/services/answers';
import {
  type Asset,
  type AssetShortHeader,
  type AssetStorePack,
  assetApi,
  assetShortHeaders,
  type CreditedName,
  type StoreEnvironment,
  type StoreFilters,
} from '@editor/services/asset';
import { Catalogue } from '@editor/services/Catalogue';
import { loadStoreFile } from '@editor/services/loadStoreFile';
import { getServiceUrl } from '@foundation/services/serviceUrls';
import { isEffectAsset } from './assetKinds';

export interface AssetCatalogueContent {
  /** Everybody's. What the user has bought comes on top: see `useAssetShortHeaders`. */
  assetShortHeaders: AssetShortHeader[];
  /** Includes effects that this editor doesn't know. */
  effectShortHeaders: AssetShortHeader[];
  filters: StoreFilters;
  /** Packs that are free. */
  publicAssetPacks: AssetStorePack[];
  authors: CreditedName[];
  licenses: CreditedName[];
  /** Where the assets themselves are. */
  assetsUrl: string;
}

const packs = list<AssetStorePack>('name', 'tag', '?authors{}[]', '?categories[]');
const credits = list<CreditedName>('name', 'website');

async function fetchCatalogue(environment: StoreEnvironment): Promise<AssetCatalogueContent> {
  const query = { environment };
  const [urls, { authorsUrl }, { licensesUrl }] = await Promise.all([
    assetApi('GET /asset', { query }),
    assetApi('GET /author', { query }),
    assetApi('GET /license', { query }),
  ]);
  const [assets, effects, filters, { starterPacks }, authors, licenses] = await Promise.all([
    loadStoreFile(urls.assetShortHeadersUrl, assetShortHeaders),
    // The store works without the effects.
    urls.effectShortHeadersUrl
      ? loadStoreFile(urls.effectShortHeadersUrl, assetShortHeaders).catch(() => [])
      : [],
    loadStoreFile(urls.filtersUrl, record<StoreFilters>('allTags[]', 'defaultTags[]', 'tagsTree{}[]')),
    loadStoreFile(urls.assetPacksUrl, record<{ starterPacks: AssetStorePack[] }>({ starterPacks: packs })),
    loadStoreFile(authorsUrl, credits),
    loadStoreFile(licensesUrl, credits),
  ]);
  return {
    assetShortHeaders: assets,
    effectShortHeaders: effects,
    filters,
    publicAssetPacks: starterPacks,
    authors,
    licenses,
    assetsUrl: urls.assetCdn?.baseUrl?.[environment] ?? getServiceUrl('assetsDatabase'),
  };
}

export class AssetCatalogue extends Catalogue<AssetCatalogueContent> {
  #environment: StoreEnvironment = 'live';

  constructor() {
    super('assets', 'asset', () => fetchCatalogue(this.#environment));
  }

  get environment(): StoreEnvironment {
    return this.#environment;
  }

  /** Shows the catalogue that is being prepared, or the one that everybody sees. */
  setEnvironment(environment: StoreEnvironment): void {
    this.#environment = environment;
    void this.reload();
  }

  /** Rejects when the asset can't be loaded. */
  async fetchPublicAsset({ id }: AssetShortHeader): Promise<Asset> {
    await this.load();
    const { content } = this.store.getState();
    const assetsUrl = content?.assetsUrl ?? getServiceUrl('assetsDatabase');
    return loadStoreFile(`${assetsUrl}/assets/${encodeURIComponent(id)}.json`, record<Asset>('id'));
  }
}

export type AssetsById = Readonly<Record<string, AssetShortHeader>>;

/** The user's own assets replace public ones of the same id. */
export function getAssetShortHeadersById(
  catalogue: AssetCatalogueContent | null,
  received: readonly AssetShortHeader[] | null,
): AssetsById | null {
  const effects = catalogue?.effectShortHeaders.filter(isEffectAsset) ?? [];
  const all = [...(catalogue?.assetShortHeaders ?? []), ...effects, ...(received ?? [])];
  return all.length > 0 ? Object.fromEntries(all.map((asset) => [asset.id, asset])) : null;
}

/** Tools may pass a shortened id. Returns null when it fits several assets, or none. */
export function findAssetShortHeader(assets: AssetsById | null, id: string): AssetShortHeader | null {
  if (!assets) return null;
  if (Object.hasOwn(assets, id)) return assets[id]!;
  const found = Object.keys(assets).filter((each) => each.startsWith(id));
  return found.length === 1 ? assets[found[0]!]! : null;
}
