import { getWindowSizeInfo, useWindowSize, type WindowSizeInfo } from '@ui/window/useWindowSize';
import { type RefObject, useLayoutEffect, useRef, useState } from 'react';

/**
 * What is in a pane fits its size, and not that of the window. Null until the pane was measured, unless it fills the
 * window: the first screen needs no layout then before its content is rendered.
 */
export function usePaneSize(fillsWindow: boolean): {
  paneRef: RefObject<HTMLDivElement | null>;
  sizeInfo: WindowSizeInfo | null;
} {
  const paneRef = useRef<HTMLDivElement>(null);
  const windowSizeInfo = useWindowSize();
  const [sizeInfo, setSizeInfo] = useState<WindowSizeInfo | null>(fillsWindow ? windowSizeInfo : null);
  useLayoutEffect(() => {
    const pane = paneRef.current;
    if (!pane) return;
    // There is one object per size class, so most resizes don't re-render.
    const measure = () => setSizeInfo(getWindowSizeInfo(pane.clientWidth, pane.clientHeight));
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(pane);
    return () => observer.disconnect();
  }, []);
  return { paneRef, sizeInfo };
}
