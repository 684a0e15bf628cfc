import { useReducer } from 'react';

/** Gives a function that draws the component again: for objects of the core library, which change in place. */
export function useForceUpdate(): () => void {
  const [, forceUpdate] = useReducer((count: number) => count + 1, 0);
  return forceUpdate;
}
