import { useReducer } from 'react';

/** Returns a function that re-renders the component: for core library objects, which are mutated in place. */
export function useForceUpdate(): () => void {
  const [, forceUpdate] = useReducer((count: number) => count + 1, 0);
  return forceUpdate;
}
