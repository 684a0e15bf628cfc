/**
 * The whole tree is one drag source and one drop target, which look at what is under the pointer. Rows would have to
 * register each of their instructions while they scroll by, and would end a drag by leaving the viewport.
 */
import type { BaseEvent } from '@core/library';
import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { useDropTarget } from '@ui/dragAndDrop/createDropTarget';
import { canStartTouchDrag } from '@ui/dragAndDrop/touchDrag';
import { useAutoScrollWhileDragging } from '@ui/dragAndDrop/useDragAutoScroll';
import { useHoldToDrag } from '@ui/dragAndDrop/useHoldToDrag';
import { type MouseEvent, type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useDrag, type XYCoord } from 'react-dnd';
import type { Sheet } from '../model/Sheet';
import { eventsSelectionOf, selectInstruction } from '../model/selection';
import { useSheet } from '../model/useSheet';
import { moveEvent } from '../operations/events';
import { canMoveSelectionTo, moveSelectionToInstructionsList } from '../operations/instructions';
import { deselectHidden, setFolded } from '../operations/select';
import { listsByElement, type PressedItem } from './dragSources';
import { findEventDrop } from './eventDrops';
import type { RowsLayout } from './RowsLayout';
import { type EventsTreeNode, isAtOrUnder } from './rows';

const eventsTreeDndType = 'events-sheet-events-dnd-type';
const unfoldDelayMs = 1000;

/** A line, in the coordinates of the scrolled content. */
export interface DropLine {
  top: number;
  left: number;
  width: number;
  canDrop: boolean;
}

/**
 * A line together with the change it announces. Finding one changes no events; that waits for
 * `perform`.
 */
interface Drop extends DropLine {
  perform(shouldCopy: boolean): void;
}

interface TreeGeometry {
  scroller: RefObject<HTMLDivElement | null>;
  /**
   * Its top edge is offset 0 of the layout. It moves with scrolling, so subtracting it from a
   * pointer position gives an offset in the content.
   */
  spacer: RefObject<HTMLDivElement | null>;
  layout: RowsLayout<EventsTreeNode>;
  indentWidth: number;
}

/** Opens a folded event under a waiting pointer, until the drag ends. */
class HoverUnfolder {
  #hovered: BaseEvent | undefined;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #unfolded: BaseEvent[] = [];

  constructor(private readonly sheet: Sheet) {}

  hover(event: BaseEvent | undefined): void {
    // Hovering reports the same event again and again; restarting the timer each time would keep
    // it from firing while the pointer moves.
    if (event === this.#hovered) return;
    this.#hovered = event;
    clearTimeout(this.#timer);
    if (!event?.folded) return;
    this.#timer = setTimeout(() => {
      this.#unfolded.push(event);
      // The event may have been deleted during the delay.
      if (event.isAlive) setFolded(this.sheet, event, false);
    }, unfoldDelayMs);
  }

