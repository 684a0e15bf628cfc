/*
 * Combines the listed game templates with those the user received and shows them as tiles, the
 * owned ones first. Choosing an owned one opens it as a game, while any other leads to the store
 * and closes the dialog. Loading a template blocks the tiles and shows a progress bar.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { useCatalogue } from '@editor/services/Catalogue';
import type { ProductListingData } from '@editor/services/shop';
import { RouterContext } from '@editor/workbench/RouterContext';
import { t } from '@foundation/i18n';
import { LinearProgress } from '@ui/status/LinearProgress';
import { useContext } from 'react';
import { useStores } from '../StoresContext';
import { isProductReceived } from './ownedProducts';
import { ProductTiles } from './ProductTiles';
import { addUnlistedProducts } from './shopProducts';
import { useAreSalesHidden } from './useAreSalesHidden';
import { useOpenGameTemplate } from './useOpenGameTemplate';

interface GameTemplateTilesProps {
  disabled: boolean;
  /** Closes the dialog in which they are. */
  onClose(): void;
}

/** The store's games to start from, first those of the user. The others lead to their page in the store. */
export function GameTemplateTiles({ disabled, onClose }: GameTemplateTilesProps) {
  // Empty until the catalogue has loaded, so received templates need not wait for it.
  const listings = useCatalogue(useStores().gameTemplates) ?? [];
  const receivedGameTemplates = useAuthenticatedUser((user) => user.receivedGameTemplates);
  const areSalesHidden = useAreSalesHidden();
  const { navigateToRoute } = useContext(RouterContext);
  const { open, isLoading } = useOpenGameTemplate();
  // Packs and bundles are left null because only templates matter here.
  const received = { receivedGameTemplates, receivedAssetPacks: null, receivedBundles: null };
  const isOwned = ({ id }: ProductListingData) => isProductReceived(received, id);
  // With sales hidden it starts from an empty list, which leaves just what the user received.
  const templates = addUnlistedProducts(areSalesHidden ? [] : listings, received);
  // Filtering twice keeps the order within both groups: of A, B, C with B owned, the tiles show B,
  // A, C.
  return (
    <>
      {isLoading && <LinearProgress />}
      <ProductTiles
        title={t('Remix an existing game')}
        products={[...templates.filter(isOwned), ...templates.filter((each) => !isOwned(each))]}
        disabled={disabled || isLoading}
        onSelect={(template) => {
          // Returns before `onClose`, so this component does not close the dialog for an owned
          // template.
          if (isOwned(template)) return void open(template.id);
          // Store links are matched by the id at their end, so the words before it are free to
          // choose.
          navigateToRoute('store', { 'game-template': `product-${template.id}` });
          onClose();
        }}
      />
    </>
  );
}
