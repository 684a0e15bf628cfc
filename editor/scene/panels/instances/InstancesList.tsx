/*
 * Shows the instances of the edited scene as a searchable, sortable table in which only the rows
 * near the visible part are rendered. The search text and the order live in the list;
 * listInstances turns them into the rows, and the header only reports the order it wants.
 * Selection belongs to the editor, so clicks on rows go there and come back as a set of selected
 * instances. Changes to visibility and lock pass through the editor's editInstances, and a
 * finished edit makes the list sort again.
 */
import type { InitialInstance } from '@core/library';
import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import { i18n, type MessageDescriptor, msg, t } from '@foundation/i18n';
import { IconButton } from '@ui/buttons/IconButton';
import { CompactSearchBar } from '@ui/compactFields/CompactSearchBar';
import { LayerIcon, LockedIcon, SealedIcon, VisibilityIcon, VisibilityOffIcon } from '@ui/icons/icons';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { useVisibleRows } from '@ui/lists/useVisibleRows';
import { ArrowDown, ArrowUp, RotateCw } from 'lucide-react';
import { type MouseEvent, type ReactNode, useMemo, useRef, useState } from 'react';
import { useSceneEditor, useSelectedInstances, useThrottledMeasures } from '../../model/useSceneEditor';
import { selectAndShowInstances } from '../../operations/selection';
import { UnlockedIcon } from '../lockIcons';
import { InstancesTable, instanceRowHeight } from './InstancesTable';
import {
  cycleLock,
  type InstanceColumn,
  type InstancesOrder,
  instanceColumnValues,
  listInstances,
} from './listInstances';

const AscendingIcon = outlineIcon(ArrowUp);
const DescendingIcon = outlineIcon(ArrowDown);
const RotationIcon = outlineIcon(RotateCw);

/** A `symbol` is shown in place of the title. */
const headers: { column: InstanceColumn; title: MessageDescriptor; symbol?: ReactNode }[] = [
  { column: 'name', title: msg('Object name') },
  { column: 'x', title: msg('X') },
  { column: 'y', title: msg('Y') },
  { column: 'zOrder', title: msg('Z') },
  { column: 'angle', title: msg('Rotation (Z)'), symbol: <RotationIcon /> },
  { column: 'layer', title: msg('Layer'), symbol: <LayerIcon /> },
  { column: 'hidden', title: msg('Visible'), symbol: '' },
  { column: 'locked', title: msg('Locked'), symbol: '' },
];

/**
 * The cells follow this order between the name and the two buttons, so it has to match the order
 * of the headers and the grid columns of InstancesTable.
 */
const secondaryColumns = ['x', 'y', 'zOrder', 'angle', 'layer'] as const;

export function InstancesList() {
  const editor = useSceneEditor();
  const { initialInstances } = editor.target;
  const [searchText, setSearchText] = useState('');
  const [order, setOrder] = useState<InstancesOrder>({ sortBy: 'zOrder', sortDirection: 'DESC' });
  const selectedInstances = useSelectedInstances();
  // A set keeps the check made for each rendered row cheap when many instances are selected.
  const selected = useMemo(() => new Set(selectedInstances), [selectedInstances]);

  // During a drag the visible rows follow, but the list is only sorted again at its end.
  useThrottledMeasures();
  // Drafts don't count, nor do instance edits made in another container. An edit with refactors
  // counts whatever its target is.
  const revision = useEditRevision(
    ({ target, isDraft, refactors }) =>
      !isDraft && (!!refactors || (target.kind === 'instances' && target.instances === initialInstances)),
  );
  // Read on each render, so that an added or removed instance renews the rows even if the revision
  // is still the same.
  const instancesCount = initialInstances.instances.length;
  // Instances are changed in place, which leaves the container reference as it was. The revision
  // and the count are dependencies for that reason, though the callback doesn't use them. Between
  // two runs a row may hold an instance that is gone, hence the isAlive check before rendering it.
  const rows = useMemo(
    () => listInstances(initialInstances.instances, searchText, order),
    [initialInstances, searchText, order, revision, instancesCount],
  );

  const body = useRef<HTMLTableSectionElement>(null);
  // The body keeps the height of the full list, and padding stands in for the rows skipped above.
  // With 1000 rows and a start of 100, it is 32000 pixels high with 3200 of padding. When a search
  // shortens the list, start can lie past its end, so the padding is capped at the number of rows.
  const { start, end } = useVisibleRows(body, rows.length, instanceRowHeight);

  return (
    <div
      id="instances-list"
      style={{ display: 'flex', flexDirection: 'column', flex: 1, minWidth: 0, minHeight: 0, height: '100%' }}
    >
      <div style={{ display: 'flex', padding: '4px 8px' }}>
        <CompactSearchBar
          placeholder={msg('Search instances')}
          value={searchText}
          onChange={setSearchText}
          onRequestSearch={() => rows[0] && selectAndShowInstances(editor, [rows[0]], false)}
        />
      </div>
      <InstancesTable>
        <table aria-label={t('Instances')} aria-rowcount={rows.length + 1}>
          <InstancesHeader order={order} onChange={setOrder} />
          <tbody
            ref={body}
            style={{
              height: rows.length * instanceRowHeight,
              paddingTop: Math.min(start, rows.length) * instanceRowHeight,
            }}
          >
            {rows
              .slice(start, end)
              .map(
                (instance, offset) =>
                  instance.isAlive && (
                    <InstanceRow
                      key={instance.ptr}
                      instance={instance}
                      index={start + offset}
                      isSelected={selected.has(instance)}
                    />
                  ),
              )}
          </tbody>
        </table>
      </InstancesTable>
    </div>
  );
}

