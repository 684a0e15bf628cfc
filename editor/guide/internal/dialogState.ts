/** What the guide reads of the open dialogs. They know nothing of it. */

export interface GuideDialogState {
  /**
   * Worked out from which elements are visible on the page, so it depends on the ids used by the
   * dialogs.
   */
  uiPhase:
    | 'none'
    | 'object-editor'
    | 'instruction-select'
    | 'object-instruction-select'
    | 'instruction-params';
  /**
   * Stays 'none' when neither word is found, and the walkthrough then doesn't say that the wrong
   * dialog is open.
   */
  dialogKind: 'none' | 'condition' | 'action';
  searchQuery: string;
}

/**
 * Handed out as it is when no dialog is open, so callers must not change it.
 */
export const noDialog: GuideDialogState = { uiPhase: 'none', dialogKind: 'none', searchQuery: '' };

export const guidedDialogs = '#instruction-editor-dialog, #object-editor-dialog';

/**
 * A missing element counts as not visible, and so does one that is mounted but not displayed, as
 * its box is 0 by 0.
 */
function isLargerThan(size: number, element: Element | null): boolean {
  const box = element?.getBoundingClientRect();
  return !!box && box.width > size && box.height > size;
}
const isElementVisibleForGuide = (id: string) => isLargerThan(30, document.getElementById(id));

const findInput = (selector: string) => document.querySelector<HTMLInputElement>(selector);
/**
 * Accepts the id on the input itself or on an element around it.
 */
const findMainSearch = () => findInput('#instruction-editor-dialog :is(input#search-bar, #search-bar input)');

/**
 * Falls back to the main search field if the list of object instructions has no input.
 */
export const findSearchInput = (uiPhase: GuideDialogState['uiPhase']): HTMLInputElement | null =>
  (uiPhase === 'object-instruction-select' && findInput('#object-instruction-selector input')) ||
  findMainSearch();

/**
 * The order decides when several parts are visible: the object editor wins over the instruction
 * dialog, and the parameters win over both selectors.
 */
export function readGuideDialogState(): GuideDialogState {
  if (isElementVisibleForGuide('object-editor-dialog')) return { ...noDialog, uiPhase: 'object-editor' };
  if (!isElementVisibleForGuide('instruction-editor-dialog')) return noDialog;
  const uiPhase = isElementVisibleForGuide('instruction-parameters-container')
    ? 'instruction-params'
    : isElementVisibleForGuide('object-instruction-selector')
      ? 'object-instruction-select'
      : 'instruction-select';
  const search = findSearchInput(uiPhase);
  const findKind = (text?: string | null) =>
    (['condition', 'action'] as const).find((kind) => text?.toLowerCase().includes(kind));
  // The placeholder of the main search is asked first, then the dialog's heading.
  const dialogKind =
    findKind((findMainSearch() ?? search)?.placeholder) ??
    findKind(document.querySelector('#instruction-editor-dialog :is(h2, h6)')?.textContent) ??
    'none';
  return { uiPhase, dialogKind, searchQuery: search?.value.trim() ?? '' };
}

/** The project manager's drawer is none: the guide points at it. */
export const isOtherDialogOpenForGuide = (): boolean =>
  [...document.querySelectorAll('[role="dialog"]:not(.MuiDrawer-paper)')].some(
    (dialog) =>
      isLargerThan(40, dialog) && !dialog.closest(guidedDialogs) && !dialog.querySelector(guidedDialogs),
  );
