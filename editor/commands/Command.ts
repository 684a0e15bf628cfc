import type { ChannelsOfKind } from '@app/channels';
import { type MessageDescriptor, msg } from '@foundation/i18n';
import type { EditorKey } from '@foundation/preferences/editorKeys';
import type { ShortcutMap } from '@foundation/preferences/shortcuts';
import { getShortcutDisplayName } from '@foundation/preferences/shortcuts';
import type { IconProps } from '@ui/icons/outlineIcon';
import { editorKeyAccelerators } from '@ui/keyboard/editorKeyAccelerators';
import type { ComponentType } from 'react';

export const commandAreas = {
  GENERAL: msg('General'),
  PROJECT: msg('Project'),
  SCENE: msg('Scene'),
  SCENE_3D: msg('3D Editor'),
  TILEMAP: msg('Tilemap tools'),
  EVENTS: msg('Events'),
  DEVELOPER: msg('Developer'),
} satisfies Record<string, MessageDescriptor>;

export type CommandArea = keyof typeof commandAreas;

/** One of the things that a command can be done with: a scene to open, an object to edit... */
export interface CommandOption {
  text: string;
  handler: () => void;
  iconSrc?: string;
}

/** Something that users can do in an editor, by its keys, a button or a menu. `Context` is what it is done to. */
export interface EditorAction<Context> {
  displayText: MessageDescriptor;
  /** What menus say, where that is shorter or depends on what is around. */
  menuLabel?: MessageDescriptor;
  /** What buttons say. */
  tooltip?: MessageDescriptor;
  Icon?: ComponentType<IconProps>;
  /** A key that works in every editor, and that users can't change. */
  editorKey?: EditorKey;
  /** What is shown of that key, where users know another one. */
  accelerator?: string;
  /** By default, always. */
  isEnabled?(context: Context): boolean;
  /** For what can be switched on and off. */
  isOn?(context: Context): boolean;
  handler?(context: Context): unknown;
}

/** An action that the command palette and the command line offer too, by its name. */
export interface CommandRecord<Context> extends EditorAction<Context> {
  /** The default shortcut, which users can change: "CmdOrCtrl+Shift+KeyS". */
  shortcut?: string;
  /** Runs the command as well, unless another one has it. Users can't change it. */
  secondaryShortcut?: string;
  /** Instead of a handler, for a command that first asks what to do it with. Called each time that is shown. */
  generateOptions?(context: Context): CommandOption[];
  /** What the main menu sends when the command's item is clicked. */
  menuEvent?: ChannelsOfKind<'event'>;
  /** On the desktop the application's menu has an item with the same shortcut, which runs it. */
  handledByDesktopMenu?: boolean;
  /** Users can't give it a shortcut. */
  noShortcut?: boolean;
  /** Left out of the palette. */
  ghost?: boolean;
  /** Its key presses go to the in-game editor. */
  handledByInGameEditor?: boolean;
}

export interface Command<Context = unknown> extends CommandRecord<Context> {
  /** Preferences and scripts refer to the command by its name: it can't change. */
  name: string;
  area: CommandArea;
}

/** Commands by name: `defineCommands<Sheet>('EVENTS')({ ADD_SUBEVENT: { ... } })`. `useCommands` offers them. */
export const defineCommands =
  <Context>(area: CommandArea) =>
  <Name extends string>(records: Record<Name, CommandRecord<Context>>): Record<Name, Command<Context>> => {
    const commands = Object.entries<CommandRecord<Context>>(records).map(([name, record]) => [
      name,
      { ...record, name, area },
    ]);
    return Object.fromEntries(commands) as Record<Name, Command<Context>>;
  };

export const isEnabled = <Context>(action: EditorAction<Context>, context: Context): boolean =>
  action.isEnabled?.(context) ?? true;

/** The user's shortcut of a command, else its default. Empty when there is none. */
export const getShortcut = (
  { name, shortcut = '' }: Pick<Command, 'name' | 'shortcut'>,
  userShortcutMap: ShortcutMap,
): string => userShortcutMap[name] ?? shortcut;

/** What menus and tooltips show of an action's keys. */
export const getAccelerator = <Context>(
  action: EditorAction<Context> | Command<Context>,
  userShortcutMap: ShortcutMap,
): string => {
  if (action.editorKey) return action.accelerator ?? editorKeyAccelerators[action.editorKey];
  return 'name' in action ? getShortcutDisplayName(getShortcut(action, userShortcutMap)) : '';
};
