import { defineCommands } from '@editor/commands/Command';
import {
  CommandManagerContext,
  type CommandWithOptions,
  hasOptions,
  type NamedCommand,
} from '@editor/commands/CommandManager';
import { useCommands } from '@editor/commands/useCommands';
import { msg } from '@foundation/i18n';
import { loadLater } from '@foundation/loadLater';
import { type Ref, Suspense, useContext, useImperativeHandle, useState } from 'react';

const CommandPaletteDialog = loadLater(
  async () => (await import('./CommandPaletteDialog')).CommandPaletteDialog,
);

export interface CommandPaletteHandle {
  /** With false, it closes. */
  open: (open?: boolean) => void;
  /**
   * Runs a command, or shows its options. Resolves when it is done, and is null when it isn't run: there is none of that
   * name, it can't run now, or it asks for an option.
   */
  launchCommand: (commandName: string) => Promise<unknown> | null;
}

export const paletteCommands = defineCommands<CommandPaletteHandle['open']>('GENERAL')({
  OPEN_COMMAND_PALETTE: {
    displayText: msg('Open command palette'),
    shortcut: 'CmdOrCtrl+KeyP',
    secondaryShortcut: 'CmdOrCtrl+KeyK',
    ghost: true,
    handler: (open) => open(),
  },
});

/** Searches and runs the available commands. Shortcuts and the command line also run commands through it. */
export function CommandPalette({ ref }: { ref?: Ref<CommandPaletteHandle> }) {
  const commandManager = useContext(CommandManagerContext);
  /** The commands, or the options of the chosen one. */
  const [shown, setShown] = useState<'commands' | CommandWithOptions | null>(null);
  const close = () => setShown(null);

  const run = (command: NamedCommand) => {
    if (hasOptions(command)) {
      setShown(command);
      return null;
    }
    // On a slow computer, each press of its key would otherwise put off its first rendering.
    if (command.name !== 'OPEN_COMMAND_PALETTE') close();
    return Promise.resolve(command.handler?.());
  };
  const open = (open = true) => setShown(open ? 'commands' : null);
  useCommands(paletteCommands, open);
  useImperativeHandle(ref, () => ({
    open,
    launchCommand(commandName) {
      const command = commandManager.getNamedCommand(commandName);
      return command && run(command);
    },
  }));

  return (
    shown && (
      <Suspense>
        <CommandPaletteDialog command={shown === 'commands' ? null : shown} onChoose={run} onClose={close} />
      </Suspense>
    )
  );
}
