import { normalizeForSearch } from '@core/tables/textSearch';
import { extensionCategoryLabel } from '@editor/extensions/extensionCategories';
import { i18n, type MessageDescriptor, msg, t } from '@foundation/i18n';
import { usePreference, usePreferences } from '@foundation/preferences/usePreference';
import { type Store, useStoreValue } from '@foundation/Store';
import { hasService } from '@foundation/services/serviceUrls';
import { styled } from '@mui/material/styles';
import { TextButton } from '@ui/buttons/TextButton';
import { useOneAtATime } from '@ui/buttons/useClickHandler';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import { ColumnStack } from '@ui/layout/ColumnStack';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import type { SearchResult } from '@ui/search/fuzzySearch';
import { ListSearchResults } from '@ui/search/ListSearchResults';
import { SearchBar } from '@ui/search/SearchBar';
import { useStoreItemSearch } from '@ui/search/useStoreItemSearch';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { TutorialHints } from '@ui/status/TutorialHints';
import { Subheader } from '@ui/text/Subheader';
import { type KeyboardEvent, type ReactNode, useMemo } from 'react';
import { storePreferences } from '../preferences';
import type { ShownExtension } from './ExtensionDetails';
import { type TypeChip, TypeListItem } from './TypeListItem';

export interface CatalogueEntry {
  type: string;
  name: string;
  fullName: string;
  shortDescription: string;
  previewIconUrl: string;
  category: string;
  tags: string[];
  chips: TypeChip[];
  isDisabled: boolean;
  /** Their names. */
  authors?: string;
  /** The header above it, where that isn't its category. */
  group?: string;
  /** Only what the store has comes with one. */
  tier?: string;
  /** What the store says about its extension. */
  storeExtension?: ShownExtension;
  /** The extension of the store that must be installed first. */
  neededExtension?: string;
  /** The tag of the assets that are such objects. */
  assetStoreTag?: string;
}

/** Kept outside of the dialog, so that it survives closing it. */
export type CatalogueSearch = Store<{ searchText: string; category: string }>;

interface TypeCatalogueProps {
  kind: 'object' | 'behavior' | 'extension-list';
  /** In the order in which they are listed until the user searches. Keep the list memoized: it gets indexed. */
  entries: readonly CatalogueEntry[];
  search: CatalogueSearch;
  searchBarId: string;
  searchPlaceholder: MessageDescriptor;
  buildMenuTemplate?: () => MenuItemTemplate[];
  tutorialId: string;
  /** Needs the entries of each category to follow each other. */
  showCategoryHeaders?: boolean;
  /** Whether what the store has is still to come, or why it is missing. */
  isLoading: boolean;
  error: unknown;
  onRetry(): void;
  /** Nothing else can be chosen while the promise that it returns is pending. */
  onChoose(type: string): void | Promise<void>;
  onShowDetails?(extension: ShownExtension): void;
}

const experimentalTier: ReadonlySet<string> = new Set(['experimental']);
const nothing: ReadonlySet<string> = new Set();
const getGroup = (entry: CatalogueEntry | undefined): string | undefined => entry?.group ?? entry?.category;

const experimentalLabels = {
  object: [msg('Show experimental objects'), msg('Hide experimental objects')],
  behavior: [msg('Show experimental behaviors'), msg('Hide experimental behaviors')],
  'extension-list': [msg('Show experimental extensions'), msg('Hide experimental extensions')],
} as const;

/** The arrow keys go from the search to the first type, and on from there. Enter presses the one that has the focus. */
export function moveWithArrows(
  event: KeyboardEvent<HTMLElement>,
  kind: TypeCatalogueProps['kind'] | 'effect',
): void {
  const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
  const target = event.target as HTMLElement;
  const items = [
    ...event.currentTarget.querySelectorAll<HTMLElement>(`[id^="${kind}-item-"]:not([aria-disabled="true"])`),
  ];
  const index = items.indexOf(target);
  if (!step || (index < 0 && !target.matches('input'))) return;
  event.preventDefault();
  items[index + step]?.focus();
}

