import type { AssetShortHeader } from '@editor/services/asset';
import { useCatalogueStatus } from '@editor/services/Catalogue';
import { BoxSearchResults } from '@ui/search/BoxSearchResults';
import type { ReactNode } from 'react';
import { useStores } from '../StoresContext';
import { AssetCards, AssetCardTile } from './AssetCardTile';

interface AssetGridProps {
  /** Null until they have loaded. */
  assets: AssetShortHeader[] | null;
  noResultPlaceholder?: ReactNode;
  /** For a page of assets at most: something around it scrolls. */
  noScroll?: boolean;
  onOpenDetails(asset: AssetShortHeader): void;
}

export const AssetGrid = ({ assets, onOpenDetails, ...gridProps }: AssetGridProps) => (
  <AssetCards>
    <BoxSearchResults
      {...gridProps}
      {...useCatalogueStatus(useStores().assets)}
      searchItems={assets}
      spacing={10}
      baseSize={150}
      renderSearchItem={(asset) => <AssetCardTile assetShortHeader={asset} onOpenDetails={onOpenDetails} />}
    />
  </AssetCards>
);
