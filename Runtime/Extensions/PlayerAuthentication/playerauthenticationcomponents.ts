/*
 * Shows a form over the game that asks the player for a name, and hands the answer back as a
 * promise.
 */
import { makeElement, makeOverlay } from '../internal/overlays';

const longestName = 30;

/** Asks for the name that others will see. Resolves with null when the player cancels. */
export function askForPlayerName(parent: HTMLElement): Promise<string | null> {
  return new Promise((resolve) => {
    const overlay = makeOverlay(parent, 'Choose a name');
    // Both ways out end here, so the overlay is gone before the caller continues.
    const close = (name: string | null) => {
      overlay.element.remove();
      resolve(name);
    };
    const field = makeElement('input', { placeholder: 'Name', maxLength: longestName });
    const form = makeElement('form', {
      onsubmit: (event: Event) => {
        // Submitting would otherwise load the page anew and end the game.
        event.preventDefault();
        // A name of spaces only counts as empty and keeps the form open.
        const name = field.value.trim();
        if (name) close(name);
        else field.focus();
      },
    });
    form.append(
      field,
      makeElement('button', { textContent: 'Play' }),
      makeElement('button', { textContent: 'Cancel', type: 'button', onclick: () => close(null) }),
    );
    overlay.content.append(form);
    field.focus();
  });
}
