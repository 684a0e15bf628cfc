import type { AssetShortHeader } from '@editor/services/asset';
import { t } from '@foundation/i18n';
import { useLateStoreValue, useStoreValue } from '@foundation/Store';
import { capitalize } from '@foundation/text/capitalize';
import { FlatButton } from '@ui/buttons/FlatButton';
import { CloseIcon, FolderIcon } from '@ui/icons/icons';
import { EmptyStatePlaceholder } from '@ui/status/EmptyStatePlaceholder';
import { Link } from '@ui/text/Link';
import { Text } from '@ui/text/Text';
import { memo, type ReactNode, useMemo } from 'react';
import { ScrollingPage } from '../navigation/ScrollingPage';
import { ProductTiles } from '../products/ProductTiles';
import { useShopProducts } from '../products/useProductListings';
import { stores } from '../stores';
import { AssetGrid } from './AssetGrid';
import { AssetPackHeader } from './AssetPackHeader';
import {
  assetsPageSize,
  getAssetShortHeadersToDisplay,
  getAssetSubFolderTags,
  getAssetsInFolder,
} from './assetFolders';
import { doesEffectAssetSupportTarget, isAudioOnlyAsset } from './assetKinds';
import { PackSoundsDownloadButton } from './PackSoundsDownloadButton';
import { useAssetSearchResults } from './useAssetSearch';

export interface ShownAssetsProps {
  /** Leaves out what isn't made of assets, such as game templates. */
  onlyShowAssets?: boolean;
  /** Shows nothing but assets of these types. */
  fixedObjectTypes?: readonly string[];
  /** Shows only effects for it. */
  fixedEffectTarget?: 'object' | 'layer';
  noResultsPlaceholder?: ReactNode;
}

interface AssetsListProps extends ShownAssetsProps {
  /** Shows nothing but assets. */
  isRestrictedToAssets: boolean;
  onOpenDetails(asset: AssetShortHeader): void;
}

/** What the current page of the store lists: products that match the search, and one folder of assets, sixty at once. */
export function AssetsList({ fixedObjectTypes, fixedEffectTarget, ...props }: AssetsListProps) {
  const { navigator, assetFilters } = stores;
  const page = useStoreValue(navigator.store, ({ pages }) => pages.at(-1)!);
  const { selectedFolders, pageBreakIndex, openedAssetPack } = page;
  const { packTypes, ...filters } = useStoreValue(assetFilters, (state) => state);
  const arePacksFiltered = !openedAssetPack && Object.values(packTypes).some(Boolean);
  const areAssetsFiltered = Object.values(filters).some((filter) => filter.hasFilters());

  const results = useAssetSearchResults();
  const { offered, subFolders, count } = useMemo(() => {
    const isOffered = (asset: AssetShortHeader) =>
      (!fixedObjectTypes || fixedObjectTypes.includes(asset.objectType)) &&
      (!fixedEffectTarget || doesEffectAssetSupportTarget(asset, fixedEffectTarget));
    // Packs and assets can't be filtered together.
    const all = arePacksFiltered ? [] : results;
    const offered = fixedObjectTypes || fixedEffectTarget ? (all?.filter(isOffered) ?? null) : all;
    return {
      offered,
      // The pages of tags have none.
      subFolders: offered && openedAssetPack ? getAssetSubFolderTags(offered, selectedFolders) : [],
      count: offered ? getAssetsInFolder(offered, selectedFolders).length : 0,
    };
  }, [results, arePacksFiltered, fixedObjectTypes, fixedEffectTarget, selectedFolders, openedAssetPack]);

  const searchText = useLateStoreValue(navigator.store, (state) => state.searchText);
  const showsProducts =
    !props.isRestrictedToAssets && selectedFolders.length === 0 && pageBreakIndex === 0 && !areAssetsFiltered;
  const products = useShopProducts({
    ...{ searchText, packTypes, onlyShowAssets: props.onlyShowAssets },
    isShown: showsProducts,
  });
  const hasProducts = showsProducts && Object.values(products ?? {}).some((list) => list.length > 0);
  const packOfSounds =
    openedAssetPack && 'id' in openedAssetPack && isAudioOnlyAsset(openedAssetPack) ? openedAssetPack : null;
  const isEmpty = offered?.length === 0;
  const hasNextPage = count > assetsPageSize * (pageBreakIndex + 1);

  return (
    <ScrollingPage id="asset-store-listing">
      {pageBreakIndex > 0 && <AssetsPagingRow index={pageBreakIndex} hasNext={hasNextPage} />}
      {openedAssetPack && <AssetPackHeader pack={openedAssetPack} />}
      {showsProducts && products && (
        <>
          <ProductTiles title={t('Bundles')} products={products.bundles} />
          <ProductTiles title={t('Game templates')} products={products.gameTemplates} />
          <ProductTiles title={t('Asset pack bundles')} products={products.assetPackBundles} />
          <ProductTiles title={t('Asset packs')} products={products.assetPacks} />
        </>
      )}
      {openedAssetPack && !isEmpty && <Text size="block-title">{t('Content')}</Text>}
      {hasProducts && !isEmpty && <Text size="block-title">{t('Assets')}</Text>}
      <AssetsBreadcrumbs />
      {subFolders.length > 0 && (
        <div style={{ display: 'flex', flexWrap: 'wrap', gap: 8, margin: '8px 0 16px' }}>
          {subFolders.map((tag) => (
            <FlatButton
              key={tag}
              id={`asset-folder-${tag.replace(/\s/g, '-')}`}
              leftIcon={<FolderIcon />}
              label={capitalize(tag)}
              onClick={() => navigator.navigateInsideFolder(tag)}
            />
          ))}
        </div>
      )}
      {packOfSounds ? (
        <PackSoundsDownloadButton assetPack={packOfSounds} />
      ) : (
        <AssetGrid
          noScroll
          assets={offered && getAssetShortHeadersToDisplay(offered, selectedFolders, pageBreakIndex)}
          noResultPlaceholder={
            !hasProducts &&
            (props.noResultsPlaceholder ?? (
              <AssetsNoResultPlaceholder
                isOwnedOnly={
                  !openedAssetPack && packTypes.isOwned && !packTypes.isFree && !packTypes.isPremium
                }
                arePacksFiltered={arePacksFiltered}
                areAssetsFiltered={areAssetsFiltered}
              />
            ))
          }
          onOpenDetails={props.onOpenDetails}
        />
      )}
      {count > assetsPageSize && <AssetsPagingRow index={pageBreakIndex} hasNext={hasNextPage} />}
    </ScrollingPage>
  );
}

