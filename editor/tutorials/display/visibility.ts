/** How much of an element the user sees. */

export interface Box {
  top: number;
  left: number;
  bottom: number;
  right: number;
}

export type Direction = 'left' | 'right' | 'top' | 'bottom';

const widthOf = ({ left, right }: Box): number => Math.max(0, right - left);
const heightOf = ({ top, bottom }: Box): number => Math.max(0, bottom - top);

const visibleShare = 0.8;

/** Where an element lies that its container hides, at least mostly. Null when it can be seen. */
export function getHiddenDirection(element: Box, container: Box): Direction | null {
  const seen = {
    top: Math.max(element.top, container.top),
    left: Math.max(element.left, container.left),
    bottom: Math.min(element.bottom, container.bottom),
    right: Math.min(element.right, container.right),
  };
  // What is larger than its container can't be seen as a whole.
  const mostWidth = Math.min(widthOf(element), widthOf(container));
  const mostHeight = Math.min(heightOf(element), heightOf(container));
  if (widthOf(seen) * heightOf(seen) >= visibleShare * mostWidth * mostHeight) return null;
  if (element.left < container.left) return 'left';
  if (element.right > container.right) return 'right';
  if (element.top < container.top) return 'top';
  return element.bottom > container.bottom ? 'bottom' : null;
}

export interface HiddenPlace {
  direction: Direction;
  /** What has to be scrolled. */
  container: Box;
}

/** Finds the innermost container that hides the element. */
export function findHiddenPlace(element: Element): HiddenPlace | null {
  const page = element.ownerDocument;
  const view = page.defaultView ?? window;
  const box = element.getBoundingClientRect();
  for (let parent = element.parentElement; parent; parent = parent.parentElement) {
    if (!/auto|scroll/.test(view.getComputedStyle(parent).overflow)) continue;
    const container = parent.getBoundingClientRect();
    const direction = getHiddenDirection(box, container);
    if (direction) return { direction, container };
  }
  const window_ = { top: 0, left: 0, bottom: view.innerHeight, right: view.innerWidth };
  const direction = getHiddenDirection(box, window_);
  return direction && { direction, container: window_ };
}
