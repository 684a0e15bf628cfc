/** From key presses to accelerators ("CmdOrCtrl+Shift+KeyS"), and from these to display strings. */
import { isMacLike } from '../window/platform';
import { editorKeyRecords } from './editorKeys';
import type { Preferences } from './PreferencesStore';
import { definePreferences, isUsable, preference } from './preference';

/** Accelerators by the names of commands. An empty one stands for no shortcut. */
export type ShortcutMap = Readonly<Record<string, string>>;

export const shortcutPreferences = definePreferences({
  /** Only what differs from the default shortcuts. */
  userShortcutMap: preference<ShortcutMap>({}, undefined, (stored) =>
    isUsable(stored, {})
      ? Object.fromEntries(
          Object.entries(stored as object).filter(([, shortcut]) => typeof shortcut === 'string'),
        )
      : undefined,
  ),
});

/** An empty accelerator removes the shortcut. The command's own `shortcut` is the default. */
export function setShortcutForCommand(
  { get, set }: Preferences,
  { name, shortcut = '' }: { name: string; shortcut?: string },
  accelerator: string,
): void {
  const { userShortcutMap } = shortcutPreferences;
  const { [name]: _previous, ...others } = get(userShortcutMap);
  set(userShortcutMap, accelerator === shortcut ? others : { ...others, [name]: accelerator });
}

/** The fields of a key event, which may be forwarded from another page. */
export interface KeyPress {
  keyCode: number;
  which?: number;
  code?: string;
  ctrlKey: boolean;
  metaKey: boolean;
  shiftKey: boolean;
  altKey: boolean;
}

const range = (first: number, names: string[]): [number, string][] =>
  names.map((name, index) => [first + index, name]);
const numbered = (prefix: string, from: number, to: number): string[] =>
  Array.from({ length: to - from + 1 }, (_, index) => `${prefix}${from + index}`);

/** Names by numeric key code: unlike `code`, this one follows the layout of the keyboard. */
const keyNames = new Map<number, string>([
  ...range(48, numbered('Digit', 0, 9)),
  ...range(
    65,
    [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ'].map((letter) => `Key${letter}`),
  ),
  ...range(96, numbered('Numpad', 0, 9)),
  ...range(112, numbered('F', 1, 12)),
  [106, 'NumpadMultiply'],
  [107, 'NumpadAdd'],
  [109, 'NumpadSubtract'],
  [110, 'NumpadDecimal'],
  [111, 'NumpadDivide'],
  [186, 'Semicolon'],
  [187, 'Equal'],
  [188, 'Comma'],
  [189, 'Minus'],
  [190, 'Period'],
  [191, 'Slash'],
  [192, 'Backquote'],
  [219, 'BracketLeft'],
  [220, 'Backslash'],
  [221, 'BracketRight'],
  [222, 'Quote'],
  [8, 'Backspace'],
  [9, 'Tab'],
  [13, 'Enter'],
  [16, 'Shift'],
  [17, 'Control'],
  [18, 'Alt'],
  [20, 'CapsLock'],
  [27, 'Escape'],
  [32, 'Space'],
  [33, 'PageUp'],
  [34, 'PageDown'],
  [35, 'End'],
  [36, 'Home'],
  [37, 'ArrowLeft'],
  [38, 'ArrowUp'],
  [39, 'ArrowRight'],
  [40, 'ArrowDown'],
  [45, 'Insert'],
  [46, 'Delete'],
  [91, 'MetaLeft'],
  [92, 'MetaRight'],
  [93, 'ContextMenu'],
  [144, 'NumLock'],
  [145, 'ScrollLock'],
]);

export const getKeyName = (keyCode: number): string | undefined => keyNames.get(keyCode);

/** Keys that text fields and editors need for themselves. */
const reservedShortcuts: readonly string[] = [
  'CmdOrCtrl+Shift+KeyV',
  'CmdOrCtrl+Shift+KeyI',
  'F11',
  ...editorKeyRecords.flatMap(([, { shortcuts, canBeTaken }]) => (canBeTaken ? [] : shortcuts)),
];

const keysThatNeedAModifier = ['Tab', 'Space', 'Comma'];
const canEndShortcut = (key: string): boolean =>
  /^(Key|Digit|F)/.test(key) ||
  ['NumpadAdd', 'NumpadSubtract', 'Equal', 'Minus', ...keysThatNeedAModifier].includes(key);

/** The accelerator of a key press, and whether it may be a shortcut. */
export function getShortcutMetadataFromEvent(event: KeyPress): { shortcutString: string; isValid: boolean } {
  const key = getKeyName(event.keyCode) ?? keyNames.get(event.which ?? 0) ?? event.code ?? '';
  const hasCommand = event.ctrlKey || event.metaKey;
  const modifiers = `${hasCommand ? 'CmdOrCtrl+' : ''}${event.shiftKey ? 'Shift+' : ''}${event.altKey ? 'Alt+' : ''}`;
  if (!canEndShortcut(key)) return { shortcutString: modifiers, isValid: false };
  const shortcutString = modifiers + key;
  return { shortcutString, isValid: isValidShortcut(shortcutString) };
}

const shortcutPattern = /^(CmdOrCtrl\+)?(Shift\+)?(Alt\+)?(\w+)$/;
const knownKeys = new Set(keyNames.values());

/** Whether the accelerator is one that a key press can have, and that users may choose. */
export function isValidShortcut(shortcut: string): boolean {
  const [, command, , alt, key = ''] = shortcutPattern.exec(shortcut) ?? [];
  return (
    knownKeys.has(key) &&
    canEndShortcut(key) &&
    (!keysThatNeedAModifier.includes(key) || !!command || !!alt) &&
    !reservedShortcuts.includes(shortcut)
  );
}

/** "KeyS" becomes "S", "Digit1" becomes "1". */
const withoutKind = (key: string): string => key.replace(/^(Key|Digit)/, '');

const translateParts = (shortcut: string, names: Record<string, string>): string[] =>
  shortcut ? shortcut.split('+').map((part) => names[part] ?? withoutKind(part)) : [];

/** The display string: "Ctrl + Shift + S", with "Cmd" on Apple systems. */
export const getShortcutDisplayName = (shortcut: string | null | undefined): string =>
  translateParts(shortcut ?? '', {
    CmdOrCtrl: isMacLike() ? 'Cmd' : 'Ctrl',
    NumpadAdd: 'Num+',
    NumpadSubtract: 'Num-',
    Minus: '-',
    Equal: '=',
    Comma: ',',
  }).join(' + ');

/** The accelerator for native menu items: "CmdOrCtrl+Shift+S". */
export const getNativeMenuAccelerator = (shortcut: string): string =>
  translateParts(shortcut, { NumpadAdd: 'numadd', NumpadSubtract: 'numsub', Minus: '-', Equal: '=' }).join(
    '+',
  );

/** While true, key presses are text input. */
export const isTextInputFocused = (ofDocument: Document = document): boolean =>
  !!ofDocument.activeElement?.closest('textarea, input, [contenteditable="true"]');