  end(): void {
    this.hover(undefined);
    // `splice(0)` empties the list while returning it, so a second call, as on unmounting after a
    // drag, folds nothing again.
    for (const event of this.#unfolded.splice(0)) if (event.isAlive) setFolded(this.sheet, event, true);
  }
}

function findDropOfEvent(
  sheet: Sheet,
  { layout, indentWidth }: TreeGeometry,
  content: DOMRect,
  event: BaseEvent,
  pointer: XYCoord,
): Drop | null {
  const y = pointer.y - content.top;
  // `getIndexAt` stops at the last row, so a position below it is told apart here: with three rows
  // of 42 pixels, y = 130 gives 3, which stands for the end of the sheet.
  const rowIndex = y >= layout.getOffset(layout.rows.length) ? layout.rows.length : layout.getIndexAt(y);
  const drop = findEventDrop(sheet.events, layout.rows, event, {
    rowIndex,
    isInUpperHalf: 2 * y < layout.getOffset(rowIndex) + layout.getOffset(rowIndex + 1),
    depth: Math.floor((pointer.x - content.left) / indentWidth) - 1,
  });
  if (!drop) return null;
  // Reverses the depth calculation above: with an indent of 20, x = 50 is depth 1, whose left edge
  // is at 40.
  const left = (drop.depth + 1) * indentWidth;
  const perform = () => {
    moveEvent(sheet, event, drop.point);
    // The next key is meant for what the hand has just moved.
    sheet.select(eventsSelectionOf([event]));
    // Comes after the selection, because the event may have landed inside a folded one.
    deselectHidden(sheet);
  };
  return { top: layout.getOffset(drop.rowIndex), left, width: content.width - left, canDrop: true, perform };
}

function findDropOfInstructions(
  sheet: Sheet,
  hovered: Element | null,
  content: DOMRect,
  isCondition: boolean,
  pointer: XYCoord,
): Drop | null {
  const element = hovered?.closest('.instructions-list');
  const list = element && listsByElement.get(element);
  if (!element || !list) return null;
  // The last child holds the add button, so there always is one to drop in front of.
  const boxes = Array.from(element.children, (child) => child.getBoundingClientRect());
  // Counts the instructions whose middle is above the pointer. With tops at 100, 120 and 140,
  // heights of 20 and the pointer at 135, two are, so the line is drawn at 140. Leaving out the
  // last child keeps the index within `boxes`.
  const index = boxes.slice(0, -1).filter(({ top, height }) => top + height / 2 < pointer.y).length;
  const { top, left, width } = boxes[index]!;
  // A list that cannot take the selection still gives a result, so that the line can show the
  // refusal; `drop` checks `canDrop` before performing.
  return {
    top: top - content.top,
    left: left - content.left,
    width,
    canDrop: list.isCondition === isCondition && canMoveSelectionTo(sheet, list),
    perform: (shouldCopy) => moveSelectionToInstructionsList(sheet, list, index, { shouldCopy }),
  };
}

export function useTreeDragAndDrop(geometry: TreeGeometry) {
  const { scroller, spacer, layout } = geometry;
  const sheet = useSheet();
  // Set when a row reports a press and read when a drag begins. A ref, since a press alone needs
  // no rendering.
  const pressed = useRef<PressedItem | null>(null);
  const isCopyKeyHeld = useRef(false);
  const unfolder = useLazyValue(() => new HoverUnfolder(sheet));
  const [line, setLine] = useState<DropLine | null>(null);
  const { isReadyToDrag, cancelHold, holdProps } = useHoldToDrag();
  useAutoScrollWhileDragging(() => scroller.current, { maxSpeed: 900 });

  const [, connectSource, connectPreview] = useDrag({
    type: eventsTreeDndType,
    // Instructions also have to pass the touch check; events do not.
    canDrag: () => !!pressed.current && (!('instruction' in pressed.current) || canStartTouchDrag()),
    item() {
      const item = pressed.current!;
      cancelHold();
      // Dropping instructions moves the selection and not the item, so the pressed one has to be
      // selected first.
      if ('instruction' in item) sheet.select(selectInstruction(sheet.selection, item));
      else sheet.store.update({ draggedEvent: item.event });
      return { ...item, sheet };
    },
    // Runs after a cancelled drag as well as after a drop.
    end() {
      unfolder.end();
      setLine(null);
      sheet.store.update({ draggedEvent: null });
    },
  });
  // Runs after every render, as a ref does not announce a new element. `void` keeps React from
  // taking the connector's result for a cleanup function.
  useLayoutEffect(() => void connectSource(scroller.current));
  useEffect(() => () => unfolder.end(), [unfolder]);
  useEffect(() => {
    const item = isReadyToDrag ? pressed.current : null;
    sheet.store.update({ heldInstruction: item && 'instruction' in item ? item.instruction : null });
  }, [sheet, isReadyToDrag]);

  // Used by `hover` and again by `drop`, because scrolling or unfolding may have moved the rows
  // since the last hover.
  const findDrop = (item: PressedItem, pointer: XYCoord | null): Drop | null => {
    if (!pointer || !spacer.current || !item.event.isAlive) return null;
    const content = spacer.current.getBoundingClientRect();
    if ('instruction' in item) {
      const hovered = spacer.current.ownerDocument.elementFromPoint(pointer.x, pointer.y);
      return findDropOfInstructions(sheet, hovered, content, item.isCondition, pointer);
    }
    const row =
      pointer.y < content.bottom ? layout.rows[layout.getIndexAt(pointer.y - content.top)] : undefined;
    // Over its own rows, the dragged event counts as no event, so waiting there does not unfold
    // it.
    unfolder.hover(isAtOrUnder(row, item.event) ? undefined : row?.event);
    return findDropOfEvent(sheet, geometry, content, item.event, pointer);
  };

  const { connectDropTarget, isOver, canDrop } = useDropTarget<PressedItem & { sheet: Sheet }>({
    type: eventsTreeDndType,
    // Other sheets have other objects and their own history: events get there through the clipboard.
    canDrop: (item) => item.sheet === sheet,
    hover(monitor) {
      const drop = monitor.canDrop() ? findDrop(monitor.getItem(), monitor.getClientOffset()) : null;
      // Returning the known object while the line stays in place spares a render on each pointer
      // move.
      setLine((known) => (known?.top === drop?.top && known?.left === drop?.left ? known : drop));
    },
    drop(monitor) {
      const drop = findDrop(monitor.getItem(), monitor.getClientOffset());
      if (drop?.canDrop) drop.perform(isCopyKeyHeld.current);
    },
  });

  // The tree is a single drag source, so its preview is replaced on each press by that of the
  // pressed item.
  const pressItem = useStableCallback((item: PressedItem) => {
    pressed.current = item;
    connectPreview(item.preview);
  });

  return {
    pressItem,
    connectDropTarget,
    dropLine: isOver && canDrop ? line : null,
    dragProps: {
      ...holdProps,
      onPointerDownCapture() {
        // The capture phase comes before the handlers of the rows, so a press that no row reports
        // leaves null, and no drag starts with an earlier item.
        pressed.current = null;
      },
      onPointerUpCapture({ ctrlKey, metaKey }: MouseEvent) {
        // The keys held on release, not those at the start, decide between copying and moving.
        isCopyKeyHeld.current = ctrlKey || metaKey;
      },
    },
  };
}
