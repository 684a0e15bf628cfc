/*
 * Keeps the panes of an editor in a tree of splits and draws each as an absolutely placed tile.
 * The tree may hold hidden panes; what is drawn comes from its shown part, turned into boxes and
 * split handles. Resizing, dragging, closing and the imperative handle all change the tree through
 * setLayout, which updates a ref at once and the state for the next render. A change of the shown
 * part then notifies the owner and persists the whole tree after a delay.
 */
import { useDebouncedCallback } from '@foundation/hooks/useDebouncedCallback';
import { useStableCallback, useStableCallbacks } from '@foundation/hooks/useStableCallback';
import { type Ref, useEffect, useId, useImperativeHandle, useMemo, useRef, useState } from 'react';
import { useDrop } from 'react-dnd';
import { useConnector } from '../dragAndDrop/internal/useConnector';
import {
  addPane,
  type EditorMosaicNode,
  findPane,
  getPaneNames,
  getShare,
  getShownLayout,
  type MosaicEdge,
  type MosaicPosition,
  movePane,
  placePanes,
  removePane,
  resizeSplit,
  setShare,
  togglePane,
} from './internal/layout';
import { MosaicContainer } from './internal/MosaicContainer';
import { type EditorMosaicPane, type MosaicActions, MosaicPane } from './internal/MosaicPane';
import { SplitHandle } from './internal/SplitHandle';

export { mosaicContainsNode } from './internal/layout';
export type { EditorMosaicNode, EditorMosaicPane, MosaicPosition };

export interface EditorPanesMosaicHandle {
  getOpenedEditorNames: () => string[];
  /** Hides a pane, shows it again, or adds it at a side: then it returns true. */
  toggleEditor: (name: string, position: MosaicPosition) => boolean;
  collapseEditor: (name: string) => boolean;
  /** The share, in percent, is for a pane whose own one isn't known. */
  uncollapseEditor: (name: string, share: number) => boolean;
}

interface EditorPanesMosaicProps {
  /** By name; null for a pane that shows nothing. */
  editors: Record<string, EditorMosaicPane | null>;
  initialNodes: EditorMosaicNode;
  /** Replaces the layout each time it is given anew. */
  resetNodes?: EditorMosaicNode;
  centralNodeId: string;
  /** Called with the layout, debounced. */
  onPersistNodes?: (layout: EditorMosaicNode) => void;
  onOpenedEditorsChanged?: () => void;
  onDragOrResizedStarted?: () => void;
  onDragOrResizedEnded?: () => void;
  /** While something behind the layout shows through. */
  isTransparent?: boolean;
  ref?: Ref<EditorPanesMosaicHandle>;
}

const persistDelay = 2000;
/** The depth, in pixels, of the edges where a pane is docked to the whole layout. */
const outerEdgeDepth = 14;

/**
 * The sides are tested before top and bottom, so a corner belongs to its side: in a box of 1000 by
 * 600, the point (995, 5) gives right, not top.
 */
function getOuterEdge({ x, y }: { x: number; y: number }, box: DOMRect): MosaicEdge | null {
  if (x - box.left < outerEdgeDepth) return 'left';
  if (box.right - x < outerEdgeDepth) return 'right';
  if (y - box.top < outerEdgeDepth) return 'top';
  return box.bottom - y < outerEdgeDepth ? 'bottom' : null;
}

