/*
 * Draws a flattened tree of variables as a windowed list inside a container that is as high as all
 * rows together. Only the range that useVisibleRows reports is mounted, plus the row selected
 * last. Each shown row gets an identity, and the identity gets a key from a small pool, so
 * scrolling updates components instead of creating them. A focus request is answered in steps:
 * scroll first, focus a field once its row exists, then clear the request through the editing
 * actions.
 */
import type { Variable } from '@core/library';
import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { t } from '@foundation/i18n';
import { styled } from '@mui/material/styles';
import { useVisibleRows } from '@ui/lists/useVisibleRows';
import { useLayoutEffect, useMemo, useRef } from 'react';
import type { FlattenedVariable } from '../tree/flattenVariables';
import { isArray } from '../tree/nodeIds';
import type { VariablesEditing } from './useVariablesEditing';
import { type RowSettings, rowHeight, VariableRow } from './VariableRow';

// The styles of all rows, so that creating a row computes none.
const Rows = styled('div')({
  position: 'relative',
  flexShrink: 0,
  fontSize: 14,
  color: 'var(--theme-text-default-color)',
  '& .rowSlot': { position: 'absolute', left: 0, right: 0 },
  '& .dropIndicator': { position: 'absolute', left: 0, right: 0, zIndex: 1 },
  '& .row': {
    display: 'flex',
    alignItems: 'center',
    height: rowHeight,
    boxSizing: 'border-box',
    borderBottom: '1px solid var(--theme-list-item-separator-color)',
    '&:hover': { backgroundColor: 'var(--theme-list-item-hover-background-color)' },
    '&.selected': {
      backgroundColor: 'var(--theme-selection-background-color)',
      color: 'var(--theme-selection-color)',
    },
    '&.inherited:not(.selected)': { color: 'var(--theme-text-secondary-color)' },
  },
  '& .fold, & .handle': { display: 'flex', justifyContent: 'center', width: 22, flexShrink: 0 },
  '& .handle': { width: 18 },
  '& .handle svg': { color: 'var(--theme-text-secondary-color)', cursor: 'move' },
  '& .rightSide': {
    display: 'flex',
    alignItems: 'center',
    gap: 2,
    flexShrink: 0,
    paddingRight: 2,
    boxSizing: 'border-box',
  },
  '& .type': {
    display: 'flex',
    flexShrink: 0,
    padding: '0 4px',
    '&.named': { width: 124, '& > *': { flex: 1 } },
  },
  '& .label, & input': {
    flex: 1,
    minWidth: 0,
    padding: '2px 6px',
    border: '1px solid transparent',
    textOverflow: 'ellipsis',
  },
  '& .label': { overflow: 'hidden', whiteSpace: 'nowrap' },
  '& input': {
    width: 0,
    borderRadius: 4,
    outline: 'none',
    font: 'inherit',
    color: 'inherit',
    background: 'none',
    '&.overriding': { fontStyle: 'italic' },
    '&::placeholder': { color: 'inherit', opacity: 0.75 },
    '&:disabled': { opacity: 0.75, pointerEvents: 'none' },
    '&::-webkit-inner-spin-button': { display: 'none' },
    '&:read-write:hover': { borderColor: 'var(--theme-text-field-hover-border-color)' },
    '&:focus, &:read-write:focus': { borderColor: 'var(--theme-text-field-active-border-color)' },
    '&:read-write:focus': {
      color: 'var(--theme-text-default-color)',
      backgroundColor: 'var(--theme-text-field-default-background-color)',
    },
  },
  '& button': {
    display: 'flex',
    flexShrink: 0,
    padding: 3,
    border: 'none',
    borderRadius: 4,
    color: 'inherit',
    background: 'none',
    cursor: 'pointer',
    '&:hover': { backgroundColor: 'var(--theme-hover-background-color)' },
  },
});

interface VariableRowsProps {
  rows: FlattenedVariable[];
  editing: VariablesEditing;
  settings: RowSettings;
}

