/** Counts the renames of one kind of items: an index built before the last one is stale. */
export class Namings {
  count = 0;
}

/** For this few items, or this few lookups after a change, a linear scan is faster. */
const worthAnIndex = 16;

/** A name index for lists that can have thousands of items. Call `forget` after replacing items. */
