import { useCallback, useEffect, useMemo, useState } from 'react';

/**
 * Returns a getter of a value that is fetched when it is first asked for, and again after the fetcher changed. The
 * getter is synchronous: it returns null, or the previous value, until the new one arrives.
 */
export function useOnDemandValue<Value>(fetchValue: () => Promise<Value | null>): () => Value | null {
  /** The lifetime of a fetcher: a result that arrives later is dropped. */
  const use = useMemo(() => ({ isFetching: false, isOver: false }), [fetchValue]);
  const [held, setHeld] = useState<{ value: Value | null; use: object | null }>({ value: null, use: null });
  useEffect(() => {
    use.isOver = false;
    return () => {
      use.isOver = true;
    };
  }, [use]);

  return useCallback(() => {
    const isMissing = held.value === null || held.use !== use;
    if (isMissing && !use.isFetching) {
      use.isFetching = true;
      fetchValue()
        .then((value) => {
          // An unchanged result must not re-render: components call the getter while rendering, and null makes them
          // fetch again.
          const isSame = value === held.value && use === held.use;
          if (!use.isOver && !isSame) setHeld({ value, use });
        })
        .catch((error) => console.error('Unable to fetch a value:', error))
        .finally(() => {
          use.isFetching = false;
        });
    }
    return held.value;
  }, [fetchValue, use, held]);
}
