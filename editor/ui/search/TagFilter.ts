/** A filter of a catalogue. */
export interface SearchFilter<Item> {
  /** From 0, which leaves the item out, to 1. */
  getPertinence: (item: Item) => number;
  hasFilters: () => boolean;
}

export class TagFilter<Item extends { tags?: string[] }> implements SearchFilter<Item> {
  constructor(public tags: Set<string> = new Set()) {}

  getPertinence({ tags = [] }: Item): number {
    return this.tags.size === 0 || tags.some((tag) => this.tags.has(tag)) ? 1 : 0;
  }

  hasFilters(): boolean {
    return this.tags.size > 0;
  }
}
