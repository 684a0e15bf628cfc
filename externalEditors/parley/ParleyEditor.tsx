import type { Point } from '@editor/geometry/Point';
import { Maximize, Plus, ZoomIn, ZoomOut } from 'lucide-react';
import { type PointerEvent, useLayoutEffect, useRef, useState } from 'react';
import { type DocumentStore, useDocument } from '../shared/DocumentStore';
import { IconButton } from '../shared/IconButton';
import { UndoButtons } from '../shared/UndoButtons';
import { useWheel } from '../shared/useWheel';
import { addNode, changeChoice, changeNode, type Dialogue, type DialogueNode } from './Dialogue';
import { focusLast } from './focusLast';
import { boundsOf, linePath, linesOf, nodeAt, nodeWidth, startOf } from './layout';
import { NodeCard } from './NodeCard';

/** The pan offset (the canvas point at the upper left corner) and the zoom. */
interface View extends Point {
  zoom: number;
}

/** What the pointer does while it is down. */
type Drag =
  | { type: 'view'; start: Point; view: View }
  | { type: 'node'; title: string; offset: Point; editName: string }
  | Connection;

interface Connection {
  type: 'connection';
  node: DialogueNode;
  choice: number;
  start: Point;
  end: Point;
}

const leastZoom = 0.25;
const distanceOfDrag = 4;

export interface ToolbarButton {
  label: string;
  onClick: () => void;
}

