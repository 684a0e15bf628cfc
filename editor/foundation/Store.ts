import { useSyncExternalStore } from 'react';
import { flushSync } from 'react-dom';

/** State that lives outside of the components: they hear of the parts that they select. */
export class Store<State extends object> {
  #state: State;
  readonly #listeners = new Set<() => void>();

  constructor(initialState: State) {
    this.#state = initialState;
  }

  getState = (): State => this.#state;

  /** Takes what changes, or a function that makes it from the latest state. */
  update = (changes: Partial<State> | ((state: State) => Partial<State>)): void => {
    this.#state = { ...this.#state, ...(typeof changes === 'function' ? changes(this.#state) : changes) };
    for (const listener of [...this.#listeners]) listener();
  };

  /**
   * Returns when the screen has followed: from then on no component holds what is gone from the state, and it can be
   * freed.
   */
  updateAndRender = (changes: Partial<State> | ((state: State) => Partial<State>)): void =>
    flushSync(() => this.update(changes));

  subscribe = (listener: () => void): (() => void) => {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  };
}

export const useStoreValue = <State extends object, Value>(
  store: Store<State>,
  select: (state: State) => Value,
): Value => useSyncExternalStore(store.subscribe, () => select(store.getState()));
