/*
 * Shows the tree of inspectors as a flat list that draws only a range of its rows. flatten turns
 * the open part of the tree into rows, useVisibleRows gives the range to draw, and each row is
 * placed by its index. Which nodes were opened or closed is kept here by id, so ids must be unique
 * in the whole tree. The chosen inspector belongs to the parent and is matched by reference, not
 * by id.
 */
import { t } from '@foundation/i18n';
import { styled } from '@mui/material/styles';
import { CollapsedIcon, ExpandedIcon } from '@ui/icons/icons';
import { useVisibleRows } from '@ui/lists/useVisibleRows';
import { type KeyboardEvent, startTransition, useMemo, useRef, useState } from 'react';
import type { InspectorDescription } from './inspectorDescriptions';

/**
 * In pixels. The CSS height, the visible range and the position of the rows all rely on it, so
 * they must change together.
 */
const rowHeight = 28;

const Scroller = styled('div')({
  flex: 1,
  minHeight: 0,
  overflow: 'hidden auto',
  outline: 'none',
  fontSize: 13,
  '& [role="treeitem"]': {
    position: 'absolute',
    inset: '0 0 auto',
    display: 'flex',
    alignItems: 'center',
    gap: 2,
    height: rowHeight,
    cursor: 'default',
    '&:hover': { backgroundColor: 'var(--theme-list-item-hover-background-color)' },
    '&[aria-selected="true"]': {
      color: 'var(--theme-selection-color)',
      backgroundColor: 'var(--theme-selection-background-color)',
    },
  },
  '& .arrow': {
    display: 'flex',
    flexShrink: 0,
    alignItems: 'center',
    justifyContent: 'center',
    alignSelf: 'stretch',
    width: 20,
  },
  '& .label': { overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
});

interface Row {
  inspector: InspectorDescription;
  depth: number;
  /** Undefined for a leaf. */
  isOpen?: boolean;
}

/**
 * Walks the tree depth first: an open node at depth 0 is followed by its children at depth 1, then
 * by its next sibling. Closed nodes are never asked for their children.
 */
function flatten(
  inspectors: InspectorDescription[],
  openById: Record<string, boolean>,
  depth = 0,
  rows: Row[] = [],
): Row[] {
  for (const inspector of inspectors) {
    const { getSubInspectors, initiallyOpen = false } = inspector;
    // Undefined without getSubInspectors. Otherwise a state set by the user wins over
    // initiallyOpen, even when it is false.
    const isOpen = getSubInspectors && (openById[inspector.id] ?? initiallyOpen);
    rows.push({ inspector, depth, isOpen });
    if (isOpen) flatten(getSubInspectors(), openById, depth + 1, rows);
  }
  return rows;
}

interface InspectorsListProps {
  inspectors: InspectorDescription[];
  chosen: InspectorDescription | undefined;
  onChooseInspector(inspector: InspectorDescription): void;
}

export function InspectorsList({ inspectors, chosen, onChooseInspector }: InspectorsListProps) {
  const [openById, setOpenById] = useState<Record<string, boolean>>({});
  const rows = useMemo(() => flatten(inspectors, openById), [inspectors, openById]);
  const container = useRef<HTMLDivElement>(null);
  const { start, end, scrollToRow } = useVisibleRows(container, rows.length, rowHeight);
  // As a transition, the new flattening can give way to more urgent updates.
  const setOpen = ({ id }: InspectorDescription, isOpen: boolean) =>
    startTransition(() => setOpenById({ ...openById, [id]: isOpen }));

  function onKeyDown(event: KeyboardEvent) {
    const { key } = event;
    if (!key.startsWith('Arrow')) return;
    event.preventDefault();
    // A leaf can get a state here too, but flatten ignores it.
    if (key === 'ArrowLeft' || key === 'ArrowRight') return chosen && setOpen(chosen, key === 'ArrowRight');
    // When nothing is chosen, or the chosen row is hidden in a closed parent, findIndex gives -1.
    // Down then leads to row 0, and up to -2, where there is no row and the choice stays as it is.
    const index = rows.findIndex(({ inspector }) => inspector === chosen) + (key === 'ArrowDown' ? 1 : -1);
    if (!rows[index]) return;
    onChooseInspector(rows[index].inspector);
    scrollToRow(index);
  }

  return (
    <Scroller role="tree" aria-label={t('Inspectors')} tabIndex={0} onKeyDown={onKeyDown}>
      <div ref={container} style={{ position: 'relative', height: rows.length * rowHeight }}>
        {rows.slice(start, end).map(({ inspector, depth, isOpen }, index) => {
          const Arrow = isOpen ? ExpandedIcon : CollapsedIcon;
          return (
            // biome-ignore lint/a11y/useKeyWithClickEvents lint/a11y/useFocusableInteractive: the tree has the focus and handles the keys
            <div
              key={inspector.id}
              role="treeitem"
              aria-level={depth + 1}
              aria-expanded={isOpen}
              aria-selected={inspector === chosen}
              style={{ top: (start + index) * rowHeight, paddingLeft: 4 + 14 * depth }}
              onClick={({ target }) => {
                // The target can be the icon inside the arrow cell, hence the search through its
                // ancestors.
                const isOnArrow = !!(target as Element).closest('.arrow');
                // A node without an Inspector of its own also toggles when its label is clicked. A
                // click in the arrow cell never chooses, so on a leaf it does nothing.
                if (isOpen !== undefined && (isOnArrow || !inspector.Inspector)) setOpen(inspector, !isOpen);
                if (!isOnArrow) onChooseInspector(inspector);
              }}
            >
              <span className="arrow">{isOpen !== undefined && <Arrow style={{ fontSize: 16 }} />}</span>
              <span className="label">{inspector.label}</span>
            </div>
          );
        })}
      </div>
    </Scroller>
  );
}
