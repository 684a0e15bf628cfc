import type { AssetShortHeader } from '@editor/services/asset';
import { useStoreValue } from '@foundation/Store';
import { BoxSearchResults } from '@ui/search/BoxSearchResults';
import { useStores } from '../StoresContext';
import { AssetCardTile } from './AssetCardTile';
import { useAssetSearchResults } from './useAssetSearch';

/** What the current page of the store lists. */
export function AssetsList({ onOpenDetails }: { onOpenDetails(asset: AssetShortHeader): void }) {
  const { assets } = useStores();
  const error = useStoreValue(assets.store, (state) => state.error);
  return (
    <BoxSearchResults
      searchItems={useAssetSearchResults()}
      error={error}
      onRetry={() => void assets.reload()}
      spacing={8}
      baseSize={150}
      renderSearchItem={(asset) => (
        <AssetCardTile key={asset.id} assetShortHeader={asset} onOpenDetails={onOpenDetails} />
      )}
    />
  );
}
