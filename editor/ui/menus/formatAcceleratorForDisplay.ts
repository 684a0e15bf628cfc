/*
 * Turns a written shortcut into the text shown in menus, by running it through a table of
 * replacements for the platform.
 */
import { isMacLike, isMobile } from '@foundation/window/platform';

type Replacements = Array<[text: string, shown: string]>;

const numericKeypad: Replacements = [
  ['numadd', '+'],
  ['numsub', '-'],
  ['num1', '1'],
  ['num2', '2'],
  ['num3', '3'],
];

const onMac: Replacements = [
  ['CmdOrCtrl+', '⌘'],
  ['CommandOrControl+', '⌘'],
  ['Super+', '⌘'],
  ['Shift+', '⇧'],
  ['Alt+', '⌥'],
  ['Option+', '⌥'],
  ['Delete', '⌦'],
  ['Backspace', '⌫'],
  ...numericKeypad,
];

const elsewhere: Replacements = [
  ['CmdOrCtrl+', 'Ctrl+'],
  ['CommandOrControl+', 'Ctrl+'],
  ['Super+', 'Win+'],
  ['Option+', 'Alt+'],
  ['Delete', 'DEL'],
  ...numericKeypad,
];

/** Formats "CmdOrCtrl+Shift+Z" for the current platform; empty on phones and tablets. */
export function formatAcceleratorForDisplay(accelerator: string): string {
  if (isMobile()) return '';
  // The pairs apply in order, each to the first match in what the earlier ones left: on a Mac,
  // Shift+numadd becomes ⇧numadd and then ⇧+.
  return (isMacLike() ? onMac : elsewhere).reduce(
    (text, [written, shown]) => text.replace(written, shown),
    accelerator,
  );
}
