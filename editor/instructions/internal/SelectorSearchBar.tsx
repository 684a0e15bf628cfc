import type { MessageDescriptor } from '@foundation/i18n';
import { SearchBar } from '@ui/search/SearchBar';
import type { SelectorTreeViewHandle } from '@ui/tree/SelectorTreeView';
import type { RefObject } from 'react';

interface SelectorSearchBarProps {
  value: string;
  onChange: (text: string) => void;
  /** The tree that arrow keys and Enter drive. */
  tree: RefObject<SelectorTreeViewHandle | null>;
  id?: string;
  placeholder?: MessageDescriptor;
  helpPagePath?: string;
  focusOnMount?: boolean;
}

export const SelectorSearchBar = ({ tree, focusOnMount, ...searchBarProps }: SelectorSearchBarProps) => (
  // biome-ignore lint/a11y/noStaticElementInteractions: it listens to the keys of the input inside
  <div
    style={{ display: 'flex', flexShrink: 0, marginBottom: 8 }}
    onKeyDown={(event) => {
      if ((event.target as Element).matches('input')) tree.current?.handleSearchBarKey(event);
    }}
  >
    <SearchBar {...searchBarProps} noDebounce autoFocus={focusOnMount ? 'desktop' : undefined} />
  </div>
);
