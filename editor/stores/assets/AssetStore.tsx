import type { vnObject } from '@core/library';
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import type { AssetShortHeader } from '@editor/services/asset';
import { useCatalogue } from '@editor/services/Catalogue';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { msg } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { capitalize } from '@foundation/text/capitalize';
import { IconButton } from '@ui/buttons/IconButton';
import { Records } from '@ui/errors/RecordBoundary';
import { BackIcon, FilterIcon } from '@ui/icons/icons';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { RenderAfterPaint } from '@ui/layout/RenderAfterPaint';
import { ResponsiveSideDrawer } from '@ui/layout/ResponsiveSideDrawer';
import { SearchBar } from '@ui/search/SearchBar';
import { Text } from '@ui/text/Text';
import { useWindowSize } from '@ui/window/useWindowSize';
import { House } from 'lucide-react';
import { memo, useEffect, useLayoutEffect, useState } from 'react';
import { AssetStoreFiltersPanel } from '../filters/AssetStoreFiltersPanel';
import { isHomePage, isSearchResultPage } from '../navigation/StorePage';
import { isProductPage, ProductPage } from '../products/ProductPage';
import { stores } from '../stores';
import { reportAssetOpened } from '../usageReports';
import { AssetDetails } from './AssetDetails';
import { AssetStoreHome } from './AssetStoreHome';
import { AssetsList, type ShownAssetsProps } from './AssetsList';
import { hasAudioResources, isAudioOnlyAsset } from './assetKinds';
import { PackSoundsDownloadButton } from './PackSoundsDownloadButton';
import { AssetSwappingFilter } from './searchFilters';
import { useAssetShortHeaders, usePreparedAssetSearch } from './useAssetSearch';

const HomeIcon = outlineIcon(House);

interface AssetStoreProps extends ShownAssetsProps {
  /** Shows only the assets by which it could be replaced. */
  assetSwappedObject?: vnObject;
  displayPromotions?: boolean;
}

/** The store: one of its pages, as the navigator says, below a bar to search and to go back. */
export function AssetStore({ assetSwappedObject, displayPromotions, ...shownAssets }: AssetStoreProps) {
  const { navigator, assetFilters } = stores;
  const { fixedObjectTypes, fixedEffectTarget, onlyShowAssets } = shownAssets;
  const isRestrictedToAssets = !!assetSwappedObject || !!fixedObjectTypes;
  useOwnPages(isRestrictedToAssets);
  useSwappedObject(assetSwappedObject);
  const pages = useStoreValue(navigator.store, (state) => state.pages);
  const page = pages.at(-1)!;
  const { openedAssetShortHeader, openedAssetPack } = page;
  const { isMobile } = useWindowSize();
  const isHome = isHomePage(page);
  useEffect(() => {
    if (isHome) assetFilters.clearAllFilters();
  }, [isHome, assetFilters]);
  const isListOfAssets = isSearchResultPage(page);
  const [filtersChoice, setAreFiltersOpen] = useState<boolean | null>(null);
  // Phones have no room for them beside the results.
  const areFiltersOpen = filtersChoice ?? (isListOfAssets && !isMobile);
  useOnlyAssets(!!onlyShowAssets);
  usePreparedAssetSearch();

  const areFiltersAvailable =
    !fixedEffectTarget &&
    (isHome || isListOfAssets) &&
    !(openedAssetPack && isAudioOnlyAsset(openedAssetPack));

  const openDetails = useStableCallback((asset: AssetShortHeader) => {
    reportAssetOpened({ id: asset.id, name: asset.name, assetPackTag: openedAssetPack?.tag ?? null });
    navigator.openInformationPage({ openedAssetShortHeader: asset });
  });
  const openTag = useOpenTag();

  const renderPage = () => {
    if (openedAssetShortHeader)
      return (
        <AssetDetails
          key={openedAssetShortHeader.id}
          assetShortHeader={openedAssetShortHeader}
          onOpenDetails={openDetails}
          onTagSelection={openTag}
        />
      );
    if (isProductPage(page)) return <ProductPage page={page} />;
    // Each step of the history has a list of its own, with its place.
    if (isHome)
      return (
        <AssetStoreHome
          key={pages.length}
          onlyShowAssets={onlyShowAssets}
          displayPromotions={displayPromotions}
        />
      );
    return (
      <RenderAfterPaint key={pages.length} placeholder={<div style={{ flex: 1 }} />}>
        <AssetsList
          {...shownAssets}
          isRestrictedToAssets={isRestrictedToAssets}
          onOpenDetails={openDetails}
        />
      </RenderAfterPaint>
    );
  };

  return (
    <ColumnStack expand noMargin useFullHeight id="asset-store">
      <div style={{ display: 'flex', alignItems: 'center', gap: 4 }}>
        <IconButton
          id="store-back-button"
          tooltip={msg('Back')}
          size="small"
          disabled={pages.length === 1}
          onClick={() => navigator.backToPreviousPage()}
        >
          <BackIcon />
        </IconButton>
        <HomeButton isRestrictedToAssets={isRestrictedToAssets} />
        <StoreSearchBar onlyShowAssets={onlyShowAssets || isRestrictedToAssets} />
        {!fixedEffectTarget && (
          <IconButton
            id="asset-store-filters-button"
            tooltip={msg('Filters')}
            size="small"
            disabled={!areFiltersAvailable}
            selected={areFiltersAvailable && areFiltersOpen}
            onClick={() => setAreFiltersOpen(!areFiltersOpen)}
          >
            <FilterIcon />
          </IconButton>
        )}
      </div>
      {page.chosenCategory && !openedAssetPack && (
        <Text noMargin size="block-title" align="center">
          {capitalize(page.chosenCategory.node.name.toLowerCase())}
        </Text>
      )}
      {openedAssetPack &&
        'id' in openedAssetPack &&
        hasAudioResources(openedAssetPack) &&
        !isAudioOnlyAsset(openedAssetPack) && (
          <div style={{ alignSelf: 'end' }}>
            <PackSoundsDownloadButton assetPack={openedAssetPack} />
          </div>
        )}
      <div style={{ display: 'flex', flex: 1, minHeight: 0, gap: 8 }}>
        <Records>
          {renderPage()}
          {areFiltersAvailable && (
            <ResponsiveSideDrawer open={areFiltersOpen} onClose={() => setAreFiltersOpen(false)}>
              <RenderAfterPaint>
                <AssetStoreFiltersPanel
                  isSwapping={!!assetSwappedObject}
                  hideObjectTypeFilter={!!fixedObjectTypes}
                />
              </RenderAfterPaint>
            </ResponsiveSideDrawer>
          )}
        </Records>
      </div>
    </ColumnStack>
  );
}

