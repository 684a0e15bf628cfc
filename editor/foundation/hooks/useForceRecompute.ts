import { useCallback, useState } from 'react';

/** Gives a token, and a function that changes it: values memoized on the token are then worked out again. */
export function useForceRecompute(): [token: object, forceRecompute: () => void] {
  const [token, setToken] = useState<object>({});
  return [token, useCallback(() => setToken({}), [])];
}
