import { getWindowOf } from '@foundation/window/activeWindow';
import { useCallback, useState } from 'react';

export interface ElementSize {
  width: number;
  height: number;
}

/** Observes the size of an element: returns its ref, and the size once it is known. */
export function useElementSize(): [ref: (element: Element | null) => void, size: ElementSize | null] {
  const [size, setSize] = useState<ElementSize | null>(null);
  const ref = useCallback((element: Element | null) => {
    if (!element) return;
    // The observer reports after the first paint, without what depends on the size.
    const { clientWidth, clientHeight } = element;
    if (clientWidth > 0) setSize({ width: clientWidth, height: clientHeight });
    const observer = new (getWindowOf(element).ResizeObserver)(([entry]) => {
      if (!entry) return;
      const { width, height } = entry.contentRect;
      setSize((current) =>
        current?.width === width && current.height === height ? current : { width, height },
      );
    });
    observer.observe(element);
    return () => observer.disconnect();
  }, []);
  return [ref, size];
}
