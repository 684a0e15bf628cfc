/** In milliseconds. An update that gets lost is followed by others that still hold its changes. */
const repeatedFor = 150;

/** Finds what has changed among named values of plain data, since only that is sent. */
export class RecentChanges {
  private readonly known = new Map<string, { text: string; changedAt: number }>();

  /** Returns undefined when nothing has. */
  pick(
    values: Readonly<Record<string, unknown>>,
    now: number,
    isWhole: boolean,
  ): Record<string, unknown> | undefined {
    let changed: Record<string, unknown> | undefined;
    for (const [name, value] of Object.entries(values)) {
      const text = JSON.stringify(value);
      let known = this.known.get(name);
      if (known?.text !== text) {
        known = { text, changedAt: now };
        this.known.set(name, known);
      }
      if (!isWhole && now - known.changedAt > repeatedFor) continue;
      changed ??= {};
      changed[name] = value;
    }
    return changed;
  }
}
