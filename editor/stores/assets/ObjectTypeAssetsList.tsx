import type { AssetShortHeader } from '@editor/services/asset';
import { useCatalogueStatus } from '@editor/services/Catalogue';
import { msg } from '@foundation/i18n';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { BoxSearchResults } from '@ui/search/BoxSearchResults';
import { SearchBar } from '@ui/search/SearchBar';
import { useMemo, useState } from 'react';
import { makeTagCategory } from '../navigation/StorePage';
import { useStores } from '../StoresContext';
import { AssetCardTile } from './AssetCardTile';
import { useAssetSearch } from './useAssetSearch';

interface ObjectTypeAssetsListProps {
  assetStoreTag: string;
  onChoose(asset: AssetShortHeader): void;
}

/** The ready-made objects of a type. */
export function ObjectTypeAssetsList({ assetStoreTag, onChoose }: ObjectTypeAssetsListProps) {
  const [searchText, setSearchText] = useState('');
  const chosenCategory = useMemo(() => makeTagCategory(assetStoreTag), [assetStoreTag]);
  return (
    <ColumnStack expand noMargin useFullHeight>
      <SearchBar
        value={searchText}
        autoFocus="desktop"
        placeholder={msg('Search assets')}
        onChange={setSearchText}
      />
      <BoxSearchResults
        // A new search starts at the top.
        key={searchText}
        searchItems={useAssetSearch({ searchText, chosenCategory })}
        {...useCatalogueStatus(useStores().assets)}
        spacing={8}
        baseSize={150}
        renderSearchItem={(asset) => (
          <AssetCardTile key={asset.id} assetShortHeader={asset} onOpenDetails={onChoose} />
        )}
      />
    </ColumnStack>
  );
}
