import { type ReactNode, useDeferredValue } from 'react';

interface RenderAfterPaintProps {
  /** Shown for about a frame. It keeps the room of the content. */
  placeholder?: ReactNode;
  children: ReactNode;
}

/**
 * Renders content that takes a while after what opened it is on the screen, such as a typed letter. What the user does
 * next interrupts it.
 */
export const RenderAfterPaint = ({ placeholder, children }: RenderAfterPaintProps): ReactNode =>
  useDeferredValue(true, false) ? children : placeholder;
