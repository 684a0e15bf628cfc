/*
 * Lists catalogue entries in a tree with a search bar above it. The entries feed both a grouped
 * tree and a search index, and the trimmed search text decides which of the two supplies the rows.
 * The search bar holds a ref to the tree view so that keys typed in the input can drive the list,
 * and a chosen row hands its whole entry to onChoose.
 */
import { type MessageDescriptor, t } from '@foundation/i18n';
import { CenteredEmptyMessage } from '@ui/status/EmptyMessage';
import { SelectorTreeView, type SelectorTreeViewHandle } from '@ui/tree/SelectorTreeView';
import { type ReactNode, useMemo, useRef, useState } from 'react';
import { type CatalogueEntry, getSwitchableTypeIdentifier } from '../catalogue/CatalogueEntry';
import { buildInstructionsTree } from '../catalogue/instructionsTree';
import { makeCatalogueSearch } from '../catalogue/searchCatalogue';
import {
  getInitiallyOpenedIds,
  getInstructionOrExpressionListItemId,
  getSearchResultItem,
  getTreeItems,
} from './catalogueTreeItems';
import { SelectorSearchBar } from './SelectorSearchBar';

interface InstructionOrExpressionSelectorProps<Entry> {
  id: string;
  /** What screen readers call the list. */
  label: string;
  /** Must keep its identity between renders: the tree and the search index are built from it. */
  entries: readonly Entry[];
  selectedType?: string;
  onChoose: (entry: Entry) => void;
  iconSize: number;
  focusOnMount?: boolean;
  searchPlaceholder?: MessageDescriptor;
  helpPagePath?: string;
  /** Shown under the list. */
  footer?: ReactNode;
}

/** Results beyond these only share a word with the search, and would cost time on every key. */
const maxResults = 100;

/** A searchable list of conditions, actions or expressions: grouped, or flat and ranked while searching. */
export function InstructionOrExpressionSelector<Entry extends CatalogueEntry>(
  props: InstructionOrExpressionSelectorProps<Entry>,
) {
  const { entries, selectedType = '' } = props;
  const treeView = useRef<SelectorTreeViewHandle>(null);
  const [typedText, setTypedText] = useState('');
  // Trimmed so that typing only spaces keeps the grouped list, while the search bar still shows
  // exactly what was typed.
  const searchText = typedText.trim();
  const tree = useMemo(() => buildInstructionsTree(entries), [entries]);
  const search = useMemo(() => makeCatalogueSearch(entries), [entries]);
  // The cut comes after the search, so with 130 matches the first 100 in ranked order are kept. In
  // each row htmlId must follow the spread, since it replaces the id that getSearchResultItem sets
  // for the same key.
  const items = useMemo(
    () =>
      searchText
        ? search(searchText)
            .slice(0, maxResults)
            .map((entry) => ({
              ...getSearchResultItem(entry, searchText),
              htmlId: getInstructionOrExpressionListItemId(entry),
            }))
        : getTreeItems(tree),
    [searchText, search, tree],
  );
  // Computed on the first render only, so later entries or another selected type don't change it.
  // A parent that switches to a different list has to remount this component with a new key.
  const [initiallyOpenedIds] = useState(() => getInitiallyOpenedIds(tree, selectedType));
  // Rows are matched against this identifier, not against the raw type that the parent passes in.
  const listedSelectedType = getSwitchableTypeIdentifier(selectedType);

  return (
    <div
      id={props.id}
      style={{ display: 'flex', flexDirection: 'column', flex: 1, minHeight: 0, minWidth: 0 }}
    >
      <SelectorSearchBar
        value={typedText}
        onChange={setTypedText}
        tree={treeView}
        placeholder={props.searchPlaceholder}
        helpPagePath={props.helpPagePath}
        focusOnMount={props.focusOnMount}
      />
      <SelectorTreeView
        ref={treeView}
        aria-label={props.label}
        items={items}
        searchText={searchText}
        initiallyOpenedNodeIds={initiallyOpenedIds}
        iconSize={props.iconSize}
        isSelected={({ type }) => type === listedSelectedType}
        onChoose={props.onChoose}
        emptyState={
          <CenteredEmptyMessage>
            {t('Nothing corresponding to your search. Try browsing the list instead.')}
          </CenteredEmptyMessage>
        }
      />
      {props.footer}
    </div>
  );
}
