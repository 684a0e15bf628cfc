/*
 * Renders one docked pane and connects it to react-dnd as a drop target and, through its title
 * bar, as a drag source. A drag carries just the pane's name; the target under the pointer works
 * out the nearest edge, highlights that half, and on drop passes both names and the edge to
 * `movePane`. Nothing here changes a layout itself: closing, moving and the start and end of a
 * drag go out through the `MosaicActions` object. A pane with `noTitleBar` can still be dropped
 * on, but has no handle to drag it by.
 */
import { i18n, type MessageDescriptor, msg } from '@foundation/i18n';
import { createContext, memo, type ReactNode, useContext, useEffect, useRef, useState } from 'react';
import { useDrag, useDrop } from 'react-dnd';
import { IconButton } from '../../buttons/IconButton';
import { useConnector } from '../../dragAndDrop/internal/useConnector';
import { touchDragStartAttribute } from '../../dragAndDrop/touchDrag';
import { CloseIcon } from '../../icons/icons';
import type { MosaicEdge } from './layout';

export interface EditorMosaicPane {
  title?: MessageDescriptor;
  /**
   * Called on every render of the pane, so also when the highlighted edge changes during a drag.
   */
  renderEditor: () => ReactNode;
  /** The content alone. */
  noTitleBar?: boolean;
  /** At the right of the title bar; a close button when absent. */
  toolbarControls?: ReactNode[];
}

/** The actions that panes call on their layout. */
export interface MosaicActions {
  /** Panes are only dropped in their own layout. */
  dragType: string;
  removePane: (name: string) => void;
  /**
   * A null target stands for the whole layout, so the pane lands at its outer edge.
   */
  movePane: (name: string, target: string | null, edge: MosaicEdge) => void;
  onDragStarted: () => void;
  onDragEnded: () => void;
}

/**
 * Lets title bar controls find their pane without props; outside a pane it is null, and the close
 * button then does nothing.
 */
const PaneContext = createContext<{ name: string; actions: MosaicActions } | null>(null);

/** Closes the pane that it is in. */
function CloseMosaicWindowButton() {
  const pane = useContext(PaneContext);
  return (
    <IconButton
      color="inherit"
      tooltip={msg('Close')}
      onClick={() => pane?.actions.removePane(pane.name)}
      style={{ width: 32, height: 32, padding: 0 }}
    >
      <CloseIcon style={{ width: 16, height: 16 }} />
    </IconButton>
  );
}

/** Half of the pane at the edge that the pointer is nearest to. */
const places: Record<MosaicEdge, { left: string; top: string; width: string; height: string }> = {
  left: { left: '0', top: '0', width: '50%', height: '100%' },
  right: { left: '50%', top: '0', width: '50%', height: '100%' },
  top: { left: '0', top: '0', width: '100%', height: '50%' },
  bottom: { left: '0', top: '50%', width: '100%', height: '50%' },
};

/**
 * Distances are fractions of the pane's size, not pixels, so that long panes keep usable zones on
 * all sides. In a pane of 800 by 200, a pointer 100 px from the left and 40 px from the top gives
 * left 0.125 and top 0.2: left wins.
 */
function getNearestEdge({ x, y }: { x: number; y: number }, box: DOMRect): MosaicEdge {
  const distances: Record<MosaicEdge, number> = {
    left: (x - box.left) / box.width,
    right: (box.right - x) / box.width,
    top: (y - box.top) / box.height,
    bottom: (box.bottom - y) / box.height,
  };
  const edges = Object.keys(distances) as MosaicEdge[];
  // On a tie the earlier key stays, so the exact centre, 0.5 from all four, counts as left.
  return edges.reduce((nearest, edge) => (distances[edge] < distances[nearest] ? edge : nearest));
}

interface MosaicPaneProps {
  name: string;
  editor: EditorMosaicPane;
  actions: MosaicActions;
}

/** Memoized on the description: moving and resizing panes doesn't re-render their content. */
export const MosaicPane = memo(function MosaicPane({ name, editor, actions }: MosaicPaneProps) {
  const pane = useRef<HTMLDivElement>(null);
  const [edge, setEdge] = useState<MosaicEdge>('left');
  /** The same, for a drop that comes before the pane is re-rendered. */
  const latestEdge = useRef<MosaicEdge>('left');
  const [{ isOver }, connectDrop] = useDrop({
    accept: actions.dragType,
    canDrop: (dragged: { name: string }) => dragged.name !== name,
    hover: (_dragged, monitor) => {
      // The monitor only gets the new pointer position after this call.
      queueMicrotask(() => {
        const pointer = monitor.getClientOffset();
        // By the time the microtask runs, the drag may have ended (no offset) or the pane may be
        // unmounted.
        if (!pointer || !pane.current) return;
        latestEdge.current = getNearestEdge(pointer, pane.current.getBoundingClientRect());
        setEdge(latestEdge.current);
      });
    },
    drop: (dragged) => actions.movePane(dragged.name, name, latestEdge.current),
    // `canDrop` keeps the highlight off the dragged pane itself; `shallow` leaves it out while a
    // nested drop target is under the pointer.
    collect: (monitor) => ({ isOver: monitor.isOver({ shallow: true }) && monitor.canDrop() }),
  });
  const connectDropTarget = useConnector(connectDrop);
  return (
    <PaneContext value={{ name, actions }}>
      {connectDropTarget(
        <div ref={pane} className={`mosaic-window mosaic-editor-${name}`}>
          {!editor.noTitleBar && <TitleBar name={name} editor={editor} actions={actions} />}
          <div className="mosaic-window-body">{editor.renderEditor()}</div>
          {isOver && <div className="mosaic-drop-place" style={places[edge]} />}
        </div>,
      )}
    </PaneContext>
  );
});

function TitleBar({ name, editor, actions }: MosaicPaneProps) {
  const title = editor.title && i18n._(editor.title);
  const [{ isDragging }, connectDrag, connectPreview] = useDrag({
    type: actions.dragType,
    item: { name },
    collect: (monitor) => ({ isDragging: monitor.isDragging() }),
  });
  const connectDragSource = useConnector(connectDrag);
  const connectDragPreview = useConnector(connectPreview);
  useEffect(() => {
    if (!isDragging) return;
    actions.onDragStarted();
    // Returned as the cleanup, not called here: it runs when the drag ends or the title bar
    // unmounts during it, so each start gets its end. A new `actions` object during a drag would
    // also trigger an end and another start.
    return actions.onDragEnded;
  }, [isDragging, actions]);

  return (
    <>
      <div className="mosaic-window-toolbar">
        {connectDragSource(
          <div className="mosaic-window-title" title={title} {...{ [touchDragStartAttribute]: 'immediate' }}>
            {title}
          </div>,
        )}
        <div style={{ display: 'flex' }}>{editor.toolbarControls ?? <CloseMosaicWindowButton />}</div>
      </div>
      {connectDragPreview(
        <div className="mosaic-preview" aria-hidden>
          <div className="mosaic-window-toolbar">
            <div className="mosaic-window-title">{title}</div>
          </div>
          <div className="mosaic-window-body" />
        </div>,
      )}
    </>
  );
}
