import type { AssetShortHeader, AssetStorePack, PrivateAssetPack } from '@editor/services/asset';
import type { ProductListingData } from '@editor/services/shop';
import type { ChosenCategory } from '@ui/search/useStoreItemSearch';

/** A page of the store: what it shows, and what it needs to look the same when the user comes back to it. */
export interface StorePage {
  openedAssetShortHeader: AssetShortHeader | null;
  openedShopCategory: string | null;
  openedAssetPack: AssetStorePack | PrivateAssetPack | null;
  openedPrivateAssetPackListingData: ProductListingData | null;
  openedPrivateGameTemplateListingData: ProductListingData | null;
  openedBundleListingData: ProductListingData | null;
  /** The path inside of a pack. It starts with the pack's own tag. */
  selectedFolders: readonly string[];
  /** The tag whose assets the page shows. */
  chosenCategory: ChosenCategory | null;
  displayAssets: boolean;
  searchText: string;
  /** Which sixty assets are shown. */
  pageBreakIndex: number;
  scrollPosition: number;
}

export const assetStoreHomePageState: StorePage = {
  openedAssetShortHeader: null,
  openedShopCategory: null,
  openedAssetPack: null,
  openedPrivateAssetPackListingData: null,
  openedPrivateGameTemplateListingData: null,
  openedBundleListingData: null,
  selectedFolders: [],
  chosenCategory: null,
  displayAssets: false,
  searchText: '',
  pageBreakIndex: 0,
  scrollPosition: 0,
};

const isProductOpen = (page: StorePage): boolean =>
  !!(
    page.openedAssetShortHeader ||
    page.openedPrivateAssetPackListingData ||
    page.openedPrivateGameTemplateListingData ||
    page.openedBundleListingData
  );

/** The pages of categories count, too. */
export const isHomePage = (page: StorePage): boolean =>
  !isProductOpen(page) && !page.openedAssetPack && !page.chosenCategory && !page.displayAssets;

/** Whether it lists assets: those of a search, of a tag or of a pack. */
export const isSearchResultPage = (page: StorePage): boolean => !isHomePage(page) && !isProductOpen(page);

export const makeTagCategory = (tag: string): ChosenCategory => ({
  node: { name: tag, children: [], allChildrenTags: [] },
  parentNodes: [],
});
