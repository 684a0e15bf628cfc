import type { ReactNode } from 'react';
import { type DropTargetMonitor, useDrop } from 'react-dnd';
import { type Connector, useConnector } from './internal/useConnector';

export interface DropTargetState {
  /** Wraps the element that takes drops. */
  connectDropTarget: Connector;
  /** The dragged item is over this target itself, not over one inside it. */
  isOver: boolean;
  /** Over this target, or over one inside it. */
  isOverLazy: boolean;
  canDrop: boolean;
}

export interface DropTargetOptions<Item> {
  type: string;
  canDrop: (item: Item) => boolean;
  hover?: (monitor: DropTargetMonitor<Item>) => void;
  drop: (monitor: DropTargetMonitor<Item>) => void;
}

export function useDropTarget<Item>({
  type,
  canDrop,
  hover,
  drop,
}: DropTargetOptions<Item>): DropTargetState {
  const [state, connect] = useDrop({
    accept: type,
    canDrop: (item: Item | null) => item !== null && canDrop(item),
    hover: (_item, monitor) => {
      // The monitor only gets the new pointer position after this call.
      if (hover)
        queueMicrotask(() => {
          if (monitor.isOver()) hover(monitor);
        });
    },
    drop: (_item, monitor) => {
      if (!monitor.didDrop()) drop(monitor);
    },
    collect: (monitor) => ({
      isOver: monitor.isOver({ shallow: true }),
      isOverLazy: monitor.isOver(),
      canDrop: monitor.canDrop(),
    }),
  });
  return { ...state, connectDropTarget: useConnector(connect) };
}

type DropTargetProps<Item> = Omit<DropTargetOptions<Item>, 'type'> & {
  children: (state: DropTargetState) => ReactNode;
};

/** Creates a drop target component for a drag type. */
export function createDropTarget<Item = unknown>(type: string) {
  // biome-ignore lint/correctness/noComponentHookFactories: made once for each drag type, when a module loads
  const DropTarget = ({ children, ...options }: DropTargetProps<Item>) =>
    children(useDropTarget({ type, ...options }));
  return DropTarget;
}
