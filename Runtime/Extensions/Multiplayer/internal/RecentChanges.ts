/** In milliseconds. Players who miss an update learn of its changes from the next ones. */
const repeatedFor = 150;

/** Finds what has changed among named values of plain data, since only that is sent. */
export class RecentChanges {
  private readonly known = new Map<string, { mark: unknown; changedAt: number }>();

  /** Returns undefined when nothing has. */
  pick(
    values: Readonly<Record<string, unknown>>,
    now: number,
    isWhole: boolean,
  ): Record<string, unknown> | undefined {
    let changed: Record<string, unknown> | undefined;
    for (const [name, value] of Object.entries(values)) {
      const mark = typeof value === 'object' ? JSON.stringify(value) : value;
      let known = this.known.get(name);
      if (!known || known.mark !== mark) {
        known = { mark, changedAt: now };
        this.known.set(name, known);
      }
      if (!isWhole && now - known.changedAt > repeatedFor) continue;
      changed ??= {};
      changed[name] = value;
    }
    return changed;
  }
}
