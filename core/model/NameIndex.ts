/** How often anything that an index finds has got a name: what was true before may not be any more. */
let namings = 0;
export function noteNaming(): void {
  namings++;
}

/** For so few questions after a change, it is quicker to go through the list. */
const worthAnIndex = 16;

/**
 * Finds things by name in a list that can have thousands. Whoever names them says so with `noteNaming`, and whoever
 * puts others in their place calls `forget`.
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
