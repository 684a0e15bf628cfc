import { startTransition, useEffect, useState, useSyncExternalStore } from 'react';
import { flushSync } from 'react-dom';
import { useLatestRef } from './hooks/useLatestRef';

/** State kept outside of components, which subscribe to the parts that they select. */
export class Store<State extends object> {
  #state: State;
  readonly #listeners = new Set<() => void>();

  constructor(initialState: State) {
    this.#state = initialState;
  }

  getState = (): State => this.#state;

  /** Takes a partial state, or a function that computes it from the latest state. */
  update = (changes: Partial<State> | ((state: State) => Partial<State>)): void => {
    this.#state = { ...this.#state, ...(typeof changes === 'function' ? changes(this.#state) : changes) };
    for (const listener of [...this.#listeners]) listener();
  };

  /**
   * Returns once React has rendered the update: no component then holds what was removed from the state, so it can be
   * freed.
   */
  updateAndRender = (changes: Partial<State> | ((state: State) => Partial<State>)): void =>
    flushSync(() => this.update(changes));

  subscribe = (listener: () => void): (() => void) => {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  };

  /** Resolves as soon as the state meets the condition. */
  waitFor = (condition: (state: State) => boolean): Promise<void> =>
    new Promise((resolve) => {
      const check = () => {
        if (!condition(this.#state)) return;
        unsubscribe();
        resolve();
      };
      const unsubscribe = this.subscribe(check);
      check();
    });
}

export const useStoreValue = <State extends object, Value>(
  store: Store<State>,
  select: (state: State) => Value,
): Value => useSyncExternalStore(store.subscribe, () => select(store.getState()));

/**
 * Like `useStoreValue`, but late while the user types, for the sake of the next key. With `useDeferredValue`, the
 * component would render twice: at once with the old value, too.
 */
export function useLateStoreValue<State extends object, Value>(
  store: Store<State>,
  select: (state: State) => Value,
): Value {
  const [value, setValue] = useState(() => select(store.getState()));
  const latestSelect = useLatestRef(select);
  useEffect(() => {
    const read = () => startTransition(() => setValue(() => latestSelect.current(store.getState())));
    read();
    return store.subscribe(read);
  }, [store, latestSelect]);
  return value;
}