/** The searchable list of the types of objects or behaviors. */
export function TypeCatalogue({
  kind,
  entries,
  search,
  isLoading,
  error,
  onRetry,
  onChoose,
  ...props
}: TypeCatalogueProps) {
  const callOnce = useOneAtATime();
  const choose = (type: string) => callOnce('choose', () => onChoose(type));
  const { searchText, category } = useStoreValue(search, (state) => state);
  const showsExperimental = usePreference(storePreferences.showExperimentalExtensions);
  const preferences = usePreferences();
  const byType = useMemo(() => Object.fromEntries(entries.map((entry) => [entry.type, entry])), [entries]);
  const found =
    useStoreItemSearch(byType, {
      searchText,
      chosenItemCategory: category,
      chosenCategory: null,
      chosenFilters: nothing,
      excludedTiers: showsExperimental ? nothing : experimentalTier,
      shuffleResults: false,
    }) ?? [];
  // "Text" means the object of that name before all others that show a text.
  const isNamed = ({ item }: SearchResult<CatalogueEntry>) =>
    normalizeForSearch(item.fullName) === normalizeForSearch(searchText.trim());
  const results = [...found.filter(isNamed), ...found.filter((result) => !isNamed(result))];
  const categories = [...new Set(entries.map((entry) => entry.category))]
    .filter(Boolean)
    .sort((a, b) => a.toLowerCase().localeCompare(b.toLowerCase()));

  const showsHeaders = props.showCategoryHeaders && !searchText.trim() && !category;
  const rows = results.flatMap((result, index): (SearchResult<CatalogueEntry> | string)[] =>
    showsHeaders && getGroup(result.item) !== getGroup(results[index - 1]?.item)
      ? [getGroup(result.item)!, result]
      : [result],
  );
  const experimentalItem = {
    label: i18n._(experimentalLabels[kind][showsExperimental ? 1 : 0]),
    click: () => preferences.set(storePreferences.showExperimentalExtensions, !showsExperimental),
  };
  const buildMenuTemplate = (): MenuItemTemplate[] => [
    ...(hasService('asset') ? [experimentalItem] : []),
    ...(props.buildMenuTemplate?.() ?? []),
  ];
  const hasNothingYet = rows.length === 0 && (isLoading || (!!error && entries.length === 0));

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it hears the keys of the search and of the types
    <div style={{ display: 'contents' }} onKeyDown={(event) => moveWithArrows(event, kind)}>
      <ColumnStack expand noMargin useFullHeight>
        <CatalogueBar
          filter={
            <SelectField
              value={category}
              fullWidth
              onChange={(_event, _index, category) => search.update({ category })}
            >
              <SelectOption value="" label={msg('All categories')} />
              {categories.map((each) => (
                <SelectOption
                  key={each}
                  value={each}
                  label={extensionCategoryLabel(each, i18n)}
                  shouldNotTranslate
                />
              ))}
            </SelectField>
          }
        >
          <SearchBar
            id={props.searchBarId}
            value={searchText}
            noDebounce
            autoFocus="desktop"
            placeholder={props.searchPlaceholder}
            buildMenuTemplate={buildMenuTemplate().length > 0 ? buildMenuTemplate : undefined}
            onChange={(searchText) => search.update({ searchText })}
            onRequestSearch={() => {
              const choosable = results.filter(({ item }) => !item.isDisabled);
              const [first] = choosable;
              if (first && (choosable.length === 1 || isNamed(first))) choose(first.item.type);
            }}
          />
        </CatalogueBar>
        <TutorialHints tutorialIds={[props.tutorialId]} />
        {!!error && !hasNothingYet && (
          <NoticeMessage kind="warning">
            {t("Can't load the results. Verify your internet connection or retry later.")}{' '}
            <TextButton label={t('Retry')} onClick={onRetry} />
          </NoticeMessage>
        )}
        <ListSearchResults
          searchItems={hasNothingYet ? null : rows}
          error={error}
          onRetry={onRetry}
          getSearchItemUniqueId={(row) => (typeof row === 'string' ? `category-${row}` : row.item.type)}
          renderSearchItem={(row) =>
            typeof row === 'string' ? (
              <Subheader>{extensionCategoryLabel(row, i18n)}</Subheader>
            ) : (
              <TypeListItem
                {...row.item}
                kind={kind}
                description={row.item.shortDescription}
                iconUrl={row.item.previewIconUrl}
                matches={row.matches}
                onChoose={() => choose(row.item.type)}
                onShowDetails={
                  row.item.storeExtension && props.onShowDetails
                    ? () => props.onShowDetails!(row.item.storeExtension!)
                    : undefined
                }
              />
            )
          }
        />
      </ColumnStack>
    </div>
  );
}

/** As high as the search bar. */
const Filter = styled('div')({ flex: '1 1 160px', '& .MuiInputBase-root': { height: 30 } });

/** A search bar with a filter before it. */
export const CatalogueBar = ({ filter, children }: { filter: ReactNode; children: ReactNode }) => (
  <div style={{ display: 'flex', alignItems: 'center', flexWrap: 'wrap', gap: 8 }}>
    {filter && <Filter>{filter}</Filter>}
    <div style={{ flex: '4 1 240px' }}>{children}</div>
  </div>
);
