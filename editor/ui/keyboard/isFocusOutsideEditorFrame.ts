/** True while a dialog, a menu or a popover has the focus: shortcuts of the editor leave its keys alone. */
export function isFocusOutsideEditorFrame(targetDocument: Document = document): boolean {
  const { activeElement, body } = targetDocument;
  if (!activeElement || activeElement === body) return false;
  const frame =
    targetDocument.querySelector('div.main-frame') ?? targetDocument.querySelector('div.popped-out-frame');
  // A colour chooser is beside its swatch in the page.
  return !frame?.contains(activeElement) || activeElement.closest('[popover]') !== null;
}
