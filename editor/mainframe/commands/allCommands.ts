import { type Command, type CommandArea, commandAreas } from '@editor/commands/Command';
import { sheetCommands } from '@editor/events-sheet/commands';
import { tileMapCommands } from '@editor/pickers/tileSet/commands';
import { inGameEditorCommands } from '@editor/preview/inGameEdition/commands';
import { sceneCommands } from '@editor/scene/commands';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { paletteCommands } from './CommandPalette';
import { frameCommands } from './frameCommands';
import { agentCommands } from './MainFrameCommands';
import { projectManagerCommands } from './projectManagerCommands';

/**
 * All commands that users can give a shortcut, by name. Load this file lazily: it comes with the operations of every
 * editor.
 */
export const allCommands: Readonly<Record<string, Omit<Command, 'handler'>>> = {
  ...frameCommands,
  ...paletteCommands,
  ...agentCommands,
  ...projectManagerCommands,
  ...sceneCommands,
  ...inGameEditorCommands,
  ...tileMapCommands,
  ...sheetCommands,
};

/** In the order of the shortcuts' list. */
export const getCommandAreaNames = (): CommandArea[] =>
  (Object.keys(commandAreas) as CommandArea[]).filter((area) => area !== 'DEVELOPER' || EditorWindow.isDev());
