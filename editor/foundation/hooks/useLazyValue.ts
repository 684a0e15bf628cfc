import { type RefObject, useRef } from 'react';

/** A ref whose value is created once, on the first render. */
function useLazyRef<Value extends {}>(make: () => Value): RefObject<Value> {
  const reference = useRef<Value | null>(null);
  reference.current ??= make();
  return reference as RefObject<Value>;
}

/** A value that is created once, on the first render. */
export function useLazyValue<Value extends {}>(make: () => Value): Value {
  return useLazyRef(make).current;
}
