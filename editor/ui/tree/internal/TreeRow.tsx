/*
 * Draws one row of the tree view and turns the mouse, touch and drag events on it into calls of
 * the shared services, with the node they concern. The row is wrapped in the tree's drag source
 * and drop target, which hands the drag state to drawRow; Toggle, Icon, Name and TreeRowEnd fill
 * it. The drop position is kept twice: as state for drawing the indicator, and as a ref for
 * canDrop and drop. The same component draws the sticky copies, recognised by onStickyClick, which
 * have no element id, can't be dragged and never show the rename input.
 */
import { useLongTouch } from '@foundation/hooks/useLongTouch';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { t } from '@foundation/i18n';
import { dataObjectToProps } from '@foundation/text/dataObjectToProps';
// Straight from the library: the kit's icons would cost more than the rest of a row.
import { ChevronDown, ChevronRight, Folder } from 'lucide-react';
import {
  type KeyboardEvent,
  type MouseEvent,
  memo,
  type ReactNode,
  useEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import type { DragSourceAndDropTargetState } from '../../dragAndDrop/createDragSourceAndDropTarget';
import { DropIndicator } from '../../dragAndDrop/DropIndicator';
import { longTouchMenuDelay } from '../../dragAndDrop/touchDrag';
import { InlineRenameInput } from '../../fields/InlineRenameInput';
import { isCancelKey } from '../../keyboard/keys';
import { ListIcon } from '../../lists/ListIcon';
import { HoldForMenuProgress } from '../../menus/HoldForMenuProgress';
import type { TreeDropPosition, TreeViewItem } from '../TreeViewItem';
import { getDropPosition } from './dropPosition';
import type { TreeNode } from './flattenTree';
import { isSelectable } from './selectNode';
import { TreeRowEnd } from './TreeRowEnd';
import { getRowElementId, hasDragPayload, type TreeRowServices } from './TreeRowServices';

/**
 * The style sheet of the tree gives rows the same height, and the limits in getDropPosition (6, 16
 * and 26) are chosen for it, so these must change together.
 */
export const treeRowHeight = 32;

/** Handled by the tree itself while it has the focus. */
export const treeViewNavigationKeys = ['ArrowDown', 'ArrowUp', 'ArrowRight', 'ArrowLeft', 'Enter'];

/** How long a drag rests on a closed folder until it opens. */
const openFolderDelay = 800;
/** Throttles reading a row's position, which forces a layout. */
const measureInterval = 1000;

interface TreeRowProps<Item extends TreeViewItem> {
  node: TreeNode<Item>;
  /**
   * Place among the rows of the tree. It is part of the default element id, and goes to onOpenMenu
   * and onStickyClick.
   */
  index: number;
  top: number;
  isSelected: boolean;
  isCurrent: boolean;
  isRenaming: boolean;
  isAnimated: boolean;
  /** A copy that stays at the top of the view. */
  onStickyClick?: (index: number, top: number) => void;
  services: TreeRowServices<Item>;
}

/**
 * Skips false, undefined and empty names, so that conditions can be written inline: ('row', false,
 * 'animate') gives 'row animate'.
 */
const joinClasses = (...names: Array<string | false | undefined>) => names.filter(Boolean).join(' ');

function TreeRowWithoutMemo<Item extends TreeViewItem>(props: TreeRowProps<Item>) {
  const { node, index, top, isRenaming, onStickyClick, services } = props;
  const { item } = node;
  const isSticky = onStickyClick !== undefined;
  // True for leaves with a text name, unless the default preview is forced. Their content is then
  // not connected as a drag preview, since the drag layer can render the item.
  const isDrawnByDragLayer = hasDragPayload(node, services);
  const [dropPosition, setDropPosition] = useState<TreeDropPosition>('before');
  /** The same, for a drop that comes before the row is re-rendered. */
  const latestDropPosition = useRef<TreeDropPosition>('before');
  const row = useRef<HTMLDivElement>(null);
  // Last known top of the row in the window, and when it was read. The time 0 makes the first
  // hover measure.
  const measured = useRef({ time: 0, top: 0 });
  /** Ignore the click that ends a drag. */
  const hasJustBeenDragged = useRef(false);

  const openMenu = (position: { clientX: number; clientY: number }) => {
    // A row that is being renamed opens no menu, whether by right click, long touch or the menu
    // button.
    if (!isRenaming) services.onOpenMenu(node, index, position);
  };
  const { contextMenuProps } = useLongTouch(openMenu, { delay: longTouchMenuDelay });

  const onClick = (event: MouseEvent) => {
    // Read and cleared at once, so that a drag swallows one click at most.
    const isEndOfDrag = hasJustBeenDragged.current;
    hasJustBeenDragged.current = false;
    if (item.isPlaceholder || isEndOfDrag) return;
    // A click on a root opens or closes it, and never reaches services.onClick. On the sticky copy
    // of a root it does neither: onStickyClick has already run, in the capture phase.
    if (!item.isRoot) services.onClick(node, event);
    else if (!isSticky) services.onToggle(node);
  };

  // Memoized: all rows re-render when a drag starts, but their content doesn't change.
  const content = useMemo(
    () => (
      <div className="rowContent" style={{ paddingLeft: 4 + node.depth * services.indentation }}>
        <Toggle node={node} onToggle={services.onToggle} />
        <Icon node={node} services={services} />
        <Name
          node={node}
          isRenaming={isRenaming && !isSticky}
          isAnimated={props.isAnimated}
          services={services}
        />
      </div>
    ),
    [node, services, isRenaming, isSticky, props.isAnimated],
  );
  // openMenu is a new function at each render: as a dependency, it would defeat the memo of the
  // row's end.
  const openMenuFromRow = useStableCallback(openMenu);
  const end = useMemo(
    () => <TreeRowEnd node={node} services={services} openMenu={openMenuFromRow} />,
    [node, services, openMenuFromRow],
  );

  // Called with the current drag state. The outer element takes drops over the full width of the
  // row, while a drag starts from the inner container.
  const drawRow = (state: DragSourceAndDropTargetState): ReactNode => {
    const { connectDragSource, connectDropTarget, connectDragPreview, isOver, canDrop } = state;
    // A root accepts drops inside it but gets no frame for them.
    const isOverInside = isOver && dropPosition === 'inside' && !item.isRoot;
    const dataset = services.getItemDataset?.(item);
    return connectDropTarget(
      // biome-ignore lint/a11y/useKeyWithClickEvents: the tree has the focus, and handles keys for all rows
      <div
        ref={row}
        id={isSticky ? undefined : getRowElementId(services, node, index)}
        role="treeitem"
        // Without the buttons that are in the row as well.
        aria-label={typeof node.name === 'string' ? node.name : undefined}
        aria-level={node.depth + 1}
        aria-selected={props.isSelected}
        aria-expanded={node.canHaveChildren ? !node.isCollapsed : undefined}
        aria-hidden={isSticky || undefined}
        tabIndex={-1}
        className={joinClasses('row', item.isRoot && index > 0 && !isSticky && 'withDivider')}
        style={{ top }}
        {...dataObjectToProps(dataset)}
        onMouseDown={() => {
          // If no click followed the last drag, the flag is still set and would swallow the click
          // that starts here.
          hasJustBeenDragged.current = false;
        }}
        onClick={onClick}
        onDoubleClick={({ target }) => {
          // A double click on a button counts as two clicks.
          if (!(target as Element).closest('button')) services.onDoubleClick(node);
        }}
        onContextMenu={(event) => {
          // Keeps the browser's own menu closed, and the elements around the row from handling the
          // event too.
          event.preventDefault();
          event.stopPropagation();
          openMenu(event);
        }}
        {...contextMenuProps}
        onClickCapture={isSticky ? () => onStickyClick(index, top) : undefined}
      >
        {isOver && dropPosition !== 'inside' && (
          <div className={`dropIndicator ${dropPosition}`}>
            <DropIndicator canDrop={canDrop} />
          </div>
        )}
        {connectDragSource(
          <div
            className={joinClasses(
              'rowContainer',
              node.item.isPlaceholder && 'informative',
              props.isSelected && 'selected',
              props.isCurrent && 'current',
              state.isReadyToDrag && 'readyToDrag',
              isOverInside && (canDrop ? 'canDropInside' : 'cannotDropInside'),
            )}
          >
            {isDrawnByDragLayer ? content : connectDragPreview(content)}
            {end}
            {state.isReadyToDrag && <HoldForMenuProgress />}
            {isOver && canDrop && node.canHaveChildren && node.isCollapsed && (
              <OpenAfterDelay open={() => services.onToggle(node)} />
            )}
          </div>,
        )}
      </div>,
    );
  };

  return (
    <services.DragSourceAndDropTarget
      canDrag={() => !isSticky && isSelectable(item) && !isRenaming}
      beginDrag={() => services.onBeginDrag(node)}
      endDrag={() => {
        // Cleared by the click that follows the release, or by the next press when there is none.
        hasJustBeenDragged.current = true;
      }}
      canDrop={() => services.canDrop(item, item.isRoot ? 'inside' : latestDropPosition.current)}
      drop={() => services.onDrop(item, item.isRoot ? 'inside' : latestDropPosition.current)}
      hover={(monitor) => {
        const pointer = monitor.getClientOffset();
        // Without a pointer or an element, the last position stays in force.
        if (!pointer || !row.current) return;
        const now = Date.now();
        if (now - measured.current.time > measureInterval)
          measured.current = { time: now, top: row.current.getBoundingClientRect().top };
        // With the top of a closed folder at 200, a pointer at 204 is 4 away and gives 'before',
        // 215 gives 'inside' and 230 gives 'after'.
        latestDropPosition.current = getDropPosition(node, pointer.y - measured.current.top);
        setDropPosition(latestDropPosition.current);
      }}
    >
      {drawRow}
    </services.DragSourceAndDropTarget>
  );
}

/**
 * The props are compared shallowly, so a row is only skipped while node, services and
 * onStickyClick keep their identity. The cast keeps the type parameter, which memo would lose.
 */
export const TreeRow = memo(TreeRowWithoutMemo) as typeof TreeRowWithoutMemo;

/**
 * Shows nothing: being mounted is what runs the timer. It is mounted while an acceptable drag is
 * over a closed folder, so leaving the row or opening the folder cancels the timer.
 */
function OpenAfterDelay({ open }: { open: () => void }) {
  const latestOpen = useRef(open);
  // The timer starts once, on mount, yet must call the function of the latest render, which knows
  // the current node.
  latestOpen.current = open;
  useEffect(() => {
    const timer = setTimeout(() => latestOpen.current(), openFolderDelay);
    return () => clearTimeout(timer);
  }, []);
  return null;
}

interface ToggleProps<Item> {
  node: TreeNode<Item>;
  onToggle: (node: TreeNode<Item>) => void;
}

function Toggle<Item extends TreeViewItem>({ node, onToggle }: ToggleProps<Item>) {
  if (!node.canHaveChildren) return <span className="leafSpace" />;
  const Arrow = node.isCollapsed ? ChevronRight : ChevronDown;
  return (
    <button
      type="button"
      className="toggle"
      tabIndex={-1}
      aria-label={node.isCollapsed ? t('Open') : t('Close')}
      disabled={node.isCollapseDisabled}
      onClick={(event) => {
        // Otherwise the row's onClick would run too: a root would be toggled a second time, which
        // undoes the click.
        event.stopPropagation();
        onToggle(node);
      }}
    >
      <Arrow size={15} />
    </button>
  );
}

interface IconProps<Item extends TreeViewItem> {
  node: TreeNode<Item>;
  services: TreeRowServices<Item>;
}

function Icon<Item extends TreeViewItem>({ node, services }: IconProps<Item>) {
  const thumbnail = services.getItemThumbnail?.(node.item);
  // 'FOLDER' is not used as an image source but handled like a missing thumbnail: a folder then
  // gets the icon, a leaf or a root nothing.
  if (thumbnail && thumbnail !== 'FOLDER') return <ListIcon iconSize={20} src={thumbnail} />;
  return node.canHaveChildren && !node.item.isRoot ? (
    <Folder className="folderIcon" size={18} strokeWidth={1.75} />
  ) : null;
}

function Name<Item extends TreeViewItem>({
  node,
  isRenaming,
  isAnimated,
  services,
}: Pick<TreeRowProps<Item>, 'node' | 'isRenaming' | 'isAnimated' | 'services'>) {
  const { name, item } = node;
  // Only plain text can be edited: a name that is another kind of node stays as it is, even when
  // isRenaming is set.
  if (isRenaming && typeof name === 'string')
    return (
      <InlineRenameInput
        initialValue={name}
        onEndRenaming={(newName) => services.onEndRenaming(node, newName)}
        onBlur={services.onRenamingInputGone}
        onKeyDown={(event: KeyboardEvent) => {
          // The input is inside the tree, which would take these keys as its own: an arrow must
          // move the text cursor, not the tree's. Other keys still bubble up.
          if (treeViewNavigationKeys.includes(event.key) || isCancelKey(event)) event.stopPropagation();
        }}
      />
    );
  return (
    <span
      className={joinClasses(
        'itemName',
        item.isRoot && 'rootFolder',
        item.isPlaceholder && 'placeholder',
        isAnimated && 'animate',
      )}
      title={typeof name === 'string' ? name : undefined}
    >
      {name}
    </span>
  );
}
