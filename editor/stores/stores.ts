import { Catalogue } from '@editor/services/Catalogue';
import { listAllBehaviors, listAllObjects } from '@editor/services/extensionRegistry';
import { releaseApi } from '@editor/services/release';
import { shopApi } from '@editor/services/shop';
import { AssetCatalogue } from './assets/AssetCatalogue';
import { AssetFilterChoices } from './assets/AssetFilterChoices';
import { PrivateAssets } from './assets/PrivateAssets';
import { CreditsDialogsStore } from './credits/CreditsDialogsStore';
import { StoreNavigator } from './navigation/StoreNavigator';
import { loadLicenses } from './purchases/loadLicenses';
import { listResources } from './resources/listResources';
import { ResourceFilterChoices } from './resources/resourceFilters';

/**
 * The catalogues of the store, and what the user has open in it. Each keeps its state in a `Store`, from which components
 * select what they show: this object never changes.
 */
const assets = new AssetCatalogue();

const makeStores = () => ({
  navigator: new StoreNavigator(),
  assets,
  assetFilters: new AssetFilterChoices(),
  privateAssets: new PrivateAssets(),
  resources: new Catalogue('resources', 'asset', () => listResources(assets.environment)),
  resourceFilters: new ResourceFilterChoices(),
  /** The behaviors and the objects of the store's extensions. */
  behaviors: new Catalogue('behaviors', 'asset', listAllBehaviors),
  objects: new Catalogue('objects', 'asset', listAllObjects),
  bundles: new Catalogue('bundles', 'shop', () => shopApi('GET /bundle')),
  assetPackListings: new Catalogue('asset packs', 'shop', () => shopApi('GET /asset-pack')),
  gameTemplates: new Catalogue('game templates', 'shop', () => shopApi('GET /game-template')),
  courseListings: new Catalogue('courses', 'shop', () => shopApi('GET /course')),
  creditsPackages: new Catalogue('credit packages', 'shop', () => shopApi('GET /credits-package')),
  announcements: new Catalogue('announcements', 'release', () => releaseApi('GET /announcement')),
  promotions: new Catalogue('promotions', 'release', () => releaseApi('GET /promotion')),
  licenses: new Catalogue('licenses', 'shop', loadLicenses),
  creditsDialogs: new CreditsDialogsStore(),
});
export type Stores = ReturnType<typeof makeStores>;

export const stores = makeStores();
