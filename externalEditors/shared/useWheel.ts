import { type RefObject, useEffect, useRef } from 'react';

/** A non-passive wheel listener: React's own can't keep the browser from zooming the page. */
export function useWheel(target: RefObject<HTMLElement | null>, onWheel: (event: WheelEvent) => void): void {
  const latest = useRef(onWheel);
  latest.current = onWheel;
  useEffect(() => {
    const element = target.current!;
    const call = (event: WheelEvent): void => latest.current(event);
    element.addEventListener('wheel', call, { passive: false });
    return () => element.removeEventListener('wheel', call);
  }, [target]);
}
