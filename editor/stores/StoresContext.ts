import { Catalogue } from '@editor/services/Catalogue';
import { listAllBehaviors, listAllObjects } from '@editor/services/extensionRegistry';
import { createContext, useContext } from 'react';
import { AssetCatalogue } from './assets/AssetCatalogue';
import { AssetFilterChoices } from './assets/AssetFilterChoices';
import { PrivateAssets } from './assets/PrivateAssets';
import { StoreNavigator } from './navigation/StoreNavigator';

/**
 * The catalogues of the store, and what the user has open in it. Each keeps its state in a `Store`, from which components
 * select what they show: this object never changes.
 */
const makeStores = () => ({
  navigator: new StoreNavigator(),
  assets: new AssetCatalogue(),
  assetFilters: new AssetFilterChoices(),
  privateAssets: new PrivateAssets(),
  /** The behaviors and the objects of the store's extensions. */
  behaviors: new Catalogue('behaviors', 'asset', listAllBehaviors),
  objects: new Catalogue('objects', 'asset', listAllObjects),
});
export type Stores = ReturnType<typeof makeStores>;

/** For operations, which have no context. */
export const stores = makeStores();

const StoresContext = createContext(stores);

export const useStores = (): Stores => useContext(StoresContext);
