/** DOM queries for other parts of the editor. The class names are Material UI's. */

/** On the root of a dialog behind which the scene canvas keeps drawing. */
export const allowRenderingInstancesClassName = 'allow-rendering-instances';

const dialogRoot = 'div[role="presentation"].MuiDialog-root';

export const isDialogOpen = (page: Document = document): boolean =>
  page.querySelector(`body > ${dialogRoot}`) !== null;

export const isBlockingDialogOpen = (): boolean =>
  document.querySelector(`body > ${dialogRoot}:not(.${allowRenderingInstancesClassName})`) !== null;

export const isDialogElement = (element: Element, { isVisible }: { isVisible?: boolean } = {}): boolean =>
  element.matches('div[role="presentation"]') && !(isVisible && element.hasAttribute('aria-hidden'));

/** Whether an event, given by its composed path, happened in a dialog above the caller. */
export function isPathInsideDialog(path: EventTarget[]): boolean {
  try {
    // From the end: the window, the document, the root element, its body, and the body's child.
    const bodyChild = path.at(-5);
    return bodyChild !== undefined && isDialogElement(bodyChild as Element, { isVisible: true });
  } catch (error) {
    let described = '[not serializable]';
    try {
      described = path.join(' > ');
    } catch {
      // The path can't be shown: the error below still can.
    }
    console.error(`An error occurred when determining if path ${described} leads to a dialog`, error);
    return false;
  }
}

export const isTextInputBase = (element: Element): boolean => element.classList.contains('MuiInputBase-root');
