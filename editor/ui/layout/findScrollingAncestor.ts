/**
 * Finds the nearest ancestor whose computed overflowY is auto or scroll, or null.
 */
export function findScrollingAncestor(element: Element): Element | null {
  let ancestor = element.parentElement;
  while (ancestor && !/auto|scroll/.test(getComputedStyle(ancestor).overflowY))
    ancestor = ancestor.parentElement;
  return ancestor;
}
