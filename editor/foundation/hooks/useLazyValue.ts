import { type RefObject, useRef } from 'react';

/** A reference to a value that is made once, on the first render. */
export function useLazyRef<Value extends {}>(make: () => Value): RefObject<Value> {
  const reference = useRef<Value | null>(null);
  reference.current ??= make();
  return reference as RefObject<Value>;
}

/** A value that is made once, on the first render. */
export function useLazyValue<Value extends {}>(make: () => Value): Value {
  return useLazyRef(make).current;
}
