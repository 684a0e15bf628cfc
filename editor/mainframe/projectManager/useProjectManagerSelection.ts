import { useMemo, useRef, useState } from 'react';
import type { ProjectTreeItem } from './rows/ProjectTreeItem';
import { limitSelection, withoutItemsInside } from './selection';

/** The selected rows, all of one section. Rows of deleted items are dropped automatically. */
export function useProjectManagerSelection() {
  const [selection, setSelectedItems] = useState<ProjectTreeItem[]>([]);
  /** The last click only selected: clicks with Ctrl or Shift would open one tab after the other. */
  const wasSelectingSeveral = useRef(false);

  const areAllAlive = selection.every(({ content }) => content.isAlive());
  const selectedItems = useMemo(
    () => (areAllAlive ? selection : selection.filter(({ content }) => content.isAlive())),
    [selection, areAllAlive],
  );
  return {
    selectedItems,
    setSelectedItems,
    wasSelectingSeveral,
    onSelectItems(newSelection: ProjectTreeItem[], removedItems: ProjectTreeItem[]) {
      wasSelectingSeveral.current = newSelection.length > 1 || removedItems.length > 0;
      const limited = limitSelection(newSelection, removedItems);
      if (limited) setSelectedItems(limited);
    },
    onCollapseItem: (item: ProjectTreeItem) =>
      setSelectedItems((current) => withoutItemsInside(current, item)),
  };
}
