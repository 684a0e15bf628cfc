import type { AssetShortHeader } from '@editor/services/asset';
import { useCatalogueStatus } from '@editor/services/Catalogue';
import { t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { FlatButton } from '@ui/buttons/FlatButton';
import { FolderIcon } from '@ui/icons/icons';
import { BoxSearchResults } from '@ui/search/BoxSearchResults';
import { Link } from '@ui/text/Link';
import type { ReactNode } from 'react';
import { useStores } from '../StoresContext';
import { AssetCardTile } from './AssetCardTile';
import {
  assetsPageSize,
  getAssetShortHeadersToDisplay,
  getAssetSubFolderTags,
  getAssetsInFolder,
} from './assetFolders';
import { doesEffectAssetSupportTarget } from './assetKinds';
import { useAssetSearchResults } from './useAssetSearch';

interface AssetsListProps {
  fixedObjectTypes?: readonly string[];
  fixedEffectTarget?: 'object' | 'layer';
  noResultsPlaceholder?: ReactNode;
  onOpenDetails(asset: AssetShortHeader): void;
}

/** What the current page of the store lists: one folder, in pages of sixty assets. */
export function AssetsList({ fixedObjectTypes, fixedEffectTarget, ...props }: AssetsListProps) {
  const { navigator, assets } = useStores();
  const { selectedFolders, pageBreakIndex } = useStoreValue(navigator.store, ({ pages }) => pages.at(-1)!);
  const isOffered = (asset: AssetShortHeader) =>
    (!fixedObjectTypes || fixedObjectTypes.includes(asset.objectType)) &&
    (!fixedEffectTarget || doesEffectAssetSupportTarget(asset, fixedEffectTarget));
  const offered = useAssetSearchResults()?.filter(isOffered) ?? null;
  const subFolders = offered ? getAssetSubFolderTags(offered, selectedFolders) : [];
  const count = offered ? getAssetsInFolder(offered, selectedFolders).length : 0;
  const showPage = (index: number) => navigator.remember({ pageBreakIndex: index, scrollPosition: 0 });

  return (
    <>
      {selectedFolders.length > 0 && (
        <nav aria-label="breadcrumb" style={{ display: 'flex', flexWrap: 'wrap', gap: 8 }}>
          {selectedFolders.map((folder, index) => {
            const name = capitalize(folder);
            const path = selectedFolders.slice(0, index + 1).join('/');
            return index < selectedFolders.length - 1 ? (
              <span key={path}>
                <Link href="#" onClick={() => navigator.goBackToFolderIndex(index)}>
                  {name}
                </Link>
                {' >'}
              </span>
            ) : (
              <span key={path}>{name}</span>
            );
          })}
        </nav>
      )}
      {subFolders.length > 0 && (
        <div style={{ display: 'flex', flexWrap: 'wrap', gap: 8 }}>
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
      <BoxSearchResults
        // Another page starts at the top.
        key={`${selectedFolders.join()} ${pageBreakIndex}`}
        searchItems={offered && getAssetShortHeadersToDisplay(offered, selectedFolders, pageBreakIndex)}
        {...useCatalogueStatus(assets)}
        noResultPlaceholder={props.noResultsPlaceholder}
        spacing={8}
        baseSize={150}
        renderSearchItem={(asset) => (
          <AssetCardTile key={asset.id} assetShortHeader={asset} onOpenDetails={props.onOpenDetails} />
        )}
      />
      {count > assetsPageSize && (
        <div style={{ display: 'flex', justifyContent: 'center', gap: 8 }}>
          <FlatButton
            label={t('Show previous assets')}
            disabled={pageBreakIndex === 0}
            onClick={() => showPage(pageBreakIndex - 1)}
          />
          <FlatButton
            label={t('Show next assets')}
            disabled={count <= assetsPageSize * (pageBreakIndex + 1)}
            onClick={() => showPage(pageBreakIndex + 1)}
          />
        </div>
      )}
    </>
  );
}

const capitalize = (text: string): string => text.charAt(0).toUpperCase() + text.slice(1);
