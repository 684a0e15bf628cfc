import { type DependencyList, useCallback, useEffect, useMemo, useState } from 'react';

export interface Loaded<Value> {
  /** Undefined until it is there. */
  value: Value | undefined;
  /** Why the last attempt has failed. */
  error: unknown;
  /** Starts anew: until the answer comes, there is neither a value nor an error. */
  retry(): void;
  /** Loads it again, and keeps what there is until then. Resolves with the new value, if there is one. */
  refresh(): Promise<Value | undefined>;
}

/**
 * Loads what a screen shows, and starts anew when a dependency has changed. An answer that comes too late is dropped: after
 * such a change, after a newer request, or when nothing shows it any more; the signal then tells. `load` resolves with null
 * when there is nothing to load.
 */
export function useLoaded<Value>(
  load: (signal: AbortSignal) => Promise<Value | null>,
  dependencies: DependencyList,
): Loaded<Value> {
  const [attempt, setAttempt] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: callers list them, and biome.json has them checked
  const loadThese = useCallback(load, dependencies);
  const request = useMemo(
    () => ({ attempt, load: loadThese, end: new AbortController(), isWanted: false }),
    [attempt, loadThese],
  );
  const [outcome, setOutcome] = useState<{ request: object; value?: Value; error?: unknown }>();

  const refresh = useCallback(async (): Promise<Value | undefined> => {
    request.end.abort();
    if (!request.isWanted) return undefined;
    request.end = new AbortController();
    const { signal } = request.end;
    try {
      const value = (await request.load(signal)) ?? undefined;
      if (signal.aborted) return undefined;
      setOutcome({ request, value });
      return value;
    } catch (error) {
      if (!signal.aborted) {
        console.warn('Unable to load a part of the screen:', error);
        setOutcome((former) => ({ ...(former?.request === request && former), request, error }));
      }
      return undefined;
    }
  }, [request]);
  useEffect(() => {
    request.isWanted = true;
    void refresh();
    return () => {
      request.isWanted = false;
      request.end.abort();
    };
  }, [request, refresh]);

  const retry = useCallback(() => setAttempt((count) => count + 1), []);
  // What was loaded for something else isn't shown for a moment either.
  const { value, error } = outcome?.request === request ? outcome : {};
  return { value, error, retry, refresh };
}
