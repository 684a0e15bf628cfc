import type { AssetShortHeader } from '@editor/services/asset';
import { useCatalogueStatus } from '@editor/services/Catalogue';
import { BoxSearchResults } from '@ui/search/BoxSearchResults';
import { type ReactNode, startTransition, useEffect, useState } from 'react';
import { stores } from '../stores';
import { AssetCards, AssetCardTile } from './AssetCardTile';

interface AssetGridProps {
  /** Null until they have loaded. */
  assets: AssetShortHeader[] | null;
  noResultPlaceholder?: ReactNode;
  /** For a page of assets at most: something around it scrolls. */
  noScroll?: boolean;
  onOpenDetails(asset: AssetShortHeader): void;
}

/** As many as a dialog shows at once, in a window of the usual size. */
const assetsInView = 25;
/** In milliseconds. */
const typingPause = 150;

export function AssetGrid({ assets, onOpenDetails, ...gridProps }: AssetGridProps) {
  const isRestRendered = useRestOfAssets(assets);
  return (
    <AssetCards>
      <BoxSearchResults
        {...gridProps}
        {...useCatalogueStatus(stores.assets)}
        searchItems={assets}
        spacing={10}
        baseSize={150}
        renderSearchItem={(asset, _size, index) =>
          (isRestRendered || index < assetsInView) && (
            <AssetCardTile assetShortHeader={asset} onOpenDetails={onOpenDetails} />
          )
        }
      />
    </AssetCards>
  );
}

/**
 * Whether to render the assets out of view, too. They wait until the typing pauses: the first letters of a search open the
 * list, and the next ones may follow at once. Their boxes are there from the start, so that nothing moves.
 */
function useRestOfAssets(found: AssetShortHeader[] | null): boolean {
  const { navigator } = stores;
  // The user may come back to a place further down.
  const [isRendered, setIsRendered] = useState(() => navigator.getCurrentPage().scrollPosition > 0);
  // Each key finds others, and starts the pause again.
  useEffect(() => {
    const timer = setTimeout(() => startTransition(() => setIsRendered(true)), typingPause);
    return () => clearTimeout(timer);
  }, [found]);
  return isRendered;
}
