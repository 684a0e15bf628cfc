/** How often each change is told: whoever misses an update learns of its changes from the next ones. */
export const repetitions = 3;

/** Finds what has changed among named values of plain data, since only that is sent. */
export class RecentChanges {
  private readonly known = new Map<string, { mark: unknown; toTell: number }>();

  /** Whether a plain value was told before. Most are, and need no other look. */
  readonly isKnown = (name: string, value: unknown): boolean => {
    const known = this.known.get(name);
    return known !== undefined && known.mark === value && known.toTell === 0;
  };
  /** Its value will be told, even if it is the one that was told last. */
  forget(name: string): void {
    this.known.delete(name);
  }
  /** Returns undefined when there is nothing to tell. `findState` returns what to compare instead of a value. */
  pick<Value>(
    values: Readonly<Record<string, Value>>,
    isWhole: boolean,
    findState?: (name: string) => unknown,
  ): Record<string, Value> | undefined {
    let changed: Record<string, Value> | undefined;
    for (const name in values) {
      const value = values[name]!;
      const state = findState?.(name) ?? value;
      const mark = typeof state === 'object' && state !== null ? JSON.stringify(state) : state;
      let known = this.known.get(name);
      if (!known || known.mark !== mark) {
        known = { mark, toTell: repetitions };
        this.known.set(name, known);
      }
      if (!isWhole && known.toTell === 0) continue;
      known.toTell = Math.max(0, known.toTell - 1);
      changed ??= {};
      changed[name] = value;
    }
    return changed;
  }
}
