import { isRendered } from '@ui/pointing/findRendered';
import { UiThemeProvider } from '@ui/themes/UiThemeProvider';
import { PortalContainerContext } from '@ui/window/PortalContainerContext';
import { isDialogElement } from '@ui/window/pageElements';
import type { ReactNode } from 'react';
import { createPortal } from 'react-dom';

/**
 * Below dialogs and menus. What points into a dialog is in that dialog, where the keyboard reaches it, so another one
 * that opens covers both: the lesson never covers what it doesn't know.
 */
export const tutorialLayerZIndex = 1100;

const getInside = (layer: Element): HTMLElement =>
  layer.querySelector<HTMLElement>(':scope > .MuiDialog-container, :scope > .MuiPaper-root') ??
  (layer as HTMLElement);

/** The dialog that holds the element, else the page. Without an element, the dialog in front. */
export function findTutorialLayer(element: Element | null): HTMLElement {
  const { body } = element?.ownerDocument ?? document;
  const dialogs = [...body.children].filter(
    (child) => isDialogElement(child, { isVisible: true }) && isRendered(child),
  );
  const dialog = element
    ? dialogs.find((child) => child.contains(element))
    : dialogs.findLast((child) => child.querySelector('[role="dialog"]'));
  return dialog ? getInside(dialog) : body;
}

/** Shows a part of a lesson in whichever window and dialog it belongs to. */
export function TutorialLayer({ layer, children }: { layer: HTMLElement; children: ReactNode }) {
  const { body } = layer.ownerDocument;
  return createPortal(
    layer.ownerDocument === document ? (
      children
    ) : (
      <PortalContainerContext value={body}>
        <UiThemeProvider>{children}</UiThemeProvider>
      </PortalContainerContext>
    ),
    layer,
  );
}
