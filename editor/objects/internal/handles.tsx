/** Positions that are dragged on the image or typed in a table: points and vertices. */

import { TextValueField } from '@editor/properties/valueFields';
import { roundToDecimals } from '@foundation/numbers';
import type { ImagePreviewOverlayProps } from '@ui/media/ImagePreview';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { type PointerEvent, type ReactNode, useContext, useRef, useState } from 'react';
import type { Position } from '../editors/sprite/internal/shapes/maskGeometry';

/**
 * Doubling, rounding and halving leaves steps of 0.5: 3.3 becomes 6.6, then 7, then 3.5.
 */
export const snapToHalfPixel = ({ x, y }: Position): Position => ({
  x: Math.round(x * 2) / 2,
  y: Math.round(y * 2) / 2,
});

export type Highlight = ReturnType<typeof useHighlight>;

/**
 * Keeps the positions themselves and not their indices. `PositionRow` compares them by identity,
 * so replacing a selected position with an equal copy loses its highlight.
 */
export function useHighlight() {
  const [selected, select] = useState<Position | null>(null);
  const [hovered, hover] = useState<Position | null>(null);
  return { selected, select, hovered, hover };
}

export interface Drag {
  /**
   * `Overlay` calls this detached from its object, so an implementation can't rely on `this`.
   */
  move(position: Position): void;
  end(): void;
}

interface OverlayProps {
  view: ImagePreviewOverlayProps;
  /** Positions are in pixels of the image. `handle` is the index of the pressed handle, if any. */
  startDrag(position: Position, handle: number | null): Drag | null;
  /**
   * Called for pointer moves only while no drag is going on.
   */
  onHover?(position: Position): void;
  children: ReactNode;
}

/**
 * Turns pointer events into drags. A press asks `startDrag` for a `Drag`, moves go to it, and
 * losing the pointer capture ends it. If `startDrag` returns null, nothing is captured and moves
 * still go to `onHover`.
 */
export function Overlay({ view, startDrag, onHover, children }: OverlayProps) {
  // A ref, because the next event must see the drag at once and nothing that is drawn depends on
  // it.
  const drag = useRef<Drag | null>(null);
  // Undoes the offset of the image first and its zoom second. With a `clientX` of 250, `left` 100,
  // an image offset of 50 and a zoom of 2, x is (250 - 100 - 50) / 2 = 50.
  const locate = ({ currentTarget, clientX, clientY }: PointerEvent) => {
    const { left, top } = currentTarget.getBoundingClientRect();
    return {
      x: (clientX - left - view.imageOffsetLeft) / view.imageZoomFactor,
      y: (clientY - top - view.imageOffsetTop) / view.imageZoomFactor,
    };
  };
  return (
    <svg
      aria-hidden
      width="100%"
      height="100%"
      pointerEvents={view.deactivateControls ? 'none' : undefined}
      onPointerDown={(event) => {
        // Only the main button starts a drag, and a second pointer can't replace one that is under
        // way.
        if (event.button !== 0 || drag.current) return;
        const handle = (event.target as SVGElement).dataset['handle'];
        // The index arrives as text, so handle 0 is "0", which counts as true and isn't mistaken
        // for no handle.
        drag.current = startDrag(locate(event), handle ? Number(handle) : null);
        // With the capture, moves keep arriving when the pointer leaves the overlay. The browser
        // also releases it when the pointer is lifted or cancelled, so the drag ends in either
        // case.
        if (drag.current) event.currentTarget.setPointerCapture(event.pointerId);
      }}
      onPointerMove={(event) => (drag.current?.move ?? onHover)?.(locate(event))}
      onLostPointerCapture={() => {
        drag.current?.end();
        drag.current = null;
      }}
    >
      <g transform={`translate(${view.imageOffsetLeft} ${view.imageOffsetTop})`}>{children}</g>
    </svg>
  );
}

interface HandleProps {
  /**
   * Without an index the handle is smaller, and pressing it gives `startDrag` null.
   */
  index?: number;
  position: Position;
  zoom: number;
  isSelected?: boolean;
  isHovered?: boolean;
  hasCross?: boolean;
}

/**
 * Only the position is multiplied by the zoom, so the circle keeps its size on screen. At a zoom
 * of 3, the position (10, 4) is drawn at (30, 12). Hovering takes precedence over the selection
 * color.
 */
export function Handle({ index, position, zoom, isSelected, isHovered, hasCross }: HandleProps) {
  const color = isSelected ? 'rgba(107,175,255,0.75)' : 'rgba(255,133,105,0.75)';
  return (
    <g transform={`translate(${position.x * zoom} ${position.y * zoom})`}>
      {hasCross && <path d="M-7 0H7M0-7V7" stroke="white" />}
      <circle
        data-draggable="true"
        data-handle={index}
        r={index === undefined ? 5 : 7}
        cursor="move"
        strokeWidth={2}
        stroke={isHovered ? 'white' : undefined}
        fill={isHovered ? 'rgba(0,0,0,0.75)' : color}
      />
    </g>
  );
}

interface PositionRowProps {
  /**
   * Also what the row hands to `highlight`, even when `fixedPosition` is shown in its place.
   */
  item: Position;
  /** Shown in place of the item's own position, which then can't be edited. */
  fixedPosition?: Position;
  highlight: Highlight;
  onChange(axis: 'x' | 'y', value: number): void;
  nameField?: ReactNode;
  button: ReactNode;
}

export function PositionRow({
  item,
  fixedPosition,
  highlight,
  onChange,
  nameField,
  button,
}: PositionRowProps) {
  const { listItem } = useContext(UiThemeContext);
  const backgroundColor = highlight.selected === item ? listItem.selectedBackgroundColor : undefined;
  return (
    <div
      style={{
        display: 'flex',
        alignItems: 'center',
        gap: 8,
        paddingInline: 4,
        borderRadius: 4,
        backgroundColor,
      }}
      onPointerEnter={() => highlight.hover(item)}
      onPointerLeave={() => highlight.hover(null)}
      onPointerDown={() => highlight.select(item)}
    >
      {nameField && <div style={{ flex: 1 }}>{nameField}</div>}
      {(['x', 'y'] as const).map((axis) => (
        <div
          key={axis}
          style={{ display: 'flex', flex: `${nameField ? 0 : 1} 0 80px`, alignItems: 'center', gap: 6 }}
        >
          {axis.toUpperCase()}
          <TextValueField
            aria-label={axis.toUpperCase()}
            type="number"
            margin="none"
            fullWidth
            step={0.5}
            disabled={!!fixedPosition}
            value={String(roundToDecimals((fixedPosition ?? item)[axis], 4))}
            onChange={(text) => {
              // Text that isn't a number yet, such as an empty field or a lone minus sign, gives
              // NaN and is not passed on.
              const value = Number.parseFloat(text);
              if (Number.isFinite(value)) onChange(axis, value);
            }}
          />
        </div>
      ))}
      <div style={{ flex: '0 0 32px' }}>{button}</div>
    </div>
  );
}
