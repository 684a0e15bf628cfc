import type { AssetShortHeader } from '@editor/services/asset';
import { useCatalogueStatus } from '@editor/services/Catalogue';
import { BoxSearchResults } from '@ui/search/BoxSearchResults';
import { useStores } from '../StoresContext';
import { AssetCardTile } from './AssetCardTile';
import { useAssetSearchResults } from './useAssetSearch';

/** What the current page of the store lists. */
export function AssetsList({ onOpenDetails }: { onOpenDetails(asset: AssetShortHeader): void }) {
  const { assets } = useStores();
  return (
    <BoxSearchResults
      searchItems={useAssetSearchResults()}
      {...useCatalogueStatus(assets)}
      spacing={8}
      baseSize={150}
      renderSearchItem={(asset) => (
        <AssetCardTile key={asset.id} assetShortHeader={asset} onOpenDetails={onOpenDetails} />
      )}
    />
  );
}
