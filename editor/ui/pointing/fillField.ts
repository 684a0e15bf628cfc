/** Replaces the text of a field as if the user had typed it, so that it is checked, saved and undone like that. */
export function fillField(field: HTMLInputElement | HTMLTextAreaElement, text: string): void {
  field.focus();
  field.select();
  field.ownerDocument.execCommand('insertText', false, text);
}
