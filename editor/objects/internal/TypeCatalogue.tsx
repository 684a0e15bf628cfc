/*
 * Lists types that can be searched by text and filtered by category, and reports the chosen one by
 * its `type`. The search text and the category live in a store given by the caller; typing or
 * picking a category updates it, which renders the list again. The entries are indexed by type,
 * searched, and reordered so that exact names lead. Category headers are then mixed in where they
 * make sense. `CatalogueBar` is the layout of the search row and can be used by itself.
 */
import { extensionCategoryLabel } from '@editor/extensions/extensionCategories';
import { i18n, type MessageDescriptor, msg } from '@foundation/i18n';
import { type Store, useStoreValue } from '@foundation/Store';
import { normalizeForSearch } from '@foundation/text/normalizeForSearch';
import { styled } from '@mui/material/styles';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import { ColumnStack } from '@ui/layout/ColumnStack';
import type { MenuBuilder } from '@ui/menus/MenuItemTemplate';
import type { SearchResult } from '@ui/search/fuzzySearch';
import { ListSearchResults } from '@ui/search/ListSearchResults';
import { SearchBar } from '@ui/search/SearchBar';
import { useStoreItemSearch } from '@ui/search/useStoreItemSearch';
import { TutorialHints } from '@ui/status/TutorialHints';
import { Subheader } from '@ui/text/Subheader';
import { type ReactNode, useMemo } from 'react';
import { type TypeChip, TypeListItem } from './TypeListItem';

export interface CatalogueEntry {
  /**
   * Identifies the entry: it is the key of the search index, the id of the row and what `onChoose`
   * receives. If two entries share a type, the last one replaces the other in the index.
   */
  type: string;
  name: string;
  fullName: string;
  shortDescription: string;
  previewIconUrl: string;
  /**
   * An empty category is left out of the filter, where the empty value already means all
   * categories.
   */
  category: string;
  tags: string[];
  chips: TypeChip[];
  /**
   * The entry is still listed, but Enter in the search bar passes over it.
   */
  isDisabled: boolean;
}

/** Kept outside of the dialog, so that it survives closing it. */
export type CatalogueSearch = Store<{ searchText: string; category: string }>;

interface TypeCatalogueProps {
  kind: 'object' | 'behavior';
  /** In the order in which they are listed until the user searches. Keep the list memoized: it gets indexed. */
  entries: readonly CatalogueEntry[];
  search: CatalogueSearch;
  searchBarId: string;
  searchPlaceholder: MessageDescriptor;
  buildMenuTemplate?: MenuBuilder;
  tutorialId: string;
  /** Needs the entries of each category to follow each other. */
  showCategoryHeaders?: boolean;
  onChoose(type: string): void;
}

/**
 * One shared set for the whole module, so that the search hook gets the same object on every
 * render.
 */
const nothing: ReadonlySet<string> = new Set();

/** The searchable list of the types of objects or behaviors. */
export function TypeCatalogue({ kind, entries, search, onChoose, ...props }: TypeCatalogueProps) {
  const { searchText, category } = useStoreValue(search, (state) => state);
  const byType = useMemo(() => Object.fromEntries(entries.map((entry) => [entry.type, entry])), [entries]);
  // The hook may have no results to give yet, which is treated as an empty list.
  const found =
    useStoreItemSearch(byType, {
      searchText,
      chosenItemCategory: category,
      chosenCategory: null,
      chosenFilters: nothing,
      excludedTiers: nothing,
      shuffleResults: false,
    }) ?? [];
  // "Text" means the object of that name before all others that show a text.
  const isNamed = ({ item }: SearchResult<CatalogueEntry>) =>
    normalizeForSearch(item.fullName) === normalizeForSearch(searchText.trim());
  // Both parts keep the order of the search. For "Text", the results BBText, Text, Bitmap Text
  // become Text, BBText, Bitmap Text.
  const results = [...found.filter(isNamed), ...found.filter((result) => !isNamed(result))];
  // Taken from all entries and not from the results, so the choices don't shrink while the user
  // searches. They are sorted by the category itself, not by its translated label.
  const categories = [...new Set(entries.map((entry) => entry.category))]
    .filter(Boolean)
    .sort((a, b) => a.toLowerCase().localeCompare(b.toLowerCase()));

  // Search results may mix the categories, and with a chosen category a header would say nothing
  // new.
  const showsHeaders = props.showCategoryHeaders && !searchText.trim() && !category;
  // A header goes before each entry whose category differs from that of the entry before it. The
  // categories A, A, B give the rows A, entry, entry, B, entry. The first entry has none before it
  // and so gets a header. If a category came back further down, its second header would have the
  // same row id as the first.
  const rows = results.flatMap((result, index): (SearchResult<CatalogueEntry> | string)[] =>
    showsHeaders && result.item.category !== results[index - 1]?.item.category
      ? [result.item.category, result]
      : [result],
  );

  return (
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
          buildMenuTemplate={props.buildMenuTemplate}
          onChange={(searchText) => search.update({ searchText })}
          onRequestSearch={() => {
            // Enter chooses only when it is clear what is meant: a single enabled entry is left,
            // or the first enabled one has exactly the searched name. With several partial matches
            // nothing happens.
            const choosable = results.filter(({ item }) => !item.isDisabled);
            const [first] = choosable;
            if (first && (choosable.length === 1 || isNamed(first))) onChoose(first.item.type);
          }}
        />
      </CatalogueBar>
      <TutorialHints tutorialIds={[props.tutorialId]} />
      <ListSearchResults
        searchItems={rows}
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
              onChoose={() => onChoose(row.item.type)}
            />
          )
        }
      />
    </ColumnStack>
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
