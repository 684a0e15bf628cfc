import { useCallback, useEffect, useMemo, useRef, useState } from 'react';

/**
 * Gives a getter of a value that is fetched when it is first asked for, and again after the fetcher changed. The
 * getter answers at once: with null, or with the previous value, until the new one is there.
 */
export function useOnDemandValue<Value>(fetchValue: () => Promise<Value | null>): () => Value | null {
  const generation = useMemo(() => ({}), [fetchValue]);
  const [held, setHeld] = useState<{ value: Value | null; generation: object | null }>({
    value: null,
    generation: null,
  });
  const fetching = useRef(new Set<object>());
  const current = useRef<object | null>(null);
  useEffect(() => {
    current.current = generation;
    return () => {
      current.current = null;
    };
  }, [generation]);

  return useCallback(() => {
    const isMissing = held.value === null || held.generation !== generation;
    if (isMissing && !fetching.current.has(generation)) {
      fetching.current.add(generation);
      fetchValue()
        .then((value) => {
          if (current.current === generation) setHeld({ value, generation });
        })
        .catch((error) => console.error('Unable to fetch a value:', error))
        .finally(() => fetching.current.delete(generation));
    }
    return held.value;
  }, [fetchValue, generation, held]);
}
