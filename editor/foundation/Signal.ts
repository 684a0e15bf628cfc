/** One kind of event, with its listeners. */
export class Signal<Value = void> {
  readonly #listeners = new Set<(value: Value) => void>();

  subscribe = (listener: (value: Value) => void): (() => void) => {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  };

  /**
   * The copy fixes who is called: a listener added or removed during an event changes only the
   * next one.
   */
  emit(value: Value): void {
    for (const listener of [...this.#listeners]) listener(value);
  }
}
