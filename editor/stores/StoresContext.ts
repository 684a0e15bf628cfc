import { createContext, useContext } from 'react';
import { AssetCatalogue } from './assets/AssetCatalogue';
import { AssetFilterChoices } from './assets/AssetFilterChoices';
import { PrivateAssets } from './assets/PrivateAssets';
import { StoreNavigator } from './navigation/StoreNavigator';

/**
 * The catalogues of the store, and what the user has open in it. Each keeps its state in a `Store`, from which components
 * select what they show: this object never changes.
 */
export const makeStores = () => ({
  navigator: new StoreNavigator(),
  assets: new AssetCatalogue(),
  assetFilters: new AssetFilterChoices(),
  privateAssets: new PrivateAssets(),
});
export type Stores = ReturnType<typeof makeStores>;

const StoresContext = createContext(makeStores());

export const useStores = (): Stores => useContext(StoresContext);
