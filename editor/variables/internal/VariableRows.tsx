import type { Variable } from '@core/library';
import { t } from '@foundation/i18n';
import { styled } from '@mui/material/styles';
import { useVisibleRows } from '@ui/lists/useVisibleRows';
import { useLayoutEffect, useRef } from 'react';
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
  '& .handle svg, & button svg': { fontSize: 16 },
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

  useLayoutEffect(() => {
    if (!focusRequest) return;
    const index = rows.findIndex(({ nodeId }) => nodeId === focusRequest.nodeId);
    if (index >= 0) scrollToRow(index);
    // Otherwise, this runs again once the row is rendered.
    if (index >= 0 && (index < start || index >= end)) return;
    const row = container.current?.children[index - start];
    const input = focusRequest.field && row?.querySelector<HTMLInputElement>(`input.${focusRequest.field}`);
    input?.focus();
    input?.select();
    actions.clearFocusRequest();
  }, [focusRequest, rows, start, end, scrollToRow, actions]);

  return (
    <Rows ref={container} role="list" aria-label={t('Variables')} style={{ height: rows.length * rowHeight }}>
      {rows.slice(start, end).map(({ variable, parentVariable, ...row }, offset) => {
        const isOverridable = row.depth === 0 && !!variables.inheritedContainer?.has(row.name);
        return (
          <VariableRow
            // A field keeps the focus when its variable is renamed, or becomes an override.
            key={isOverridable ? `inherited ${row.name}` : variable.ptr}
            {...row}
            settings={settings}
            position={start + offset}
            value={variable.value}
            childrenCount={variable.children.length}
            hasMixedValues={variable.isMixed}
            isSelected={selection.includes(row.nodeId)}
            isOverriding={isOverridable && !row.isInherited}
            isArrayElement={isArray(parentVariable)}
            differsFromFirstElement={differsFromFirstElement(variable, parentVariable)}
            isLoopCounter={variable === editing.loopCounter}
          />
        );
      })}
    </Rows>
  );
}

const differsFromFirstElement = (variable: Variable, parent: Variable | undefined) =>
  isArray(parent) && parent?.children[0]?.type !== variable.type;
