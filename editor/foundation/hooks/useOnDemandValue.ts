import { useCallback, useEffect, useMemo, useState } from 'react';

/**
 * Gives a getter of a value that is fetched when it is first asked for, and again after the fetcher changed. The
 * getter answers at once: with null, or with the previous value, until the new one is there.
 */
export function useOnDemandValue<Value>(fetchValue: () => Promise<Value | null>): () => Value | null {
  /** The time for which a fetcher is used: an answer that comes later is dropped. */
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
          // The same answer draws nothing again: components ask while they draw, and null makes them ask once more.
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
