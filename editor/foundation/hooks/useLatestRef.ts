import { type RefObject, useLayoutEffect, useRef } from 'react';

/** A reference to the value of the last render. */
export function useLatestRef<Value>(value: Value): RefObject<Value> {
  const reference = useRef(value);
  // Before the effects of this render, so that these see it.
  useLayoutEffect(() => {
    reference.current = value;
  }, [value]);
  return reference;
}
