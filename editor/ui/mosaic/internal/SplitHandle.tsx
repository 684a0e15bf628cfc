/*
 * Turns pointer and arrow key input on the line of one split into a new percentage for its first
 * side. The handle stores only whether it is being dragged: the percentage comes in with `split`,
 * changes go out through `onResize`, and `onRelease` marks the end of a gesture. It must be a
 * direct child of the element that `box` is a percentage of, since it measures its parent.
 */
import { t } from '@foundation/i18n';
import { type KeyboardEvent, type PointerEvent, useState } from 'react';
import type { PlacedSplit } from './layout';

interface SplitHandleProps {
  split: PlacedSplit;
  onResize: (split: PlacedSplit, percentage: number) => void;
  onRelease: () => void;
}

/** The minimum size of a pane, in pixels. */
const minPaneSize = 40;
const keyStep = 2;

/** The line between two panes, which moves with the pointer and with the arrow keys. */
export function SplitHandle({ split, onResize, onRelease }: SplitHandleProps) {
  const { direction, percentage, box } = split;
  const [isResizing, setIsResizing] = useState(false);
  const isRow = direction === 'row';

  const onPointerMove = (event: PointerEvent<HTMLElement>) => {
    const layout = event.currentTarget.parentElement;
    if (!isResizing || !layout) return;
    const bounds = layout.getBoundingClientRect();
    // With a layout 1000 px wide and a box at left 20, width 80, the size is 800 and the start 200
    // px in; a pointer at 600 px gives 50%. The fallback of 1 avoids dividing by zero.
    const size = (isRow ? bounds.width * box.width : bounds.height * box.height) / 100 || 1;
    const start = isRow
      ? bounds.left + (bounds.width * box.left) / 100
      : bounds.top + (bounds.height * box.top) / 100;
    const position = (isRow ? event.clientX : event.clientY) - start;
    // Below 80 px both limits meet in the middle, which gives 50%.
    const limit = Math.min(minPaneSize, size / 2);
    onResize(split, (Math.min(size - limit, Math.max(limit, position)) / size) * 100);
  };
  const release = () => {
    if (!isResizing) return;
    setIsResizing(false);
    onRelease();
  };
  const onKeyDown = (event: KeyboardEvent) => {
    const steps = { ArrowLeft: -1, ArrowUp: -1, ArrowRight: 1, ArrowDown: 1 }[event.key];
    if (!steps) return;
    event.preventDefault();
    onResize(split, Math.min(95, Math.max(5, percentage + steps * keyStep)));
    onRelease();
  };

  const place = isRow
    ? { left: `${box.left + (box.width * percentage) / 100}%`, top: `${box.top}%`, height: `${box.height}%` }
    : { top: `${box.top + (box.height * percentage) / 100}%`, left: `${box.left}%`, width: `${box.width}%` };
  return (
    <div
      role="separator"
      tabIndex={0}
      aria-label={t('Resize the panels')}
      aria-orientation={isRow ? 'vertical' : 'horizontal'}
      aria-valuenow={Math.round(percentage)}
      className={`mosaic-split ${direction}${isResizing ? ' resizing' : ''}`}
      style={place}
      onPointerDown={(event) => {
        // Keeps moves coming to this thin line when the pointer leaves it.
        event.currentTarget.setPointerCapture(event.pointerId);
        setIsResizing(true);
      }}
      onPointerMove={onPointerMove}
      onPointerUp={release}
      onPointerCancel={release}
      onKeyDown={onKeyDown}
    />
  );
}
