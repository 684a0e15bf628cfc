/** Counts all renames of indexed items: an index built before the last one is stale. */
let namings = 0;
export function noteNaming(): void {
  namings++;
}

/** For this few lookups after a change, a linear scan is faster. */
const worthAnIndex = 16;

/**
 * A name index for lists that can have thousands of items. Call `noteNaming` after a rename, and `forget` after
 * replacing items.
 */
export class NameIndex<Item extends { readonly name: string }> {
  private byName: Map<string, Item> | undefined;
  private questions = 0;
  private knownNamings = -1;
  private knownLength = 0;

  constructor(private readonly items: readonly Item[]) {}

  forget(): void {
    this.knownNamings = -1;
  }

  find(name: string): Item | undefined {
    const { items } = this;
    if (this.knownNamings !== namings || this.knownLength !== items.length) {
      this.knownNamings = namings;
      this.knownLength = items.length;
      this.questions = 0;
      this.byName = undefined;
    }
    if (this.byName) return this.byName.get(name);
    if (this.questions++ < worthAnIndex) return items.find((item) => item.name === name);
    // Backwards, so that the first of several with the same name stays.
    this.byName = new Map(items.toReversed().map((item) => [item.name, item]));
    return this.byName.get(name);
  }
}
