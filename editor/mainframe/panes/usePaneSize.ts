import { getWindowSizeInfo, type WindowSizeInfo } from '@ui/window/useWindowSize';
import { type RefObject, useLayoutEffect, useRef, useState } from 'react';

/** What is in a pane fits its size, and not that of the window. Null until the pane was measured. */
export function usePaneSize(): {
  paneRef: RefObject<HTMLDivElement | null>;
  sizeInfo: WindowSizeInfo | null;
} {
  const paneRef = useRef<HTMLDivElement>(null);
  const [sizeInfo, setSizeInfo] = useState<WindowSizeInfo | null>(null);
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
