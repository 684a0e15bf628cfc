import { useCallback, useState } from 'react';

/** Returns a token, and a function that changes it: values memoized on the token are then recomputed. */
export function useForceRecompute(): [token: object, forceRecompute: () => void] {
  const [token, setToken] = useState<object>({});
  return [token, useCallback(() => setToken({}), [])];
}
