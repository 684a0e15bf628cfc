/*
 * Turns the commands and the user's shortcut map into the rows of the shortcuts list. A first pass
 * finds the shortcut in effect for each command and a key for detecting clashes, and a second pass
 * groups the commands by area and compares the keys across all areas. The search is applied last,
 * so a clash with a command that the search hides is still reported. Areas without a matching row
 * are left out.
 */
import { type Command, type CommandArea, commandAreas, getShortcut } from '@editor/commands/Command';
import { i18n } from '@foundation/i18n';
import type { ShortcutMap } from '@foundation/preferences/shortcuts';
import { getShortcutDisplayName } from '@foundation/preferences/shortcuts';
import { allCommands, getCommandAreaNames } from '../commands/allCommands';

export interface ShortcutsListEntry {
  command: Pick<Command, 'name' | 'shortcut'>;
  commandDisplayText: string;
  shortcutDisplayName: string;
  isDefault: boolean;
  /** The display texts of the other commands with the same shortcut. */
  clashingCommands: string[];
}

export interface ShortcutsListArea {
  areaName: CommandArea;
  title: string;
  rows: ShortcutsListEntry[];
}

const toCompactSearchText = (text: string): string => text.toLowerCase().replace(/\s/g, '');

/** Ignores case and whitespace. Everything matches an empty search. */
export const matchesSearch = (text: string, searchText: string): boolean =>
  toCompactSearchText(text).includes(toCompactSearchText(searchText));

/**
 * An entry equal to the command's default, such as a reset writes, doesn't count as custom. A
 * command without a default is compared with the empty string.
 */
export const hasCustomShortcuts = (userShortcutMap: ShortcutMap): boolean =>
  Object.entries(userShortcutMap).some(
    ([name, shortcut]) => shortcut !== (allCommands[name]?.shortcut ?? ''),
  );

/** The commands that can have a shortcut and match the search, by area. */
export function buildShortcutsListAreas(userShortcutMap: ShortcutMap, searchText = ''): ShortcutsListArea[] {
  // Commands excluded here get no row and can't be reported as a clash either.
  const commands = Object.values(allCommands)
    .filter(({ noShortcut, editorKey }) => !noShortcut && !editorKey)
    .map((command) => {
      const shortcut = getShortcut(command, userShortcutMap);
      // Single keys pressed in the in-game editor never reach the rest of the editor.
      const staysInGame = command.handledByInGameEditor && !shortcut.includes('+');
      // Two commands clash if their keys are equal and not empty. "W" handled by the in-game
      // editor gives "in-game-editor:W", which doesn't clash with the "ide:W" of another command,
      // while "Ctrl+D" gives "ide:Ctrl+D" in both cases. No shortcut gives an empty key, so
      // unassigned commands never clash.
      return {
        command,
        displayText: i18n._(command.displayText),
        shortcut,
        clashKey: shortcut && `${staysInGame ? 'in-game-editor' : 'ide'}:${shortcut}`,
      };
    });

  // The area's title is searched along with each row, so a search that matches the title keeps all
  // the rows of that area.
  return getCommandAreaNames().flatMap((areaName) => {
    const title = i18n._(commandAreas[areaName]);
    const rows = commands
      .filter(({ command }) => command.area === areaName)
      .map(({ command, displayText, shortcut, clashKey }) => ({
        command,
        commandDisplayText: displayText,
        shortcutDisplayName: getShortcutDisplayName(shortcut),
        isDefault: shortcut === (command.shortcut ?? ''),
        clashingCommands: commands
          .filter((other) => clashKey && other.clashKey === clashKey && other.command !== command)
          .map((other) => other.displayText),
      }))
      .filter((row) =>
        [title, row.commandDisplayText, row.shortcutDisplayName].some((text) =>
          matchesSearch(text, searchText),
        ),
      );
    return rows.length > 0 ? [{ areaName, title, rows }] : [];
  });
}
