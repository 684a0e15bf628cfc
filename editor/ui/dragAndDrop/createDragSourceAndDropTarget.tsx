import { vibrate, vibrationPatterns } from '@foundation/browser/vibrate';
import { cloneElement, type ReactNode, useEffect } from 'react';
import { type DragSourceMonitor, useDrag } from 'react-dnd';
import { type DropTargetOptions, type DropTargetState, useDropTarget } from './createDropTarget';
import { type ConnectableElement, type Connector, useConnector } from './internal/useConnector';
import { canStartTouchDrag, type TouchDragStartMode, touchDragStartAttribute } from './touchDrag';
import { useHoldToDrag } from './useHoldToDrag';

export interface DragSourceAndDropTargetState extends DropTargetState {
  /** Wraps the element to drag. */
  connectDragSource: Connector;
  /** Wraps the element used as the drag preview. */
  connectDragPreview: Connector;
  isDragging: boolean;
  /** A finger was held long enough, and can drag now. */
  isReadyToDrag: boolean;
}

interface DragSourceAndDropTargetProps<Item> extends Pick<DropTargetOptions<Item>, 'canDrop' | 'hover'> {
  /** Returns the drag item that drop targets receive. */
  beginDrag: () => Item;
  /** Before a drag there is no item yet. */
  canDrag?: (item: Item | null) => boolean;
  endDrag?: () => void;
  drop: () => void;
  children: (state: DragSourceAndDropTargetState) => ReactNode;
}

type Handlers = Record<string, (event: never) => void>;

/** The element's own handlers come first. */
function addHandlers(element: ConnectableElement, handlers: Handlers) {
  const chained = Object.entries(handlers).map(([name, handler]) => {
    const own = element.props[name];
    const call = (event: never) => {
      if (typeof own === 'function') own(event);
      handler(event);
    };
    return [name, call];
  });
  return cloneElement(element, Object.fromEntries(chained));
}

/** Creates the component for the entries of a list that can be dragged, and dropped on each other. */
export function createDragSourceAndDropTarget<Item = unknown>(
  type: string,
  { touchDragStart }: { touchDragStart: TouchDragStartMode },
) {
  const waitsForHold = touchDragStart === 'afterHold';

  // biome-ignore lint/correctness/noComponentHookFactories: made once for each drag type, when a module loads
  const DragSourceAndDropTarget = (props: DragSourceAndDropTargetProps<Item>) => {
    const { beginDrag, canDrag, endDrag, canDrop, drop, hover, children } = props;
    const dropTarget = useDropTarget<Item>({ type, canDrop, drop, hover });
    const { isReadyToDrag, cancelHold, holdProps } = useHoldToDrag();

    const [{ isDragging }, connectSource, connectPreview] = useDrag({
      type,
      canDrag: (monitor: DragSourceMonitor<Item>) =>
        (!waitsForHold || canStartTouchDrag()) && (canDrag?.(monitor.getItem()) ?? true),
      item: () => {
        vibrate?.({ pattern: vibrationPatterns.dragStarted });
        return beginDrag();
      },
      end: () => endDrag?.(),
      collect: (monitor) => ({ isDragging: monitor.isDragging() }),
    });
    useEffect(() => {
      if (isDragging) cancelHold();
    }, [isDragging, cancelHold]);

    const connectNode = useConnector(connectSource);
    const connectDragSource: Connector = (element) => {
      const marked = cloneElement(element, { [touchDragStartAttribute]: touchDragStart });
      return connectNode(waitsForHold ? addHandlers(marked, holdProps) : marked);
    };
    return children({
      ...dropTarget,
      connectDragSource,
      connectDragPreview: useConnector(connectPreview),
      isDragging,
      isReadyToDrag,
    });
  };
  return DragSourceAndDropTarget;
}
