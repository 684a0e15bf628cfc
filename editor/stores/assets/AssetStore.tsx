import type { vnObject } from '@core/library';
import { msg } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { IconButton } from '@ui/buttons/IconButton';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { SearchBar } from '@ui/search/SearchBar';
import { ArrowLeft } from 'lucide-react';
import { type ReactNode, useEffect, useLayoutEffect } from 'react';
import { isHomePage } from '../navigation/StorePage';
import { isProductPage, ProductPage } from '../products/ProductPage';
import { useStores } from '../StoresContext';
import { AssetDetails } from './AssetDetails';
import { AssetsList } from './AssetsList';
import { PackTiles } from './PackTiles';
import { AssetSwappingFilter } from './searchFilters';
import { useAssetShortHeaders } from './useAssetSearch';

const BackIcon = outlineIcon(ArrowLeft);

interface AssetStoreProps {
  /** Shows only the assets by which it could be replaced. */
  assetSwappedObject?: vnObject;
  /** Shows only assets of these types. */
  fixedObjectTypes?: readonly string[];
  /** Shows only effects for it. */
  fixedEffectTarget?: 'object' | 'layer';
  noResultsPlaceholder?: ReactNode;
}

/** The store: one of its pages, as the navigator says, below a bar to search and to go back. */
export function AssetStore({ assetSwappedObject, ...listProps }: AssetStoreProps) {
  const { navigator } = useStores();
  useOwnPages(!!assetSwappedObject || !!listProps.fixedObjectTypes);
  useSwappedObject(assetSwappedObject);
  const { searchText, pages } = useStoreValue(navigator.store, (state) => state);
  const { openedAssetShortHeader } = pages.at(-1)!;

  return (
    <ColumnStack expand noMargin useFullHeight>
      <div style={{ display: 'flex', alignItems: 'center', gap: 8 }}>
        {pages.length > 1 && (
          <IconButton
            id="store-back-button"
            tooltip={msg('Back')}
            size="small"
            onClick={() => navigator.setSearchText(navigator.backToPreviousPage().searchText)}
          >
            <BackIcon />
          </IconButton>
        )}
        <SearchBar
          id="asset-store-search-bar"
          value={searchText}
          // A late search would replace the page that the user has opened meanwhile.
          noDebounce
          autoFocus="desktop"
          placeholder={msg('Search assets')}
          onChange={(text) => {
            navigator.setSearchText(text);
            if (text) navigator.openSearchResultPage();
          }}
        />
      </div>
      {openedAssetShortHeader ? (
        <AssetDetails assetShortHeader={openedAssetShortHeader} />
      ) : isProductPage(pages.at(-1)!) ? (
        <ProductPage page={pages.at(-1)!} />
      ) : isHomePage(pages.at(-1)!) ? (
        <PackTiles />
      ) : (
        <AssetsList
          {...listProps}
          onOpenDetails={(asset) => navigator.openInformationPage({ openedAssetShortHeader: asset })}
        />
      )}
    </ColumnStack>
  );
}

/** A part of the store has pages of its own. Those that the user had open come back when it closes. */
function useOwnPages(isRestricted: boolean): void {
  const { navigator } = useStores();
  useLayoutEffect(() => {
    if (!isRestricted) return;
    const before = navigator.store.getState();
    navigator.setSearchText('');
    navigator.openSearchPage();
    return () => navigator.store.update(before);
  }, [isRestricted, navigator]);
}

/** While an object is being swapped, the store ranks its assets by how much they are like it. */
function useSwappedObject(object: vnObject | undefined): void {
  const { assetFilters } = useStores();
  const original = useAssetShortHeaders()?.[object?.getAssetStoreId() ?? ''];
  useEffect(() => {
    if (!object) return;
    assetFilters.update({ assetSwappingFilter: new AssetSwappingFilter(object, original) });
    return () => assetFilters.update({ assetSwappingFilter: new AssetSwappingFilter() });
  }, [object, original, assetFilters]);
}
