/*
 * Draws the line between a side pane and the centre, and turns dragging and arrow keys into a
 * pixel width on the pane's element. Pointer down remembers where the drag began, moves feed the
 * distance into one shared resize function, and losing the pointer capture ends the drag. The
 * arrow keys go through the same function, so both ways obey the same limits and refresh the value
 * that screen readers announce.
 */
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { t } from '@foundation/i18n';
import { styled } from '@mui/material/styles';
import { type KeyboardEvent, type PointerEvent, useEffect, useRef } from 'react';
import type { SidePane } from './useSidePane';

/** The minimum width of each pane, in pixels. */
const minPaneWidth = 300;
const keyboardStep = 24;

const Separator = styled('div')({
  position: 'relative',
  zIndex: 1,
  flexShrink: 0,
  width: 1,
  backgroundColor: 'var(--theme-toolbar-separator-color)',
  cursor: 'col-resize',
  touchAction: 'none',
  pointerEvents: 'auto',
  // The hit area is wider than the line.
  '&::after': { content: '""', position: 'absolute', inset: '0 -4px' },
  '&::before': {
    content: '""',
    position: 'absolute',
    inset: '0 -1px',
    opacity: 0,
    backgroundColor: 'var(--theme-secondary-color)',
    transition: 'opacity 0.15s',
  },
  '&:hover::before, &:active::before, &:focus-visible::before': { opacity: 1 },
  '&:focus-visible': { outline: 'none' },
});

/** The splitter between a side pane and the centre. The width is written directly to the DOM, without re-rendering. */
export function PaneResizer({ pane: { side, paneRef } }: { pane: SidePane }) {
  // Null while no drag runs. Moves are then ignored, so hovering over the line doesn't resize the
  // pane.
  const drag = useRef<{ startX: number; startWidth: number } | null>(null);
  const separator = useRef<HTMLDivElement>(null);

  /** For screen readers: in percent of the window. */
  const updateValue = useStableCallback(() => {
    const pane = paneRef.current;
    // The `|| 1` avoids a division by zero when the parent is missing or has no width. A pane of
    // 300 in a parent of 1200 gives 25.
    const share = (pane?.offsetWidth ?? 0) / (pane?.parentElement?.clientWidth || 1);
    separator.current?.setAttribute('aria-valuenow', String(Math.round(share * 100)));
  });
  // The value isn't among the JSX attributes, so it has to be set once after mounting.
  useEffect(updateValue, [updateValue]);

  const resize = (width: number) => {
    const pane = paneRef.current;
    if (!pane) return;
    // Leaves 300 pixels of the parent: at a width of 1200 the pane stops at 900. Below 600 the
    // outer max holds the limit at 300, so the clamp's maximum can't fall under its minimum.
    const maxWidth = Math.max(minPaneWidth, (pane.parentElement?.clientWidth ?? 0) - minPaneWidth);
    pane.style.width = `${Math.min(Math.max(width, minPaneWidth), maxWidth)}px`;
    updateValue();
  };
  /** Towards the centre, the pane grows. */
  const growth = (movement: number) => (side === 'left' ? movement : -movement);

  return (
    <Separator
      ref={separator}
      role="separator"
      aria-orientation="vertical"
      aria-controls={side === 'left' ? 'pane-left pane-center' : 'pane-center pane-right'}
      aria-label={t('Resize')}
      tabIndex={0}
      onPointerDown={(event: PointerEvent<HTMLElement>) => {
        event.preventDefault();
        // With the capture, moves keep arriving here after the pointer has left the thin line.
        event.currentTarget.setPointerCapture(event.pointerId);
        drag.current = { startX: event.clientX, startWidth: paneRef.current?.offsetWidth ?? 0 };
      }}
      onPointerMove={({ clientX }: PointerEvent) => {
        // Counted from the start of the drag and not from the last move. After going past a limit
        // and back, the line is under the pointer again.
        if (drag.current) resize(drag.current.startWidth + growth(clientX - drag.current.startX));
      }}
      onLostPointerCapture={() => {
        drag.current = null;
      }}
      onKeyDown={({ key }: KeyboardEvent) => {
        // Other keys give undefined and do nothing. For the right pane, ArrowLeft gives -24, which
        // becomes a growth of 24.
        const movement = { ArrowLeft: -keyboardStep, ArrowRight: keyboardStep }[key];
        if (movement) resize((paneRef.current?.offsetWidth ?? 0) + growth(movement));
      }}
    />
  );
}
