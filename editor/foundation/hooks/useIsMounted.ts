import { type RefObject, useLayoutEffect, useRef } from 'react';

/** Tells code that waited for something whether its component is still there. */
export function useIsMounted(): RefObject<boolean> {
  const isMounted = useRef(false);
  useLayoutEffect(() => {
    isMounted.current = true;
    return () => {
      isMounted.current = false;
    };
  }, []);
  return isMounted;
}
