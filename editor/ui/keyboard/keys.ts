/** What keys mean in fields, dialogs and lists, defined in one place. */
interface KeyPress {
  key: string;
  shiftKey: boolean;
  ctrlKey: boolean;
  metaKey: boolean;
}

export const isCancelKey = ({ key }: KeyPress) => key === 'Escape';
export const isValidateKey = ({ key, shiftKey }: KeyPress) => key === 'Enter' && !shiftKey;
export const isShiftEnterKey = ({ key, shiftKey }: KeyPress) => key === 'Enter' && shiftKey;
export const isActivateKey = ({ key }: KeyPress) => key === 'Enter' || key === ' ';
export const isCommandOrCtrlHeld = ({ metaKey, ctrlKey }: KeyPress) => metaKey || ctrlKey;
export const isSubmitKey = (press: KeyPress) => press.key === 'Enter' && isCommandOrCtrlHeld(press);
export const isFocusNextKey = ({ key, shiftKey }: KeyPress) => key === 'Tab' && !shiftKey;
