import { type RefObject, useEffect, useRef } from 'react';

/** Lets asynchronous code check whether its component is still mounted. */
export function useIsMounted(): RefObject<boolean> {
  const isMounted = useRef(false);
  // A part of the screen that loads may hide all of it for a moment, which would end a layout effect.
  useEffect(() => {
    isMounted.current = true;
    return () => {
      isMounted.current = false;
    };
  }, []);
  return isMounted;
}
