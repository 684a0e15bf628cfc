/** DOM queries for other parts of the editor. The class names are Material UI's. */

/** On the root of a dialog behind which the scene canvas keeps drawing. */
export const allowRenderingInstancesClassName = 'allow-rendering-instances';

const dialogRoot = 'div[role="presentation"].MuiDialog-root';

export const isDialogOpen = (page: Document = document): boolean =>
  page.querySelector(`body > ${dialogRoot}`) !== null;

export const isDialogElement = (element: Element, { isVisible }: { isVisible?: boolean } = {}): boolean =>
  element.matches('div[role="presentation"]') && !(isVisible && element.hasAttribute('aria-hidden'));

export const isTextInputBase = (element: Element): boolean => element.classList.contains('MuiInputBase-root');
