import { type RefObject, useLayoutEffect, useRef } from 'react';

/** A ref to the value of the latest render. */
export function useLatestRef<Value>(value: Value): RefObject<Value> {
  const reference = useRef(value);
  // Before the effects of this render, so that these see it.
  useLayoutEffect(() => {
    reference.current = value;
  }, [value]);
  return reference;
}
