/** Where the halo and the callout go. In pixels of the viewport. */

import { clamp } from '@foundation/numbers';
import { getPageWidth } from '@foundation/window/pageWidth';
import { isRendered } from '@ui/pointing/findRendered';
import { getHaloRect, type HaloRect } from '@ui/pointing/Halo';
import type { GuideTargetQuery } from './GuideStep';

/**
 * Touching the viewport is enough; the box needn't lie wholly inside. A row scrolled out so that
 * its bottom is at 0 fails, while one with a single pixel showing passes.
 */
const isRectUsableForGuide = ({ width, height, top, left, bottom, right }: DOMRect) =>
  width >= 10 && height >= 10 && bottom > 0 && right > 0 && top < innerHeight && left < getPageWidth();

const findHaloRect = (element: Element): HaloRect | null =>
  isRectUsableForGuide(element.getBoundingClientRect()) && isRendered(element) ? getHaloRect(element) : null;

/**
 * As span and div are included, one label often matches several times, once for each wrapper
 * around it. The score in findByText sorts these out.
 */
const candidates = '[role="row"], [role="treeitem"], [role="tab"], button, li, span, div';

/** Prefers the whole row around the text, and low, wide rows. One that reads exactly so comes first. */
function findByText(
  container: Element,
  { text, exact, maxHeight = 68 }: Extract<GuideTargetQuery, { text: string }>,
): Element[] {
  const wanted = text.toLowerCase();
  // The default height limit of 68 keeps out large wrappers, whose text contains the wanted words
  // too.
  const fits = (element: Element, minWidth: number) => {
    const box = element.getBoundingClientRect();
    return isRectUsableForGuide(box) && box.height <= maxHeight && box.width >= minWidth;
  };
  const found = [...container.querySelectorAll(candidates)].flatMap((candidate) => {
    const own = candidate.textContent.trim().toLowerCase();
    if (!(exact ? own === wanted : own.includes(wanted)) || !fits(candidate, 28)) return [];
    // Climbs towards the container and keeps the outermost ancestor that is at least 140 wide and
    // low enough. A button ends the climb at once.
    let row: Element | null = null;
    // A button is what one clicks, even in a wide bar.
    for (let each = candidate; each !== container && !row?.matches('button'); each = each.parentElement!)
      if (each.matches('button') || fits(each, 140)) row = each;
    // The lowest score wins. A row 32 high and 240 wide gets 3200 - 240 = 2960, and one 40 high
    // gets 3760. A match without a row starts at 100,000, and text that merely contains the words
    // gets a million more.
    const { width, height } = (row ?? candidate).getBoundingClientRect();
    const score = row ? 100 * height - Math.min(300, width) : 100_000 + width * height;
    return [{ element: row ?? candidate, score: own === wanted ? score : score + 1e6 }];
  });
  return found.sort((a, b) => a.score - b.score).map(({ element }) => element);
}

function findElements(query: GuideTargetQuery): Element[] {
  if (typeof query === 'string') return [...document.querySelectorAll(query)];
  if ('within' in query)
    return [...document.querySelectorAll(query.within)].flatMap((each) => findByText(each, query));
  // The inner query is a plain selector, so this calls itself once and gets a new array in
  // document order, which can be reversed in place.
  const all = findElements(query.selector);
  return query.preferLast ? all.reverse() : all;
}

/** With `within`, what lies behind that dialog is no target. */
export function resolveGuideTarget(queries: readonly GuideTargetQuery[], within?: string): HaloRect | null {
  // Queries are listed by preference: each element of the first is tried before the second query
  // is looked at.
  for (const query of queries)
    for (const element of findElements(query)) {
      const rect = (!within || element.closest(within)) && findHaloRect(element);
      if (rect) return rect;
    }
  return null;
}

export type CalloutSide = 'below' | 'above' | 'left' | 'right';

/**
 * Stands in for the callout's height, which isn't measured here. The callout is placed above or
 * beside the target on this estimate.
 */
const assumedHeight = 88;
const gap = 14;

/**
 * For a target at left 1000, top 300, 200 by 100, in a view of 1280 by 720: the width is 316, the
 * target starts right of 0.58 * 1280 = 742.4 and there is room, so the side is 'left', with left =
 * 1000 - 316 - 14 = 670 and top = 300 + (100 - 88) / 2 = 306.
 */
export function placeGuideCallout(target: HaloRect, viewWidth: number, viewHeight: number) {
  // Leaves 12px on both sides of a narrow view: 320 gives 296.
  const width = Math.min(316, viewWidth - 24);
  const [right, bottom] = [target.left + target.width, target.top + target.height];
  const fitsBelow = viewHeight - bottom >= 166;
  const fitsLeft = target.left >= width + 22;
  const fitsRight = viewWidth - right >= width + 22;
  // The first rule that holds wins. The first three go by where the target lies, so that the
  // callout opens towards the middle; the other three take whatever side has room.
  const rules: [boolean, CalloutSide][] = [
    [target.top < 95 && fitsBelow, 'below'],
    [target.left > 0.58 * viewWidth && fitsLeft, 'left'],
    [right < 0.45 * viewWidth && fitsRight, 'right'],
    [fitsBelow, 'below'],
    [fitsLeft, 'left'],
    [fitsRight, 'right'],
  ];
  // Above is the last resort and isn't checked for room. Its top stops at 12, so the callout may
  // then cover part of the target.
  const side = rules.find(([holds]) => holds)?.[1] ?? 'above';
  const centeredLeft = clamp(target.left + (target.width - width) / 2, 12, viewWidth - width - 12);
  const centeredTop = clamp(
    target.top + (target.height - assumedHeight) / 2,
    12,
    viewHeight - assumedHeight - 64,
  );
  const places = {
    below: { left: centeredLeft, top: bottom + gap },
    above: { left: centeredLeft, top: Math.max(12, target.top - assumedHeight - gap) },
    left: { left: Math.max(12, target.left - width - gap), top: centeredTop },
    right: { left: Math.min(viewWidth - width - 12, right + gap), top: centeredTop },
  };
  return { side, width, ...places[side] };
}