export function ParleyEditor({
  store,
  toolbarButtons,
}: {
  store: DocumentStore<Dialogue>;
  toolbarButtons: readonly ToolbarButton[];
}) {
  const dialogue = useDocument(store);
  const canvas = useRef<HTMLDivElement>(null);
  const [view, setView] = useState<View>({ x: 0, y: 0, zoom: 1 });
  const [drag, setDrag] = useState<Drag | null>(null);

  const pointOf = ({ clientX, clientY }: { clientX: number; clientY: number }): Point => {
    const { left, top } = canvas.current!.getBoundingClientRect();
    return { x: (clientX - left) / view.zoom + view.x, y: (clientY - top) / view.zoom + view.y };
  };
  const getCenter = (): Point => {
    const { left, top, width, height } = canvas.current!.getBoundingClientRect();
    return pointOf({ clientX: left + width / 2, clientY: top + height / 2 });
  };
  const changeZoom = (factor: number, fixed: Point): void => {
    const zoom = Math.min(1, Math.max(leastZoom, view.zoom * factor));
    const ratio = view.zoom / zoom;
    setView({ zoom, x: fixed.x - (fixed.x - view.x) * ratio, y: fixed.y - (fixed.y - view.y) * ratio });
  };
  const showAll = (): void => {
    const { clientWidth, clientHeight } = canvas.current!;
    const { left, top, width, height } = boundsOf(store.get());
    const room = Math.min(clientWidth / (width + 80), clientHeight / (height + 80));
    const zoom = Math.min(1, Math.max(leastZoom, room));
    setView({
      zoom,
      x: left + width / 2 - clientWidth / zoom / 2,
      y: top + height / 2 - clientHeight / zoom / 2,
    });
  };
  useLayoutEffect(showAll, [store]);
  const moveView = (x: number, y: number): void =>
    setView({ ...view, x: view.x + x / view.zoom, y: view.y + y / view.zoom });
  /** Keeps the focused field in view during keyboard navigation. */
  const showElement = (element: HTMLElement): void => {
    const room = canvas.current!.getBoundingClientRect();
    const { left, right, top, bottom } = element.getBoundingClientRect();
    const x = Math.min(0, left - room.left) || Math.max(0, right - room.right);
    const y = Math.min(0, top - room.top) || Math.max(0, bottom - room.bottom);
    if (x || y) moveView(x + Math.sign(x) * 24, y + Math.sign(y) * 24);
  };
  useWheel(canvas, (event) => {
    const isZooming = event.ctrlKey || event.metaKey;
    if (!isZooming && event.target instanceof HTMLTextAreaElement) return;
    event.preventDefault();
    if (isZooming) changeZoom(event.deltaY < 0 ? 1.1 : 0.9, pointOf(event));
    else moveView(event.deltaX, event.deltaY);
  });

  const begin = (event: PointerEvent, next: Drag): void => {
    if (event.button !== 0) return;
    event.stopPropagation();
    canvas.current!.setPointerCapture(event.pointerId);
    setDrag(next);
  };

  const onPointerMove = (event: PointerEvent): void => {
    if (drag?.type === 'view')
      setView({
        ...drag.view,
        x: drag.view.x - (event.clientX - drag.start.x) / view.zoom,
        y: drag.view.y - (event.clientY - drag.start.y) / view.zoom,
      });
    else if (drag?.type === 'node') {
      const { x, y } = pointOf(event);
      const place = { x: Math.round(x - drag.offset.x), y: Math.round(y - drag.offset.y) };
      store.edit(changeNode(dialogue, drag.title, place), drag.editName);
    } else if (drag?.type === 'connection') setDrag({ ...drag, end: pointOf(event) });
  };

  const edit = (edited: Dialogue): void => {
    store.edit(edited);
    if (edited.nodes.length > dialogue.nodes.length) focusLast(canvas.current!, 'textarea');
  };
  const onPointerUp = (): void => {
    if (drag?.type === 'connection') edit(connect(dialogue, drag));
    setDrag(null);
  };

  const addNodeAt = ({ x, y }: Point): void =>
    edit(addNode(dialogue, Math.round(x - nodeWidth / 2), Math.round(y)).dialogue);

  return (
    <main>
      <nav aria-label="Tools">
        <button type="button" onClick={() => addNodeAt(getCenter())}>
          <Plus size={16} aria-hidden />
          Node
        </button>
        <UndoButtons store={store} />
        <IconButton icon={ZoomIn} label="Zoom in" onClick={() => changeZoom(1.25, getCenter())} />
        <IconButton icon={ZoomOut} label="Zoom out" onClick={() => changeZoom(0.8, getCenter())} />
        <IconButton icon={Maximize} label="Show all nodes" onClick={showAll} />
        {toolbarButtons.map(({ label, onClick }) => (
          <button key={label} type="button" className="added" onClick={onClick}>
            {label}
          </button>
        ))}
      </nav>
      <div
        ref={canvas}
        className="canvas"
        role="application"
        aria-label="Dialogue"
        onPointerDown={(event) => {
          if (event.target === canvas.current)
            begin(event, { type: 'view', start: { x: event.clientX, y: event.clientY }, view });
        }}
        onPointerMove={onPointerMove}
        onPointerUp={onPointerUp}
        onPointerCancel={() => setDrag(null)}
        onDoubleClick={(event) => event.target === canvas.current && addNodeAt(pointOf(event))}
        onFocus={({ target }) => showElement(target)}
      >
        <div
          className="content"
          style={{ transform: `scale(${view.zoom}) translate(${-view.x}px, ${-view.y}px)` }}
        >
          <svg className="lines" aria-hidden>
            {linesOf(dialogue).map((path) => (
              <path key={path} d={path} />
            ))}
            {drag?.type === 'connection' && (
              <path className="new" d={linePath(startOf(drag.node, drag.choice), drag.end)} />
            )}
          </svg>
          {dialogue.nodes.map((node, index) => (
            <NodeCard
              // biome-ignore lint/suspicious/noArrayIndexKey: a node has no id besides its title, which is edited here.
              key={index}
              dialogue={dialogue}
              node={node}
              onEdit={(edited, name) => store.edit(edited, name)}
              onDragStart={(event) => {
                const { x, y } = pointOf(event);
                begin(event, {
                  type: 'node',
                  title: node.title,
                  offset: { x: x - node.x, y: y - node.y },
                  editName: `move ${event.timeStamp}`,
                });
              }}
              onConnectStart={(event, choice) => {
                const start = pointOf(event);
                begin(event, { type: 'connection', node, choice, start, end: start });
              }}
            />
          ))}
        </div>
      </div>
    </main>
  );
}

/** Where a dragged line was dropped decides what follows the answer. */
function connect(dialogue: Dialogue, { node, choice, start, end }: Connection): Dialogue {
  const isClick = Math.hypot(end.x - start.x, end.y - start.y) < distanceOfDrag;
  if (isClick) return changeChoice(dialogue, node.title, choice, { next: null });
  const target = nodeAt(dialogue, end);
  if (target) return changeChoice(dialogue, node.title, choice, { next: target.title });
  // Where there is no node yet, one starts.
  const added = addNode(dialogue, Math.round(end.x), Math.round(end.y));
  return changeChoice(added.dialogue, node.title, choice, { next: added.title });
}
