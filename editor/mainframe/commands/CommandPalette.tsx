import { msg } from '@foundation/i18n';
import type { CommandName } from '@foundation/preferences/CommandName';
import Dialog from '@mui/material/Dialog';
import { useWindowSize } from '@ui/useWindowSize';
import { type Ref, useContext, useImperativeHandle, useState } from 'react';
import { CommandManagerContext, type NamedCommand } from '../CommandManager';
import { commandsList } from '../commandsList';
import { CommandPalettePicker } from './CommandPalettePicker';

export interface CommandPaletteHandle {
  /** With false, it closes. */
  open: (open?: boolean) => void;
  /** Runs a command, or asks with what. Nothing happens when it can't run now. */
  launchCommand: (commandName: CommandName) => void;
}

type CommandWithOptions = Extract<NamedCommand, { handler?: undefined }>;

/** All that can be done at the moment, to search and run. Shortcuts and the command line run their commands here, too. */
export function CommandPalette({ ref }: { ref?: Ref<CommandPaletteHandle> }) {
  const commandManager = useContext(CommandManagerContext);
  const { isMobile } = useWindowSize();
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

  if (!shown) return null;
  return (
    <Dialog
      open
      onClose={close}
      hideBackdrop
      transitionDuration={0}
      fullWidth
      maxWidth="sm"
      aria-label="command-palette"
      sx={{ '& .MuiDialog-container': { alignItems: 'flex-start' } }}
      slotProps={{ paper: { style: { borderRadius: 4 } } }}
    >
      {shown === 'commands' ? (
        <CommandPalettePicker
          key="commands"
          items={commandManager.getAllNamedCommands().filter(({ name }) => !commandsList[name].ghost)}
          placeholder={isMobile ? msg('Search') : msg('Start typing a command...')}
          onSelect={run}
          onClose={close}
        />
      ) : (
        <CommandPalettePicker
          key={shown.name}
          items={shown.generateOptions()}
          placeholder={commandsList[shown.name].displayText}
          onSelect={({ handler }) => {
            close();
            handler();
          }}
          onClose={close}
        />
      )}
    </Dialog>
  );
}
