import type { AssetStorePack, PrivateAssetPack } from '@editor/services/asset';
import { Store } from '@foundation/Store';
import { assetStoreHomePageState, isSearchResultPage, makeTagCategory, type StorePage } from './StorePage';

interface OpeningOptions {
  /** Whether the page that is left gets its search text back when the user returns to it: it does by default. */
  storeSearchText?: boolean;
  clearSearchText?: boolean;
}

/** The pages of the store that the user visited. All screens of the store share them, also after they were closed. */
export class StoreNavigator {
  readonly store = new Store<{ searchText: string; pages: readonly StorePage[] }>({
    searchText: '',
    pages: [assetStoreHomePageState],
  });

  getCurrentPage = (): StorePage => this.store.getState().pages.at(-1)!;
  setSearchText = (searchText: string): void => this.store.update({ searchText });

  /** For when the user comes back to the current page. */
  remember = (place: Partial<Pick<StorePage, 'pageBreakIndex' | 'scrollPosition'>>): void =>
    this.#replaceCurrentPage(place);

  #replaceCurrentPage(changes: Partial<StorePage>): void {
    const { pages } = this.store.getState();
    this.store.update({ pages: [...pages.slice(0, -1), { ...pages.at(-1)!, ...changes }] });
  }

  #push(page: Partial<StorePage>): void {
    const { pages } = this.store.getState();
    this.store.update({ pages: [...pages, { ...assetStoreHomePageState, ...page }] });
  }

  #pushFromSearch(
    page: Partial<StorePage>,
    { storeSearchText = true, clearSearchText = false }: OpeningOptions = {},
  ): void {
    this.#replaceCurrentPage({ searchText: storeSearchText ? this.store.getState().searchText : '' });
    this.#push(page);
    if (clearSearchText) this.setSearchText('');
  }

  /** Returns the page that is then shown. */
  backToPreviousPage(): StorePage {
    const { pages } = this.store.getState();
    if (pages.length > 1) this.store.update({ pages: pages.slice(0, -1) });
    return this.getCurrentPage();
  }

  openHome = (): void => this.store.update({ pages: [assetStoreHomePageState] });

  /** All assets, without a way back. */
  openSearchPage = (): void =>
    this.store.update({ pages: [{ ...assetStoreHomePageState, displayAssets: true }] });

  /** From the current page, "Back" then leads to the home page. */
  clearHistory(): void {
    const { pages } = this.store.getState();
    if (pages.length > 1) this.store.update({ pages: [assetStoreHomePageState, pages.at(-1)!] });
  }

  openSearchResultPage(): void {
    if (isSearchResultPage(this.getCurrentPage()))
      this.#replaceCurrentPage({ pageBreakIndex: 0, scrollPosition: 0 });
    else this.#push({ displayAssets: true });
  }

  openTagPage = (tag: string): void =>
    this.#push({ displayAssets: true, chosenCategory: makeTagCategory(tag), selectedFolders: [tag] });

  openShopCategoryPage = (category: string): void => this.#push({ openedShopCategory: category });

  openPackPage(assetPack: AssetStorePack | PrivateAssetPack, options?: OpeningOptions): void {
    const { openedShopCategory } = this.getCurrentPage();
    const { tag } = assetPack;
    this.#pushFromSearch(
      {
        openedAssetPack: assetPack,
        openedShopCategory,
        displayAssets: true,
        chosenCategory: makeTagCategory(tag),
        selectedFolders: [tag],
      },
      options,
    );
  }

  /** The page of one product or asset, as in `openInformationPage({ openedAssetShortHeader })`. */
  openInformationPage = (
    page: Partial<
      Pick<
        StorePage,
        | 'openedAssetShortHeader'
        | 'openedPrivateAssetPackListingData'
        | 'openedPrivateGameTemplateListingData'
        | 'openedBundleListingData'
      >
    >,
    options?: OpeningOptions,
  ): void => this.#pushFromSearch(page, options);

  #openFolder = (selectedFolders: readonly string[]): void =>
    this.#replaceCurrentPage({ selectedFolders, pageBreakIndex: 0, scrollPosition: 0 });

  navigateInsideFolder = (folder: string): void =>
    this.#openFolder([...this.getCurrentPage().selectedFolders, folder]);

  goBackToFolderIndex = (index: number): void =>
    this.#openFolder(this.getCurrentPage().selectedFolders.slice(0, index + 1));
}
