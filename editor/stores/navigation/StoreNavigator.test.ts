/*
 * Runs the navigator through sequences of visits without rendering anything. Within a test, each
 * step builds on the history left by the one before, so the order of the calls matters. The checks
 * look at the page on top, at the shared search text and at what going back returns.
 */
import type { AssetShortHeader, AssetStorePack } from '@editor/services/asset';
import { expect, it } from 'vitest';
import { StoreNavigator } from './StoreNavigator';
import { isHomePage, isSearchResultPage } from './StorePage';

/**
 * The casts leave out most fields: opening a pack reads only its tag, and the asset is merely
 * stored.
 */
const pack = { name: 'Castle', tag: 'castle' } as AssetStorePack;
const asset = { id: '1' } as AssetShortHeader;

it('finds a page as it was left, with the search text of that time', () => {
  const navigator = new StoreNavigator();
  navigator.setSearchText('wall');
  navigator.openSearchResultPage();
  navigator.openPageOfAssets(2);
  // Plays the part of a mounted page. The position is read when the next page opens, which is how
  // 300 gets into the page that is left.
  navigator.followScrolling(() => 300);
  // "wall" is saved with the page that is left, while the new page starts with an empty text.
  navigator.openInformationPage({ openedAssetShortHeader: asset }, { clearSearchText: true });
  expect(navigator.store.getState().searchText).toBe('');
  expect(navigator.backToPreviousPage()).toMatchObject({
    searchText: 'wall',
    pageBreakIndex: 2,
    scrollPosition: 300,
  });
  // Here the page that is left is given an empty text, so going back does not bring "wall" back.
  navigator.openPackPage(pack, { storeSearchText: false });
  expect(navigator.backToPreviousPage().searchText).toBe('');
  // The current page already lists assets, so it is reset in place and nothing is added to the
  // history. That is why a single step back then reaches the home page.
  navigator.openSearchResultPage();
  expect(navigator.getCurrentPage()).toMatchObject({ pageBreakIndex: 0, scrollPosition: 0 });
  expect(isHomePage(navigator.backToPreviousPage())).toBe(true);
  // The first page stays.
  expect(navigator.backToPreviousPage()).toBe(navigator.getCurrentPage());
});

it('shows the next user nothing that the former one had open, also behind an own part of the store', () => {
  const navigator = new StoreNavigator();
  navigator.openPackPage(pack);
  const bringBackPages = navigator.openOwnPages();
  // While the pages are covered, this replaces the covered ones by the home page alone and opens a
  // fresh search page, so the pack cannot return.
  navigator.startOver();
  expect(isSearchResultPage(navigator.getCurrentPage())).toBe(true);
  bringBackPages();
  expect(isHomePage(navigator.getCurrentPage())).toBe(true);
  navigator.openPackPage(pack);
  navigator.startOver();
  expect(navigator.store.getState().pages.map(isHomePage)).toEqual([true]);
});

it('walks through the folders of a pack, and forgets all but the home page and the last one', () => {
  const navigator = new StoreNavigator();
  navigator.openShopCategoryPage('game-assets');
  expect([isHomePage, isSearchResultPage].map((is) => is(navigator.getCurrentPage()))).toEqual([true, false]);
  navigator.openPackPage(pack);
  navigator.navigateInsideFolder('walls');
  navigator.navigateInsideFolder('stone');
  // Index 1 keeps two entries: "castle", "walls", "stone" becomes "castle", "walls".
  navigator.goBackToFolderIndex(1);
  expect(navigator.getCurrentPage()).toMatchObject({
    openedShopCategory: 'game-assets',
    selectedFolders: ['castle', 'walls'],
  });
  // Home, category, pack becomes home, pack. Going back therefore finds no "game-assets" category.
  navigator.clearHistory();
  navigator.openSearchResultPage();
  expect(navigator.getCurrentPage().openedAssetPack).toBe(pack);
  expect(navigator.backToPreviousPage().openedShopCategory).toBe(null);
});
