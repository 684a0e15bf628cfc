/*
 * Lets the user search, filter and pick one file of a given kind from the store's catalogue. The
 * catalogue is narrowed to the kind and indexed once, then searched with the text and the filters
 * that apply to that kind, and the results go to the list or grid made for it. The selection is
 * held here and reported to the parent at each change. Two effects keep it in line with the
 * search: one clears it when the query changes, the other when the results no longer contain it.
 */
import type { StoreResource } from '@editor/services/asset';
import { useCatalogue, useCatalogueStatus } from '@editor/services/Catalogue';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { msg, t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { IconButton } from '@ui/buttons/IconButton';
import { FilterIcon } from '@ui/icons/icons';
import { ResponsiveSideDrawer } from '@ui/layout/ResponsiveSideDrawer';
import { IndexedSearch } from '@ui/search/IndexedSearch';
import { SearchBar } from '@ui/search/SearchBar';
import { LoadedContent } from '@ui/status/LoadedContent';
import { useDeferredValue, useEffect, useMemo, useState } from 'react';
import { FiltersPanel } from '../filters/filterSections';
import { stores } from '../stores';
import { AudioResourcesList } from './AudioResourcesList';
import { FontResourcesList } from './FontResourcesList';
import { ResourceStoreFiltersPanel } from './ResourceStoreFiltersPanel';
import { SvgResourcesGrid } from './SvgResourcesGrid';

export type StoreResourceKind = StoreResource['type'];

export interface ResourcesProps {
  resources: StoreResource[];
  selectedUrl: string | null;
  onSelect(url: string): void;
}

/**
 * Each kind needs a component here that takes the common resource props.
 */
const contents = { audio: AudioResourcesList, font: FontResourcesList, svg: SvgResourcesGrid };

const getErrorText = (kind: StoreResourceKind): string => {
  const advice = t('Please check your internet connection or try again later.');
  if (kind === 'audio') return `${t('An error occurred while loading audio resources.')} ${advice}`;
  if (kind === 'font') return `${t('An error occurred while loading fonts.')} ${advice}`;
  return t("Can't load the results. Verify your internet connection or retry later.");
};

interface ResourceStoreProps {
  resourceKind: StoreResourceKind;
  /** Called with null when what was selected isn't shown any more. */
  onSelect(url: string | null): void;
}

/** Searches the store's files of one kind. Whoever shows it adds the selected one to the project. */
export function ResourceStore({ resourceKind, onSelect }: ResourceStoreProps) {
  const { resources: catalogue, resourceFilters } = stores;
  const content = useCatalogue(catalogue);
  const { error, onRetry } = useCatalogueStatus(catalogue);
  const { durationFilter, audioTypeFilter, alphabetSupportFilter } = useStoreValue(
    resourceFilters,
    (state) => state,
  );
  const [searchText, setSearchText] = useState('');
  // Lags behind the text while React is busy, so that typing stays smooth when the results are
  // many.
  const shownText = useDeferredValue(searchText);
  const [selectedUrl, setSelectedUrl] = useState<string | null>(null);

  // Building the index is kept apart from searching it, so that a keystroke doesn't build it
  // again. A file is found by its name and its tags, joined like "jump.wav, retro, game".
  const search = useMemo(
    () =>
      content &&
      new IndexedSearch(
        content.filter(({ type }) => type === resourceKind),
        ({ name, tags }) => [name, ...tags].join(', '),
      ),
    [content, resourceKind],
  );
  // The memo matters for more than speed: an effect below clears the selection whenever this array
  // is a new one, so an array made at every render would undo each selection at once.
  const filters = useMemo(
    () =>
      ({ audio: [audioTypeFilter, durationFilter], font: [alphabetSupportFilter], svg: [] })[resourceKind],
    [resourceKind, audioTypeFilter, durationFilter, alphabetSupportFilter],
  );
  // Null until the catalogue has loaded, which is different from an empty array, a search without
  // results.
  const found = useMemo(
    () => search?.find({ searchText: shownText, filters }) ?? null,
    [search, shownText, filters],
  );
  const hasFilters = filters.some((filter) => filter.hasFilters());
  // Only the first render looks at the filters. They live in a shared store and may be set
  // already, and then the panel starts open to show why results are missing. Afterwards the user
  // alone opens and closes it.
  const [areFiltersOpen, setAreFiltersOpen] = useState(hasFilters);

  // Sets the local state and tells the parent together, so the two can't drift apart. It keeps its
  // identity, since the effect that clears the selection depends on it. That effect runs on mount
  // too, so the parent first hears null.
  const select = useStableCallback((url: string | null) => {
    setSelectedUrl(url);
    onSelect(url);
  });
  // A new search starts without a selection. What is selected before its results are there stays, if it is among them.
  useEffect(() => select(null), [searchText, filters, select]);
  // Reads the selection without making it a dependency of the effect, which is to run when the
  // results change. If "jump" becomes "jumps" and a file is clicked in the old results, it stays
  // selected only if the new results have it.
  const dropHidden = useStableCallback(() => {
    if (selectedUrl && !found?.some(({ url }) => url === selectedUrl)) select(null);
  });
  useEffect(() => dropHidden(), [found, dropHidden]);

  // Capitalized because JSX would take a lower-case name for an HTML tag.
  const Content = contents[resourceKind];
  return (
    <div style={{ display: 'flex', flexDirection: 'column', flex: 1, gap: 8, minHeight: 0, paddingTop: 8 }}>
      <div style={{ display: 'flex', alignItems: 'center', gap: 4 }}>
        <SearchBar
          id="resource-store-search-bar"
          value={searchText}
          noDebounce
          autoFocus="desktop"
          placeholder={msg('Search resources')}
          onChange={setSearchText}
        />
        {resourceKind !== 'svg' && (
          <IconButton
            size="small"
            tooltip={msg('Filters')}
            selected={areFiltersOpen}
            onClick={() => setAreFiltersOpen(!areFiltersOpen)}
          >
            <FilterIcon />
          </IconButton>
        )}
      </div>
      <div style={{ display: 'flex', flex: 1, gap: 8, minHeight: 0 }}>
        <LoadedContent value={found} error={error} errorText={getErrorText(resourceKind)} onRetry={onRetry}>
          {(resources) => <Content resources={resources} selectedUrl={selectedUrl} onSelect={select} />}
        </LoadedContent>
        {resourceKind !== 'svg' && (
          <ResponsiveSideDrawer open={areFiltersOpen} onClose={() => setAreFiltersOpen(false)}>
            <FiltersPanel title={t('Filters')} onClearAll={resourceFilters.clearAllFilters}>
              <ResourceStoreFiltersPanel resourceKind={resourceKind} />
            </FiltersPanel>
          </ResponsiveSideDrawer>
        )}
      </div>
    </div>
  );
}