/** The panels of a large editor around its central one: resized, dragged, closed and shown again. */
export function EditorPanesMosaic(props: EditorPanesMosaicProps) {
  const { editors, centralNodeId, isTransparent } = props;
  // The id in the type keeps a pane from being dropped in another mosaic.
  const dragType = `mosaic-pane-${useId()}`;
  const container = useRef<HTMLDivElement>(null);
  const isChanging = useRef(false);
  // Sizes from before a collapse, by pane name; they last as long as the component and aren't
  // persisted.
  const rememberedShares = useRef(new Map<string, number>());

  const [layout, setDrawnLayout] = useState<EditorMosaicNode | null>(props.initialNodes);
  /** Several changes may come before the next render: each builds on the one before. */
  const latestLayout = useRef(layout);
  const setLayout = (newLayout: EditorMosaicNode | null) => {
    latestLayout.current = newLayout;
    setDrawnLayout(newLayout);
  };
  const getLatestShownLayout = () => getShownLayout(latestLayout.current);
  const shownLayout = useMemo(() => getShownLayout(layout), [layout]);
  const places = useMemo(() => (shownLayout === null ? null : placePanes(shownLayout)), [shownLayout]);

  const { resetNodes } = props;
  const reset = useStableCallback(() => {
    if (resetNodes) setLayout(resetNodes);
  });
  // Depends on the object itself: the same object given again changes nothing, an equal new one
  // resets the layout.
  useEffect(() => reset(), [resetNodes]);

  const persist = useDebouncedCallback(
    (newLayout: EditorMosaicNode) => props.onPersistNodes?.(newLayout),
    persistDelay,
  );
  const onLayoutChanged = useStableCallback(() => {
    props.onOpenedEditorsChanged?.();
    // The whole tree is persisted, hidden panes included, so that they keep their place in it.
    if (layout !== null) persist(layout);
  });
  useEffect(() => onLayoutChanged(), [shownLayout]);

  const start = () => {
    // A resize calls this for each move; only the first is reported, and a release without a move
    // reports no end.
    if (isChanging.current) return;
    isChanging.current = true;
    props.onDragOrResizedStarted?.();
  };
  const end = () => {
    if (!isChanging.current) return;
    isChanging.current = false;
    props.onDragOrResizedEnded?.();
  };

  /** A change of what is shown: panes that were hidden are no longer part of the layout. */
  const changeShown = (change: (shown: EditorMosaicNode) => EditorMosaicNode | null) => {
    const shown = getLatestShownLayout();
    if (shown) setLayout(change(shown));
  };
  const changeAtOnce: typeof changeShown = (change) => {
    // Reports a close as a started and ended change, like a drag.
    start();
    changeShown(change);
    end();
  };
  const [outerEdge, setOuterEdge] = useState<MosaicEdge | null>(null);
  const latestOuterEdge = useRef<MosaicEdge | null>(null);
  const calls = useStableCallbacks({
    removePane: (name: string) => changeAtOnce((shown) => removePane(shown, name)),
    movePane: (name: string, target: string | null, edge: MosaicEdge) => {
      // Read from the ref, as the state may lag behind the pointer. Near the outer edge the pane
      // below it is ignored: a null target stands for the whole layout.
      const dockedEdge = latestOuterEdge.current;
      changeShown((shown) => movePane(shown, name, dockedEdge ? null : target, dockedEdge ?? edge));
    },
    onDragStarted: start,
    onDragEnded: end,
  });
  const actions = useMemo((): MosaicActions => ({ dragType, ...calls }), [dragType]);

  const [{ isOver }, connectDrop] = useDrop({
    accept: dragType,
    hover: (_dragged: { name: string }, monitor) =>
      queueMicrotask(() => {
        // By the time the microtask runs, the drag may be over, and there is no pointer position.
        const pointer = monitor.getClientOffset();
        if (!pointer || !container.current) return;
        latestOuterEdge.current = getOuterEdge(pointer, container.current.getBoundingClientRect());
        setOuterEdge(latestOuterEdge.current);
      }),
    // didDrop is true once an inner target has taken the drop; without the check, the pane could
    // be moved twice.
    drop: ({ name }, monitor) => {
      // A pane can't be dropped on itself, but can be docked to the outer edge from there.
      if (latestOuterEdge.current && !monitor.didDrop()) calls.movePane(name, null, latestOuterEdge.current);
    },
    collect: (monitor) => ({ isOver: monitor.isOver() }),
  });
  const connectDropTarget = useConnector(connectDrop);

  useImperativeHandle(props.ref, () => ({
    getOpenedEditorNames: () => getPaneNames(getLatestShownLayout()),
    toggleEditor: (name, position) => {
      if (!editors[name]) return false;
      // The whole tree, not just its shown part: a hidden pane is still in it and can be shown
      // again, while changeShown would have dropped it.
      const current = latestLayout.current;
      if (current && findPane(current, name)) {
        setLayout(togglePane(current, name));
        return false;
      }
      const side = position === 'left' || position === 'right' ? position : 'bottom';
      // An empty layout starts again from the central pane, to which the new one is added.
      setLayout(addPane(current ?? centralNodeId, centralNodeId, name, side));
      return true;
    },
    collapseEditor: (name) => {
      const shown = getLatestShownLayout();
      if (!editors[name] || !shown) return false;
      const share = getShare(shown, name);
      // A pane that is collapsed already has the share 0, which must not replace the size to go
      // back to.
      if (share > 0) rememberedShares.current.set(name, share);
      changeShown((shown) => setShare(shown, name, 0));
      return true;
    },
    uncollapseEditor: (name, share) => {
      const shown = getLatestShownLayout();
      if (!editors[name] || !shown || getShare(shown, name) !== 0) return false;
      changeShown((shown) => setShare(shown, name, rememberedShares.current.get(name) ?? share));
      return true;
    },
  }));

  // Copied, as sort would change the memoized array. Ordered by name, the tiles keep their order
  // in the document wherever the panes go, so React moves no elements.
  const panes = [...(places?.panes ?? [])].sort((a, b) => a.name.localeCompare(b.name));
  return connectDropTarget(
    <MosaicContainer
      ref={container}
      className={`mosaic mosaic-vn-theme avoid-soft-keyboard${isTransparent ? '' : ' opaque'}${outerEdge ? ' docking' : ''}`}
    >
      {panes.map(({ name, box }) => {
        const editor = editors[name];
        // Undefined is an unknown name and is reported; null is a known pane that shows nothing.
        // Both leave an empty tile.
        if (editor === undefined) console.error(`Trying to render un unknown editor: ${name}`);
        const { left, top, width, height } = box;
        return (
          <div
            key={name}
            className="mosaic-tile"
            style={{
              left: `${left}%`,
              top: `${top}%`,
              width: `${width}%`,
              height: `${height}%`,
              // A collapsed pane keeps its state, and nothing else.
              ...((width === 0 || height === 0) && { display: 'none' }),
            }}
          >
            {editor && <MosaicPane name={name} editor={editor} actions={actions} />}
          </div>
        );
      })}
      {places?.splits.map((split) => (
        <SplitHandle
          key={split.path.join()}
          split={split}
          onResize={({ path }, percentage) => {
            start();
            // The path was computed from the shown tree and holds only there, so the change is
            // made on that tree too.
            changeShown((shown) => resizeSplit(shown, path, percentage));
          }}
          onRelease={end}
        />
      ))}
      {isOver && outerEdge && <OuterDropPlace edge={outerEdge} />}
    </MosaicContainer>,
  );
}

/**
 * Each place covers the outer quarter of the layout: an inset of 75% from the right leaves the
 * left 25%.
 */
const outerPlaces: Record<MosaicEdge, { inset: string }> = {
  left: { inset: '0 75% 0 0' },
  right: { inset: '0 0 0 75%' },
  top: { inset: '0 0 75% 0' },
  bottom: { inset: '75% 0 0 0' },
};

const OuterDropPlace = ({ edge }: { edge: MosaicEdge }) => (
  <div className="mosaic-drop-place" style={outerPlaces[edge]} />
);
