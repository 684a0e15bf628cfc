/** A key of the keyboard, as events and properties name it. */
export interface Key {
  /**
   * Different for each entry of `keys`, unlike `keyCode`: LeftShift and RightShift share 16, and
   * Enter and NumpadEnter share 13.
   */
  readonly name: string;
  /** The `KeyboardEvent.code` of the key: its physical position. */
  readonly code: string;
  /** The legacy `keyCode`, which follows the keyboard layout. */
  readonly keyCode: number;
}

/**
 * The code comes last because many keys, such as Space or Tab, are named exactly like it and can
 * leave it out.
 */
const key = (name: string, keyCode: number, code = name): Key => ({ name, code, keyCode });

/**
 * The character codes of capital letters equal their key codes: A gives 65 with the code `KeyA`.
 * Lowercase letters here would give other numbers.
 */
const letters = Array.from('ABCDEFGHIJKLMNOPQRSTUVWXYZ', (letter) =>
  key(letter, letter.charCodeAt(0), `Key${letter}`),
);
/**
 * The name is the bare digit, and only the code has the prefix: 0 gives 48 and `Digit0`.
 */
const digits = Array.from('0123456789', (digit) => key(digit, digit.charCodeAt(0), `Digit${digit}`));
/**
 * The numpad's key codes start at 96, which is 48 for the character 0 plus 48, and end at 105 for
 * 9.
 */
const numpadDigits = Array.from('0123456789', (digit) =>
  key(`Numpad${digit}`, digit.charCodeAt(0) + 48, `Numpad${digit}`),
);
/**
 * The index starts at 0, so F1 gets 112 and F12 gets 123.
 */
const functionKeys = Array.from({ length: 12 }, (_, index) => key(`F${index + 1}`, 112 + index));

/** In the order in which editors offer them. */
export const keys: readonly Key[] = [
  key('Left', 37, 'ArrowLeft'),
  key('Right', 39, 'ArrowRight'),
  key('Up', 38, 'ArrowUp'),
  key('Down', 40, 'ArrowDown'),
  key('Space', 32),
  key('Enter', 13),
  key('Escape', 27),
  ...letters,
  ...digits,
  key('LeftShift', 16, 'ShiftLeft'),
  key('RightShift', 16, 'ShiftRight'),
  key('LeftControl', 17, 'ControlLeft'),
  key('RightControl', 17, 'ControlRight'),
  key('LeftAlt', 18, 'AltLeft'),
  key('RightAlt', 18, 'AltRight'),
  key('LeftSystem', 91, 'MetaLeft'),
  key('RightSystem', 93, 'MetaRight'),
  key('Tab', 9),
  key('Backspace', 8),
  key('Delete', 46),
  key('Insert', 45),
  key('Home', 36),
  key('End', 35),
  key('PageUp', 33),
  key('PageDown', 34),
  key('Pause', 19),
  key('CapsLock', 20),
  key('Comma', 188),
  key('Period', 190),
  key('Semicolon', 186),
  key('Quote', 222),
  key('Backquote', 192),
  key('Slash', 191),
  key('Backslash', 220),
  key('LeftBracket', 219, 'BracketLeft'),
  key('RightBracket', 221, 'BracketRight'),
  key('Minus', 189),
  key('Equal', 187),
  ...numpadDigits,
  key('NumpadAdd', 107),
  key('NumpadSubtract', 109),
  key('NumpadMultiply', 106),
  key('NumpadDivide', 111),
  key('NumpadDecimal', 110),
  key('NumpadEnter', 13),
  ...functionKeys,
];
