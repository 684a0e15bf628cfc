import { isTextInputFocused } from '../preferences/shortcuts';

/** Who stops for longer, in milliseconds, has seen what happened. */
const typingPause = 1000;

const isTyping = ({ inputType }: InputEvent) => /^(insertText|insertComposition|delete)/.test(inputType);
/** Such as one that closes the field's tab. AltGr, which types letters, is Ctrl and Alt on Windows. */
const isCommand = ({ key, ctrlKey, altKey, metaKey }: KeyboardEvent) =>
  metaKey || (ctrlKey && !altKey && key !== 'Control');
/** The user is done with the field: what they press next is meant for whatever has the focus then. */
const isLeaving = (press: KeyboardEvent) => /^(Enter|Escape|Tab|Arrow)/.test(press.key) || isCommand(press);

/**
 * A field can go away while the user types into it, for instance when an agent changes what it edits. Drops the rest of
 * their text, which would be shortcuts elsewhere, until they pause or click.
 */
export function ignoreStrayTyping(area: Window): void {
  const page = area.document;
  /** Null once the user has clicked, or is done with it. */
  let field: Element | null = null;
  let typedAt = 0;
  const forgetField = () => {
    field = null;
  };
  const isStray = ({ timeStamp, ctrlKey, metaKey }: KeyboardEvent) =>
    field?.isConnected === false &&
    timeStamp - typedAt < typingPause &&
    !isTextInputFocused(page) &&
    !ctrlKey &&
    !metaKey;

  const capture = true;
  area.addEventListener('pointerdown', forgetField, { capture });
  area.addEventListener(
    'beforeinput',
    (input) => {
      if (isTyping(input)) [field, typedAt] = [page.activeElement, input.timeStamp];
    },
    { capture },
  );
  area.addEventListener(
    'keydown',
    (press) => {
      if (isStray(press)) {
        press.preventDefault();
        press.stopImmediatePropagation();
        typedAt = press.timeStamp;
      }
      if (isLeaving(press)) forgetField();
    },
    { capture },
  );
}
