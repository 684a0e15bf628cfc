/** Sticky rows: the ancestors that stay at the top of a scrolled tree. */

export interface StuckRow {
  index: number;
  /** From the top of the view. */
  top: number;
  height: number;
}

export const maxStickyAncestorRows = 7;
/** The part of the view that sticky rows may take. */
const maxHeightPart = 0.4;

type FlattenedData = ReadonlyArray<{ depth: number }>;

/** For each row the index of its parent, or -1. */
export function computeParentIndexes(flattenedData: FlattenedData): number[] {
  const ancestors: number[] = [];
  return flattenedData.map(({ depth }, index) => {
    while (ancestors.length > 0 && flattenedData[ancestors.at(-1)!]!.depth >= depth) ancestors.pop();
    const parent = ancestors.at(-1) ?? -1;
    ancestors.push(index);
    return parent;
  });
}

/** A row and its ancestors, from the top level down. */
function getChain(parentIndexes: number[], index: number): number[] {
  const chain: number[] = [];
  for (let current = index; current >= 0; current = parentIndexes[current]!) chain.unshift(current);
  return chain;
}

interface StickyRowsInput {
  flattenedData: FlattenedData;
  parentIndexes: number[];
  scrollOffset: number;
  listHeight: number;
  maxCount: number;
  getRowTop: (index: number) => number;
  getRowHeight: (index: number) => number;
  getRowIndexAt: (offset: number) => number;
}

export function computeStickyRows(input: StickyRowsInput): StuckRow[] {
  const { flattenedData, parentIndexes, scrollOffset, getRowTop, getRowHeight, getRowIndexAt } = input;
  if (scrollOffset <= 0) return [];
  const isInside = (index: number, ancestor: number) => {
    const row = flattenedData[index];
    return row !== undefined && row.depth > flattenedData[ancestor]!.depth;
  };

  const stuck: StuckRow[] = [];
  let stuckHeight = 0;
  while (stuck.length < input.maxCount) {
    const probe = scrollOffset + stuckHeight;
    const probed = getRowIndexAt(probe);
    if (!flattenedData[probed]) break;
    const chain = getChain(parentIndexes, probed);
    const last = stuck.at(-1);
    const lastPlace = last ? chain.indexOf(last.index) : -1;
    const candidate = last && lastPlace < 0 ? undefined : chain[lastPlace + 1];
    if (candidate === undefined) break;
    // The probed row itself only sticks over rows of its own, and once it has left its place.
    if (candidate === probed && (!isInside(probed + 1, probed) || getRowTop(probed) === probe)) break;
    const height = getRowHeight(candidate);
    if (stuckHeight + height > maxHeightPart * input.listHeight) break;
    stuck.push({ index: candidate, top: stuckHeight, height });
    stuckHeight += height;
  }

  const last = stuck.at(-1);
  if (last) {
    let lastInside = last.index;
    while (isInside(lastInside + 1, last.index)) lastInside++;
    // It leaves with the end of its content.
    const bottom = getRowTop(lastInside) + getRowHeight(lastInside) - scrollOffset;
    if (last.top + last.height > bottom && last.top <= bottom) last.top = bottom - last.height;
  }
  return stuck;
}

export const areStickyRowsEqual = (a: StuckRow[], b: StuckRow[]): boolean =>
  a.length === b.length &&
  a.every((row, place) => {
    const other = b[place]!;
    return row.index === other.index && row.top === other.top && row.height === other.height;
  });

interface StickyRowsHeightInput {
  parentIndexes: number[];
  index: number;
  maxCount: number;
  listHeight: number;
  getRowHeight: (index: number) => number;
}

/** The height of a row's ancestors when they stick above it. */
export function getStickyRowsHeight(input: StickyRowsHeightInput): number {
  const ancestors = getChain(input.parentIndexes, input.index).slice(0, -1);
  let sum = 0;
  for (const ancestor of ancestors.slice(0, input.maxCount)) {
    const height = input.getRowHeight(ancestor);
    if (sum + height > maxHeightPart * input.listHeight) break;
    sum += height;
  }
  return sum;
}

/** The background of sticky rows, so that the rows under them don't show through. */
export function findOpaqueBackgroundColor(element: Element): string | null {
  for (let current: Element | null = element; current; current = current.parentElement) {
    const { backgroundColor } = getComputedStyle(current);
    if (backgroundColor && backgroundColor !== 'transparent' && backgroundColor !== 'rgba(0, 0, 0, 0)')
      return backgroundColor;
  }
  return null;
}
