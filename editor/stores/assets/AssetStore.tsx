import { msg } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { IconButton } from '@ui/buttons/IconButton';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { SearchBar } from '@ui/search/SearchBar';
import { ArrowLeft } from 'lucide-react';
import { useStores } from '../StoresContext';
import { AssetDetails } from './AssetDetails';
import { AssetsList } from './AssetsList';

const BackIcon = outlineIcon(ArrowLeft);

/** The store: one of its pages, as the navigator says, below a bar to search and to go back. */
export function AssetStore() {
  const { navigator } = useStores();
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
      ) : (
        <AssetsList
          onOpenDetails={(asset) => navigator.openInformationPage({ openedAssetShortHeader: asset })}
        />
      )}
    </ColumnStack>
  );
}