/** The way to the open folder of a pack. */
function AssetsBreadcrumbs() {
  const { navigator } = stores;
  const { selectedFolders } = useStoreValue(navigator.store, ({ pages }) => pages.at(-1)!);
  if (selectedFolders.length < 2) return null;
  return (
    <nav aria-label="breadcrumb" style={{ display: 'flex', flexWrap: 'wrap', gap: 8, margin: '4px 0 12px' }}>
      {selectedFolders.map((folder, index) => {
        const path = selectedFolders.slice(0, index + 1).join('/');
        return index < selectedFolders.length - 1 ? (
          <span key={path}>
            <Link href="#" onClick={() => navigator.goBackToFolderIndex(index)}>
              {capitalize(folder)}
            </Link>
            {' >'}
          </span>
        ) : (
          <span key={path}>{capitalize(folder)}</span>
        );
      })}
    </nav>
  );
}

/** Not rendered again for each key of a search. */
const AssetsPagingRow = memo(function AssetsPagingRow(props: { index: number; hasNext: boolean }) {
  const { navigator } = stores;
  const { index, hasNext } = props;
  return (
    <div style={{ display: 'flex', justifyContent: 'center', gap: 8, margin: '12px 0' }}>
      <FlatButton
        label={t('Show previous assets')}
        disabled={index === 0}
        onClick={() => navigator.openPageOfAssets(index - 1)}
      />
      <FlatButton
        label={t('Show next assets')}
        disabled={!hasNext}
        onClick={() => navigator.openPageOfAssets(index + 1)}
      />
    </div>
  );
});

interface AssetsNoResultPlaceholderProps {
  isOwnedOnly: boolean;
  arePacksFiltered: boolean;
  areAssetsFiltered: boolean;
}

function AssetsNoResultPlaceholder(props: AssetsNoResultPlaceholderProps) {
  const { assetFilters } = stores;
  const { arePacksFiltered, areAssetsFiltered } = props;
  const getDescription = () => {
    if (arePacksFiltered && areAssetsFiltered)
      return t(
        'Cannot filter on both asset packs and assets at the same time. Try clearing one of the filters!',
      );
    if (props.isOwnedOnly) return t("You don't own any pack yet!");
    return t('Try something else, browse the packs or create your object from scratch!');
  };
  return (
    <EmptyStatePlaceholder
      title={t('No result')}
      description={getDescription()}
      actionLabel={t('Clear all filters')}
      actionIcon={<CloseIcon fontSize="small" />}
      actionButtonId="clear-filters-button"
      onAction={assetFilters.clearAllFilters}
    />
  );
}