/** Renders the rows that are in view. Scrolling renders nothing above this component. */
export function VariableRows({ rows, editing, settings }: VariableRowsProps) {
  const { selection, focusRequest, actions, variables } = editing;
  const container = useRef<HTMLDivElement>(null);
  const { start, end, scrollToRow } = useVisibleRows(container, rows.length, rowHeight);

  // For a row out of view, the first run only asks for a scroll and leaves the request pending.
  // The scroll changes start and end, which are dependencies, so the effect runs again with the
  // row mounted.
  useLayoutEffect(() => {
    if (!focusRequest) return;
    // A node that isn't among the rows gives -1. Then nothing scrolls, the selector asks for
    // position 0, and the request is cleared all the same, so it can't take effect later by
    // surprise.
    const index = rows.findIndex(({ nodeId }) => nodeId === focusRequest.nodeId);
    if (index >= 0) scrollToRow(index);
    // Otherwise, this runs again once the row is rendered.
    if (index >= 0 && (index < start || index >= end)) return;
    // Positions count from 1 and indexes from 0, so the row at index 4 is looked up as 5. This
    // relies on VariableRow setting the attribute and giving its inputs the field as a class.
    const row = container.current?.querySelector(`[aria-posinset="${index + 1}"]`);
    const input = focusRequest.field && row?.querySelector<HTMLInputElement>(`input.${focusRequest.field}`);
    input?.focus();
    input?.select();
    // If the request stayed, the next change of rows or of the range would run this again and pull
    // the scroll position and the focus back to this row.
    actions.clearFocusRequest();
  }, [focusRequest, rows, start, end, scrollToRow, actions]);

  // The selected row stays mounted when it is scrolled away: its field may hold text that isn't committed yet.
  const selectedIndex = useMemo(
    () => rows.findIndex(({ nodeId }) => nodeId === selection.at(-1)),
    [rows, selection],
  );
  // The range is cut to the rows that exist: 8 rows with start 5 and end 20 give 5, 6 and 7. With
  // start 10 the length would be -2, which becomes 0.
  const positions = Array.from(
    { length: Math.max(0, Math.min(end, rows.length) - start) },
    (_, offset) => start + offset,
  );
  // The extra row goes to the side it lies on, so the positions stay ascending. One within the
  // range is there already and isn't added twice.
  if (selectedIndex >= 0 && selectedIndex < start) positions.unshift(selectedIndex);
  else if (selectedIndex >= end) positions.push(selectedIndex);
  const shown = positions.map((position) => {
    const row = rows[position] as FlattenedVariable;
    // True for an inherited variable as well as for the one that overrides it, since both have the
    // same name at the top level. The isInherited flag of the row tells them apart.
    const isOverridable = row.depth === 0 && !!variables.inheritedContainer?.has(row.name);
    // A field keeps the focus when its variable is renamed, or becomes an override.
    return { ...row, position, isOverridable, identity: isOverridable ? row.name : row.variable.ptr };
  });
  // This needs the identities of all shown rows in one call, because those left out lose their
  // keys.
  const keys = useRecycledKeys(shown.map(({ identity }) => identity));

  return (
    <Rows ref={container} role="list" aria-label={t('Variables')} style={{ height: rows.length * rowHeight }}>
      {shown.map(({ variable, parentVariable, isOverridable, ...row }) => (
        <VariableRow
          key={keys.get(row.identity)}
          {...row}
          settings={settings}
          value={variable.value}
          childrenCount={variable.children.length}
          hasMixedValues={variable.isMixed}
          isSelected={selection.includes(row.nodeId)}
          isOverriding={isOverridable && !row.isInherited}
          isArrayElement={isArray(parentVariable)}
          differsFromFirstElement={differsFromFirstElement(variable, parentVariable)}
          isLoopCounter={variable === editing.loopCounter}
        />
      ))}
    </Rows>
  );
}

/**
 * Only types are compared: in an array of 1, "a" and 2, just the second child differs.
 */
const differsFromFirstElement = (variable: Variable, parent: Variable | undefined) =>
  isArray(parent) && parent?.children[0]?.type !== variable.type;

/** Rows that come into view take the keys of those that left it: registering for drag and drop is costly. */
function useRecycledKeys<Identity>(identities: Identity[]): Map<Identity, number> {
  // The map has to outlast the render, as the keys given out before are what the next call starts
  // from.
  const keys = useLazyValue(() => new Map<Identity, number>());
  // Keys are freed before new ones are given out, or none could be reused. If A, B and C hold 0, 1
  // and 2 and the rows become B, C and D, the 0 of A is freed and goes to D, while B and C keep
  // theirs.
  for (const identity of keys.keys()) if (!identities.includes(identity)) keys.delete(identity);
  const taken = new Set(keys.values());
  let next = 0;
  // The identities must be distinct, or two rows would share one key.
  for (const identity of identities) {
    // Keys given out in this loop needn't join the taken ones: next only moves up and has already
    // left them behind.
    while (taken.has(next)) next++;
    if (!keys.has(identity)) keys.set(identity, next++);
  }
  return keys;
}
