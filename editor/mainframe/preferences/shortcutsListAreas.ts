import {
  type CommandArea,
  commandAreas,
  commandsList,
  getCommandAreaNames,
} from '@editor/commands/commandsList';
import { i18n } from '@foundation/i18n';
import type { CommandName } from '@foundation/preferences/CommandName';
import { defaultShortcuts, type ShortcutMap } from '@foundation/preferences/defaultShortcuts';
import { getShortcutDisplayName } from '@foundation/preferences/shortcuts';

export interface ShortcutsListEntry {
  commandName: CommandName;
  commandDisplayText: string;
  shortcutDisplayName: string;
  isDefault: boolean;
  /** The other commands with the same shortcut. */
  clashingCommandNames: CommandName[];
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

export const getDefaultShortcut = (name: CommandName): string => defaultShortcuts[name] ?? '';

export const hasCustomShortcuts = (userShortcutMap: ShortcutMap): boolean =>
  Object.entries(userShortcutMap).some(
    ([name, shortcut]) => shortcut !== getDefaultShortcut(name as CommandName),
  );

/** The commands that can have a shortcut and match the search, by area. */
export function buildShortcutsListAreas(userShortcutMap: ShortcutMap, searchText = ''): ShortcutsListArea[] {
  const commands = (Object.keys(commandsList) as CommandName[])
    .filter((name) => !commandsList[name].noShortcut)
    .map((name) => {
      const shortcut = userShortcutMap[name] ?? getDefaultShortcut(name);
      // Single keys pressed in the in-game editor never reach the rest of the editor.
      const staysInGame = commandsList[name].handledByInGameEditor && !shortcut.includes('+');
      return {
        name,
        shortcut,
        clashKey: shortcut && `${staysInGame ? 'in-game-editor' : 'ide'}:${shortcut}`,
      };
    });

  return getCommandAreaNames().flatMap((areaName) => {
    const title = i18n._(commandAreas[areaName]);
    const rows = commands
      .filter(({ name }) => commandsList[name].area === areaName)
      .map(({ name, shortcut, clashKey }) => ({
        commandName: name,
        commandDisplayText: i18n._(commandsList[name].displayText),
        shortcutDisplayName: getShortcutDisplayName(shortcut),
        isDefault: shortcut === getDefaultShortcut(name),
        clashingCommandNames: commands
          .filter((other) => clashKey && other.clashKey === clashKey && other.name !== name)
          .map((other) => other.name),
      }))
      .filter((row) =>
        [title, row.commandDisplayText, row.shortcutDisplayName].some((text) =>
          matchesSearch(text, searchText),
        ),
      );
    return rows.length > 0 ? [{ areaName, title, rows }] : [];
  });
}
