/** Editors in the background stay in the page, hidden. */
export const isRendered = (element: Element): boolean =>
  element.checkVisibility({ visibilityProperty: true });

/** The first of these elements that is shown, in any of the windows. */
export function findRendered(selector: string, pages: readonly Document[] = [document]): Element | null {
  for (const page of pages)
    for (const element of page.querySelectorAll(selector)) if (isRendered(element)) return element;
  return null;
}
