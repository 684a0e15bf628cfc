import {
  CommandManagerContext,
  type CommandWithOptions,
  type NamedCommand,
} from '@editor/commands/CommandManager';
import { loadLater } from '@foundation/loadLater';
import type { CommandName } from '@foundation/preferences/CommandName';
import { type Ref, Suspense, useContext, useImperativeHandle, useState } from 'react';

const CommandPaletteDialog = loadLater(
  async () => (await import('./CommandPaletteDialog')).CommandPaletteDialog,
);

export interface CommandPaletteHandle {
  /** With false, it closes. */
  open: (open?: boolean) => void;
  /** Runs a command, or shows its options. Nothing happens when it can't run now. */
  launchCommand: (commandName: CommandName) => void;
}

/** Searches and runs the available commands. Shortcuts and the command line also run commands through it. */
export function CommandPalette({ ref }: { ref?: Ref<CommandPaletteHandle> }) {
  const commandManager = useContext(CommandManagerContext);
  /** The commands, or the options of the chosen one. */
  const [shown, setShown] = useState<'commands' | CommandWithOptions | null>(null);
  const close = () => setShown(null);

  const run = (command: NamedCommand) => {
    if (!command.handler) return setShown(command);
    close();
    command.handler();
  };
  useImperativeHandle(ref, () => ({
    open: (open = true) => setShown(open ? 'commands' : null),
    launchCommand(commandName) {
      const command = commandManager.getNamedCommand(commandName);
      if (command) run(command);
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
