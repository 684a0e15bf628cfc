/** What keys mean in fields, dialogs and lists, defined in one place. Those of an input method mean nothing there. */
import { type BrowserKey, isOfInputMethod } from '@runtime/pages/inputMethods';

interface KeyPress extends BrowserKey {
  key: string;
  shiftKey: boolean;
  ctrlKey: boolean;
  metaKey: boolean;
}

const isKey = (press: KeyPress, ...keys: string[]) => keys.includes(press.key) && !isOfInputMethod(press);

export const isCancelKey = (press: KeyPress) => isKey(press, 'Escape');
export const isValidateKey = (press: KeyPress) => isKey(press, 'Enter') && !press.shiftKey;
export const isShiftEnterKey = (press: KeyPress) => isKey(press, 'Enter') && press.shiftKey;
export const isActivateKey = (press: KeyPress) => isKey(press, 'Enter', ' ');
export const isCommandOrCtrlHeld = ({ metaKey, ctrlKey }: KeyPress) => metaKey || ctrlKey;
export const isSubmitKey = (press: KeyPress) => isKey(press, 'Enter') && isCommandOrCtrlHeld(press);
export const isFocusNextKey = (press: KeyPress) => isKey(press, 'Tab') && !press.shiftKey;
