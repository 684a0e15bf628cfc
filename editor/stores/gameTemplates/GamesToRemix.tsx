/*
 * Offers examples and store templates together in one searchable grid. The store's listings, the
 * templates the user has received and the examples are merged into a record by id, which the
 * search hook filters; its result is cut to whole rows of the current width. What a click does
 * depends on the kind of game: an example goes to the caller, an owned template is opened, and
 * another one leads to the store and closes the dialog.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import type { ExampleShortHeader } from '@editor/services/asset';
import { useCatalogue } from '@editor/services/Catalogue';
import { RouterContext } from '@editor/workbench/RouterContext';
import { useOnlineStatus } from '@foundation/hooks/useOnlineStatus';
import { msg, t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { CardGrid } from '@ui/cards/CardGrid';
import { getColumnsFromWindowSize } from '@ui/cards/cardColumns';
import { SearchBar } from '@ui/search/SearchBar';
import { useStoreItemSearch } from '@ui/search/useStoreItemSearch';
import { CenteredEmptyMessage } from '@ui/status/EmptyMessage';
import { Text } from '@ui/text/Text';
import { useWindowSize } from '@ui/window/useWindowSize';
import { useContext, useMemo, useState } from 'react';
import { ProductTile } from '../products/ProductTiles';
import { addUnlistedProducts, interleaveLists } from '../products/shopProducts';
import { useAreSalesHidden } from '../products/useAreSalesHidden';
import { stores } from '../stores';
import { ExampleTile } from './ExampleTile';
import { useOpenGameTemplate } from './useOpenGameTemplate';

/**
 * Rows shown at first, and added by each click on "Show more". With 4 columns that makes 24 tiles,
 * then 48.
 */
const rowsAtOnce = 6;
/**
 * Outside the component, so that the two sets stay the same objects from render to render.
 */
const noFilters = {
  chosenCategory: null,
  chosenFilters: new Set<string>(),
  excludedTiers: new Set<string>(),
  shuffleResults: false,
};

interface GamesToRemixProps {
  examples: readonly ExampleShortHeader[];
  /**
   * Goes to both kinds of tiles. An example's tile then gets no click handler at all.
   */
  disabled: boolean;
  onSelectExample(example: ExampleShortHeader): void;
  /** Closes the dialog in which they are. */
  onClose(): void;
}

/**
 * Free examples and the store's templates, first those of the user. Templates that must be bought lead to their page in
 * the store.
 */
export function GamesToRemix({ examples, disabled, onSelectExample, onClose }: GamesToRemixProps) {
  const listings = useCatalogue(stores.gameTemplates);
  const receivedGameTemplates = useAuthenticatedUser((user) => user.receivedGameTemplates);
  const areSalesHidden = useAreSalesHidden();
  const { navigateToRoute } = useContext(RouterContext);
  const openGameTemplate = useOpenGameTemplate();
  const columns = getColumnsFromWindowSize(useWindowSize());
  const isOnline = useOnlineStatus();
  const [searchText, setSearchText] = useState('');
  const [rowsCount, setRowsCount] = useState(rowsAtOnce);

  // Before the received templates are known, the set is empty and every template counts as not
  // owned.
  const ownedIds = useMemo(
    () => new Set(receivedGameTemplates?.map(({ id }) => id)),
    [receivedGameTemplates],
  );
  const games = useMemo(() => {
    // With sales hidden the listings are left out, so only templates that the user has received
    // can remain.
    const templates = addUnlistedProducts(areSalesHidden ? [] : (listings ?? []), {
      receivedGameTemplates,
      receivedAssetPacks: null,
      receivedBundles: null,
    });
    const hasPicture = ({ previewImageUrls }: ExampleShortHeader) => !!previewImageUrls[0];
    // Owned templates come first, then pictured examples mixed with the other templates, and last
    // the examples that have no picture to show.
    const all = [
      ...templates.filter(({ id }) => ownedIds.has(id)),
      ...interleaveLists(
        examples.filter(hasPicture),
        templates.filter(({ id }) => !ownedIds.has(id)),
        1,
        1,
      ),
      ...examples.filter((example) => !hasPicture(example)),
    ];
    // Keyed by id, so a game that occurs twice is kept once, at its first position but with its
    // last data.
    return Object.fromEntries(all.map((game) => [game.id, game]));
  }, [examples, listings, receivedGameTemplates, ownedIds, areSalesHidden]);
  // A single letter doesn't search yet: "a" counts as no text, "ab" is looked for. The search bar
  // shows what was typed either way.
  const found = useStoreItemSearch(games, {
    ...noFilters,
    searchText: searchText.length < 2 ? '' : searchText,
  });

  // The early returns have to stay below all hooks, which React needs to run in the same order on
  // every render.
  if (!isOnline)
    return <Text>{t('Get back online to browse the huge library of free and premium examples.')}</Text>;
  if (Object.keys(games).length === 0) return null;
  // Counted in rows, so that a resized window still ends with a full row: 6 rows are 18 tiles in 3
  // columns and 30 in 5.
  const shown = (found ?? []).slice(0, rowsCount * columns);
  return (
    <section style={{ marginBottom: 20 }}>
      <Text size="block-title">{t('Remix an existing game')}</Text>
      <SearchBar value={searchText} placeholder={msg('Search examples')} onChange={setSearchText} />
      {shown.length === 0 && (
        <CenteredEmptyMessage>
          {t('No results returned for your search. Try something else!')}
        </CenteredEmptyMessage>
      )}
      <div style={{ marginTop: 10 }}>
        <CardGrid>
          {shown.map(({ item: game }) =>
            'productType' in game ? (
              <ProductTile
                key={game.id}
                productListingData={game}
                disabled={disabled}
                onSelect={(template) => {
                  // Returns early, so an owned template neither visits the store nor calls onClose
                  // from here.
                  if (ownedIds.has(template.id)) return openGameTemplate(template.id);
                  navigateToRoute('store', { 'game-template': `product-${template.id}` });
                  // The store's page would otherwise open behind the dialog.
                  onClose();
                }}
              />
            ) : (
              <ExampleTile
                key={game.id}
                id={`example-${game.slug}`}
                example={game}
                disabled={disabled}
                onSelect={onSelectExample}
              />
            ),
          )}
        </CardGrid>
      </div>
      {found && shown.length < found.length && (
        <div style={{ display: 'flex', justifyContent: 'center', marginTop: 10 }}>
          <FlatButton label={t('Show more')} onClick={() => setRowsCount(rowsCount + rowsAtOnce)} />
        </div>
      )}
    </section>
  );
}
