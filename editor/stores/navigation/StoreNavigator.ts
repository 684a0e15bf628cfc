import type { AssetStorePack, PrivateAssetPack } from '@editor/services/asset';
import { Store } from '@foundation/Store';
import { assetStoreHomePageState, isSearchResultPage, makeTagCategory, type StorePage } from './StorePage';

interface OpeningOptions {
  /** Whether the page that is left gets its search text back when the user returns to it: it does by default. */
  storeSearchText?: boolean;
  clearSearchText?: boolean;
}

interface VisitedPages {
  searchText: string;
  pages: readonly StorePage[];
}
const onlyHome: VisitedPages = { searchText: '', pages: [assetStoreHomePageState] };

/** The pages of the store that the user visited. All screens of the store share them, also after they were closed. */
export class StoreNavigator {
  readonly store = new Store<
    VisitedPages & {
      /** How often the list on the current page was replaced: the new one is shown from its top. */
      newListsCount: number;
    }
  >({ ...onlyHome, newListsCount: 0 });

  #readScrollPosition: (() => number) | null = null;
  /** The pages that come back once a part of the store with pages of its own is closed. */
  #coveredPages: VisitedPages | null = null;

  getCurrentPage = (): StorePage => this.store.getState().pages.at(-1)!;
  setSearchText = (searchText: string): void => this.store.update({ searchText });

  /**
   * Remembers how far the page on the screen was scrolled when another one opens. Returns what the page calls when it is
   * removed, as when the store is closed.
   */
  followScrolling(readPosition: () => number): () => void {
    this.#readScrollPosition = readPosition;
    return () => {
      if (this.#readScrollPosition !== readPosition) return;
      this.#replaceCurrentPage({ scrollPosition: readPosition() });
      this.#readScrollPosition = null;
    };
  }

  #replaceCurrentPage(changes: Partial<StorePage>): void {
    const { pages } = this.store.getState();
    this.store.update({ pages: [...pages.slice(0, -1), { ...pages.at(-1)!, ...changes }] });
  }

  #showNewList(changes: Partial<StorePage>): void {
    const { newListsCount } = this.store.getState();
    this.store.update({ newListsCount: newListsCount + 1 });
    const { pageBreakIndex, scrollPosition } = this.getCurrentPage();
    // While the user types, the page stays the same object, and is rendered no more than necessary.
    if (pageBreakIndex > 0 || scrollPosition > 0 || Object.keys(changes).length > 0)
      this.#replaceCurrentPage({ pageBreakIndex: 0, scrollPosition: 0, ...changes });
  }

  #push(page: Partial<StorePage>, left: Partial<StorePage> = {}, searchText?: string): void {
    const { pages } = this.store.getState();
    const scrollPosition = this.#readScrollPosition?.() ?? 0;
    this.#readScrollPosition = null;
    this.store.update({
      pages: [
        ...pages.slice(0, -1),
        { ...pages.at(-1)!, scrollPosition, ...left },
        { ...assetStoreHomePageState, ...page },
      ],
      ...(searchText !== undefined && { searchText }),
    });
  }

  #pushFromSearch(
    page: Partial<StorePage>,
    { storeSearchText = true, clearSearchText = false }: OpeningOptions = {},
  ): void {
    const { searchText } = this.store.getState();
    this.#push(page, { searchText: storeSearchText ? searchText : '' }, clearSearchText ? '' : searchText);
  }

  /** With the search text of that time. Returns the page that is then shown. */
  backToPreviousPage(): StorePage {
    const pages = this.store.getState().pages.slice(0, -1);
    const previous = pages.at(-1);
    if (!previous) return this.getCurrentPage();
    this.#readScrollPosition = null;
    this.store.update({ pages, searchText: previous.searchText });
    return previous;
  }

  openHome(): void {
    this.#readScrollPosition = null;
    this.store.update(onlyHome);
  }

  /** All assets, without a way back. */
  openSearchPage(): void {
    this.#readScrollPosition = null;
    this.store.update({ pages: [{ ...assetStoreHomePageState, displayAssets: true }], searchText: '' });
  }

  /** For a part of the store that has pages of its own. Returns what brings back those that the user had open. */
  openOwnPages(): () => void {
    this.#coveredPages = this.store.getState();
    this.openSearchPage();
    return () => {
      this.#readScrollPosition = null;
      this.store.update(this.#coveredPages ?? {});
      this.#coveredPages = null;
    };
  }

  /** Once a user has left: the pages may show what the next one doesn't have, or may not buy. */
  startOver(): void {
    if (this.#coveredPages) {
      this.#coveredPages = onlyHome;
      this.openSearchPage();
    } else this.openHome();
  }

  /** From the current page, "Back" then leads to the home page. */
  clearHistory(): void {
    const { pages } = this.store.getState();
    if (pages.length > 1) this.store.update({ pages: [assetStoreHomePageState, pages.at(-1)!] });
  }

  openSearchResultPage(): void {
    if (isSearchResultPage(this.getCurrentPage())) this.#showNewList({});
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

  /** Another sixty assets of the same list. */
  openPageOfAssets = (pageBreakIndex: number): void => this.#showNewList({ pageBreakIndex });

  navigateInsideFolder = (folder: string): void =>
    this.#showNewList({ selectedFolders: [...this.getCurrentPage().selectedFolders, folder] });

  goBackToFolderIndex = (index: number): void =>
    this.#showNewList({ selectedFolders: this.getCurrentPage().selectedFolders.slice(0, index + 1) });
}
