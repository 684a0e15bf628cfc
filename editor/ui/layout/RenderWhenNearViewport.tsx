import { type ReactNode, useEffect, useRef, useState } from 'react';
import { findScrollingAncestor } from './findScrollingAncestor';

interface RenderWhenNearViewportProps {
  placeholderHeight: number;
  children: ReactNode;
}

/** Mounts costly content once it is scrolled near the visible area, and then keeps it. */
export function RenderWhenNearViewport({ placeholderHeight, children }: RenderWhenNearViewportProps) {
  const placeholder = useRef<HTMLDivElement>(null);
  const [isShown, setIsShown] = useState(typeof IntersectionObserver === 'undefined');
  useEffect(() => {
    const element = placeholder.current;
    if (isShown || !element) return;
    const observer = new IntersectionObserver(
      (entries) => {
        // It may still report that the placeholder has gone.
        if (entries.some(({ isIntersecting }) => isIntersecting)) setIsShown(true);
      },
      { root: findScrollingAncestor(element), rootMargin: '400px 0px' },
    );
    observer.observe(element);
    return () => observer.disconnect();
  }, [isShown]);
  return isShown ? children : <div ref={placeholder} style={{ height: placeholderHeight }} />;
}