/** It stays the same on all pages. */
const HomeButton = memo(function HomeButton({ isRestrictedToAssets }: { isRestrictedToAssets: boolean }) {
  const { navigator, assetFilters } = stores;
  return (
    <IconButton
      id="home-button"
      tooltip={msg('Back to discover')}
      size="small"
      onClick={() => {
        if (isRestrictedToAssets) navigator.openSearchPage();
        else navigator.openHome();
        assetFilters.clearAllFilters();
      }}
    >
      <HomeIcon />
    </IconButton>
  );
});

/** Apart from the page, which isn't rendered again for each key. */
function StoreSearchBar({ onlyShowAssets }: { onlyShowAssets: boolean }) {
  const { navigator } = stores;
  const searchText = useStoreValue(navigator.store, (state) => state.searchText);
  return (
    <SearchBar
      id="asset-store-search-bar"
      value={searchText}
      // A late search would replace the page that the user has opened meanwhile.
      noDebounce
      autoFocus="desktop"
      placeholder={onlyShowAssets ? msg('Search assets') : msg('Search the shop')}
      onChange={(text) => {
        // A single letter finds nearly everything.
        if (text === searchText || text.length === 1) return;
        navigator.setSearchText(text);
        const isListOfAssets = isSearchResultPage(navigator.getCurrentPage());
        if (!isListOfAssets && !text) return;
        if (!isListOfAssets) navigator.clearHistory();
        navigator.openSearchResultPage();
      }}
    />
  );
}

/** A part of the store has pages and filters of its own. Those that the user had chosen come back when it closes. */
function useOwnPages(isRestricted: boolean): void {
  const { navigator, assetFilters } = stores;
  useLayoutEffect(() => {
    if (!isRestricted) return;
    const filters = assetFilters.getState();
    assetFilters.clearAllFilters();
    const bringBackPages = navigator.openOwnPages();
    return () => {
      bringBackPages();
      assetFilters.update(filters);
    };
  }, [isRestricted, navigator, assetFilters]);
}

/** Leaves a page that the shop has left open, but that isn't about assets. */
function useOnlyAssets(onlyShowAssets: boolean): void {
  const { navigator } = stores;
  const isOther = useStoreValue(navigator.store, ({ pages }) => {
    const page = pages.at(-1)!;
    return (
      page.openedShopCategory === 'game-template' ||
      !!page.openedPrivateGameTemplateListingData ||
      !!page.openedBundleListingData
    );
  });
  useLayoutEffect(() => {
    if (onlyShowAssets && isOther) navigator.openHome();
  }, [onlyShowAssets, isOther, navigator]);
}

/** While an object is being swapped, the store ranks its assets by how much they are like it. */
function useSwappedObject(object: vnObject | undefined): void {
  const { assetFilters } = stores;
  const original = useAssetShortHeaders()?.[object?.getAssetStoreId() ?? ''];
  useEffect(() => {
    if (!object) return;
    assetFilters.update({ assetSwappingFilter: new AssetSwappingFilter(object, original) });
    return () => assetFilters.update({ assetSwappingFilter: new AssetSwappingFilter() });
  }, [object, original, assetFilters]);
}

/** The tag of a pack opens the pack. */
function useOpenTag(): (tag: string) => void {
  const { navigator, assets, assetFilters } = stores;
  const receivedPacks = useAuthenticatedUser(({ receivedAssetPacks }) => receivedAssetPacks);
  const freePacks = useCatalogue(assets)?.publicAssetPacks;
  return (tag) => {
    const pack =
      receivedPacks?.find((each) => each.tag === tag) ?? freePacks?.find((each) => each.tag === tag);
    assetFilters.clearAllFilters();
    if (pack) navigator.openPackPage(pack, { storeSearchText: false, clearSearchText: true });
    else navigator.openTagPage(tag);
  };
}
