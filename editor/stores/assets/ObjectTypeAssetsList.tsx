import type { AssetShortHeader } from '@editor/services/asset';
import { msg } from '@foundation/i18n';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { SearchBar } from '@ui/search/SearchBar';
import { useMemo, useState } from 'react';
import { makeTagCategory } from '../navigation/StorePage';
import { AssetGrid } from './AssetGrid';
import { useAssetSearch } from './useAssetSearch';

interface ObjectTypeAssetsListProps {
  assetStoreTag: string;
  onChoose(asset: AssetShortHeader): void;
}

/** The ready-made objects of a type. */
export function ObjectTypeAssetsList({ assetStoreTag, onChoose }: ObjectTypeAssetsListProps) {
  const [searchText, setSearchText] = useState('');
  const search = useAssetSearch();
  const assets = useMemo(
    () => search?.find({ searchText, chosenCategory: makeTagCategory(assetStoreTag) }) ?? null,
    [search, searchText, assetStoreTag],
  );
  return (
    <ColumnStack expand noMargin useFullHeight>
      <SearchBar
        value={searchText}
        autoFocus="desktop"
        placeholder={msg('Search assets')}
        onChange={setSearchText}
      />
      {/* A new search starts at the top. */}
      <AssetGrid key={searchText} assets={assets} onOpenDetails={onChoose} />
    </ColumnStack>
  );
}
