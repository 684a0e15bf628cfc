import type { Turns } from './Turns';

/** How often each change is told: whoever misses an update learns of its changes from the next ones. */
export const repetitions = 3;

/** In characters. Longer values take turns. */
const longestShort = 10_000;

interface Known {
  /** What to compare with: the value itself, or its JSON. */
  mark: unknown;
  toTell: number;
}
const getLength = ({ mark }: Known) => (typeof mark === 'string' ? mark.length : 0);
const isLong = (known: Known) => getLength(known) > longestShort;
const isDue = (known: Known, turns: Turns) => !isLong(known) || turns.take(known, getLength(known));

/** Finds what has changed among named values of plain data, since only that is sent. */
export class RecentChanges {
  private readonly known = new Map<string, Known>();

  /** Whether a plain value was told before. Most are, and need no other look. */
  readonly isKnown = (name: string, value: unknown): boolean => {
    const known = this.known.get(name);
    return known !== undefined && known.mark === value && known.toTell === 0;
  };
  /** Whether to read a value for this message, which takes long for long ones. Without `turns`, all are due. */
  isDue(name: string, turns?: Turns): boolean {
    const known = turns && this.known.get(name);
    return !known || isDue(known, turns);
  }
  /** Its value will be told, even if it is the one that was told last. */
  repeat(name: string): void {
    const known = this.known.get(name);
    if (known) known.toTell = repetitions;
  }
  /** Somebody needs everything. What is short comes with the next whole message. */
  repeatLong(): void {
    for (const known of this.known.values()) if (isLong(known)) known.toTell = repetitions;
  }
  /**
   * Returns undefined when there is nothing to tell. With `turns`, long values are left out that aren't due. `findState`
   * returns what to compare instead of a value.
   */
  pick<Value>(
    values: Readonly<Record<string, Value>>,
    isWhole: boolean,
    turns?: Turns,
    findState?: (name: string) => unknown,
  ): Record<string, Value> | undefined {
    let changed: Record<string, Value> | undefined;
    for (const name in values) {
      let known = this.known.get(name);
      if (turns && known && !isDue(known, turns)) continue;
      const value = values[name]!;
      const state = findState?.(name) ?? value;
      const mark = typeof state === 'object' && state !== null ? JSON.stringify(state) : state;
      if (!known) {
        known = { mark, toTell: repetitions };
        this.known.set(name, known);
      } else if (known.mark !== mark) {
        known.mark = mark;
        known.toTell = repetitions;
      }
      if (!isWhole && known.toTell === 0) continue;
      known.toTell = Math.max(0, known.toTell - 1);
      changed ??= {};
      changed[name] = value;
    }
    return changed;
  }
}
