/*
 * Draws a circle that grows from where a finger went down. When mounted, it measures its box once
 * and derives the circle's place and size; CSS does the rest. Without a known touch position it
 * draws nothing.
 */
import { keyframes, styled } from '@mui/material/styles';
import { useLayoutEffect, useRef, useState } from 'react';
import { getTouchStartPosition, longTouchMenuDelay, touchHoldDelay } from '../dragAndDrop/touchDrag';

const animationDelay = 250;
/**
 * What is left of the long press after the hold and the pause above, so that a circle mounted when
 * the hold delay has passed is full just as the whole delay ends.
 */
const animationDuration = longTouchMenuDelay - touchHoldDelay - animationDelay;

const grow = keyframes({
  from: { transform: 'translate(-50%, -50%) scale(0)', opacity: 0.35 },
  to: { transform: 'translate(-50%, -50%) scale(1)', opacity: 0.15 },
});

const Container = styled('div')({
  position: 'absolute',
  inset: 0,
  overflow: 'hidden',
  pointerEvents: 'none',
  '& > .ripple': {
    position: 'absolute',
    borderRadius: '50%',
    backgroundColor: 'var(--theme-secondary-color)',
    transform: 'translate(-50%, -50%) scale(0)',
    animation: `${grow} ${animationDuration}ms ${animationDelay}ms ease-in both`,
  },
});

/** Spreads from the finger over its parent, and fills it when the long press opens the context menu. */
export function HoldForMenuProgress() {
  const container = useRef<HTMLDivElement>(null);
  const [circle, setCircle] = useState<{ left: number; top: number; diameter: number } | null>(null);

  // A layout effect, so the circle is in place before the browser first paints.
  useLayoutEffect(() => {
    const start = getTouchStartPosition();
    if (!container.current || !start) return;
    const box = container.current.getBoundingClientRect();
    const left = start.x - box.left;
    const top = start.y - box.top;
    // The distance to the farthest corner, as a circle with this radius covers the whole box. In a
    // box of 100 by 80 touched at (20, 20), the larger sides are 80 and 60, so the radius is 100
    // and the diameter 200.
    const farthest = Math.hypot(Math.max(left, box.width - left), Math.max(top, box.height - top));
    setCircle({ left, top, diameter: 2 * farthest });
  }, []);

  return (
    <Container ref={container}>
      {circle && (
        <div
          className="ripple"
          style={{ left: circle.left, top: circle.top, width: circle.diameter, height: circle.diameter }}
        />
      )}
    </Container>
  );
}
