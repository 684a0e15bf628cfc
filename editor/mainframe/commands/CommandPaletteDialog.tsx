import {
  CommandManagerContext,
  type CommandWithOptions,
  type NamedCommand,
} from '@editor/commands/CommandManager';
import { msg } from '@foundation/i18n';
import Dialog from '@mui/material/Dialog';
import { useWindowSize } from '@ui/window/useWindowSize';
import { useContext } from 'react';
import { CommandPalettePicker } from './CommandPalettePicker';

interface CommandPaletteDialogProps {
  /** Whose options are shown. Without one, all commands are. */
  command: CommandWithOptions | null;
  onChoose: (command: NamedCommand) => void;
  onClose: () => void;
}

/** A field at the top of the window to search commands in, or the options of one. */
export function CommandPaletteDialog({ command, onChoose, onClose }: CommandPaletteDialogProps) {
  const commandManager = useContext(CommandManagerContext);
  const { isMobile } = useWindowSize();
  return (
    <Dialog
      open
      onClose={onClose}
      hideBackdrop
      transitionDuration={0}
      fullWidth
      maxWidth="sm"
      sx={{ '& .MuiDialog-container': { alignItems: 'flex-start' } }}
      slotProps={{
        paper: { 'aria-label': 'command-palette', style: { borderRadius: 4, overflow: 'visible' } },
      }}
    >
      {command ? (
        <CommandPalettePicker
          key={command.name}
          items={command.generateOptions()}
          placeholder={command.displayText}
          onSelect={({ handler }) => {
            onClose();
            handler();
          }}
          onClose={onClose}
        />
      ) : (
        <CommandPalettePicker
          key="commands"
          items={commandManager.getAllNamedCommands().filter(({ ghost }) => !ghost)}
          placeholder={isMobile ? msg('Search') : msg('Start typing a command...')}
          onSelect={onChoose}
          onClose={onClose}
        />
      )}
    </Dialog>
  );
}
