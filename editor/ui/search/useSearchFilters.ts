import { useCallback, useState } from 'react';
import type { ChosenCategory } from './internal/filterItems';

export type { ChosenCategory, TagsTreeNode } from './internal/filterItems';

export interface FiltersState {
  chosenCategory: ChosenCategory | null;
  setChosenCategory: (category: ChosenCategory | null) => void;
  chosenFilters: ReadonlySet<string>;
  addFilter: (tag: string) => void;
  removeFilter: (tag: string) => void;
}

/** The category and the tags that the user chose in a catalogue. */
export function useSearchFilters(): FiltersState {
  const [chosenCategory, setCategory] = useState<ChosenCategory | null>(null);
  const [chosenFilters, setFilters] = useState<ReadonlySet<string>>(new Set());

  const setChosenCategory = useCallback((category: ChosenCategory | null) => {
    if (category)
      setFilters(
        (filters) => new Set([...filters].filter((tag) => category.node.allChildrenTags.includes(tag))),
      );
    setCategory(category);
  }, []);
  const addFilter = useCallback((tag: string) => setFilters((filters) => new Set([...filters, tag])), []);
  const removeFilter = useCallback(
    (tag: string) => setFilters((filters) => new Set([...filters].filter((other) => other !== tag))),
    [],
  );
  return { chosenCategory, setChosenCategory, chosenFilters, addFilter, removeFilter };
}
