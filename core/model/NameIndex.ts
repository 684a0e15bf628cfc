/** Counts the renames of one kind of items: an index built before the last one is stale. */
export class Namings {
  count = 0;
}

/** For this few items, or this few lookups after a change, a linear scan is faster. */
const worthAnIndex = 16;

/** A name index for lists that can have thousands of items. Call `forget` after replacing items. */
export class NameIndex<Item extends { readonly name: string }> {
  private byName: Map<string, Item> | undefined;
  private questions = 0;
  private knownNamings = -1;
  private knownLength = 0;

  constructor(
    private readonly items: readonly Item[],
    private readonly namings: Namings,
  ) {}

  forget(): void {
    this.knownNamings = -1;
  }

  find(name: string): Item | undefined {
    const { items } = this;
    const namings = this.namings.count;
    if (items.length <= worthAnIndex) return items.find((item) => item.name === name);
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