function InstancesHeader({
  order,
  onChange,
}: {
  order: InstancesOrder;
  onChange(order: InstancesOrder): void;
}) {
  return (
    <thead>
      <tr>
        {headers.map(({ column, title, symbol }) => {
          // Undefined for the columns that don't sort, which leaves out both the arrow and
          // aria-sort. A click on such a column therefore sorts it ascending, and another click
          // turns it to descending.
          const direction = order.sortBy === column ? order.sortDirection : undefined;
          const isAscending = direction === 'ASC';
          return (
            <th key={column} aria-sort={direction && (isAscending ? 'ascending' : 'descending')}>
              <button
                type="button"
                title={i18n._(title)}
                onClick={() => onChange({ sortBy: column, sortDirection: isAscending ? 'DESC' : 'ASC' })}
              >
                {symbol ?? i18n._(title)}
                {direction && (isAscending ? <AscendingIcon /> : <DescendingIcon />)}
              </button>
            </th>
          );
        })}
      </tr>
    </thead>
  );
}

/**
 * The button around the name has no handler of its own: its click bubbles up to the row, which
 * also lets the keyboard select an instance.
 */
function InstanceRow(props: { instance: InitialInstance; index: number; isSelected: boolean }) {
  const { instance, index, isSelected } = props;
  const editor = useSceneEditor();
  // The click must not reach the row, or using a button would change the selection too.
  const editOnClick = (change: () => void) => (event: MouseEvent) => {
    event.stopPropagation();
    editor.editInstances(change, { type: 'EDIT', changed: [instance] });
  };
  const isHidden = instance.isHidden();
  // Sealed is only shown for an instance that is locked as well; one that is sealed but not locked
  // gets the unlocked icon.
  const LockIcon = instance.isLocked() ? (instance.isSealed() ? SealedIcon : LockedIcon) : UnlockedIcon;
  // The index is the place in the whole list, not in the rendered slice, so the stripes stay with
  // their rows during scrolling. Rows count from 1 and the header is the first, so index 0 becomes
  // row 2.
  return (
    <tr
      className={index % 2 ? 'odd' : undefined}
      aria-rowindex={index + 2}
      aria-selected={isSelected}
      onClick={({ shiftKey }) => selectAndShowInstances(editor, [instance], shiftKey)}
    >
      <td style={isSelected ? { boxShadow: 'inset 3px 0 var(--theme-secondary-color)' } : undefined}>
        <button type="button">{instance.objectName}</button>
      </td>
      {secondaryColumns.map((column) => (
        <td key={column} className="secondary">
          {instanceColumnValues[column](instance)}
        </td>
      ))}
      <td className="button">
        <IconButton
          size="small"
          tooltip={isHidden ? msg('Hidden when the scene starts') : msg('Visible when the scene starts')}
          onClick={editOnClick(() => instance.setHidden(!isHidden))}
        >
          {isHidden ? <VisibilityOffIcon fontSize="small" /> : <VisibilityIcon fontSize="small" />}
        </IconButton>
      </td>
      <td className="button">
        <IconButton
          size="small"
          aria-label={t('Locked')}
          aria-pressed={instance.isLocked()}
          onClick={editOnClick(() => cycleLock(instance))}
        >
          <LockIcon fontSize="small" />
        </IconButton>
      </td>
    </tr>
  );
}
