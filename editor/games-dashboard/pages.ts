/** A list that is empty has one page, too. */
export const countPages = (items: readonly unknown[], pageLength: number): number =>
  Math.max(1, Math.ceil(items.length / pageLength));

/** Pages are counted from 1. */
export const getPage = <Item>(items: readonly Item[], page: number, pageLength: number): Item[] =>
  items.slice((page - 1) * pageLength, page * pageLength);
