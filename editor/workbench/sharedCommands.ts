import { defineCommands } from '@editor/commands/Command';
import { msg } from '@foundation/i18n';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { Save } from 'lucide-react';

/** Commands that several parts of the editor show or offer. What they do is added where it is known. */
export const sharedCommands = {
  ...defineCommands('GENERAL')({
    SAVE_PROJECT: {
      displayText: msg('Save project'),
      menuLabel: msg('Save'),
      Icon: outlineIcon(Save),
      shortcut: 'CmdOrCtrl+KeyS',
    },
  }),
  ...defineCommands('SCENE')({
    OPEN_SCENE_VARIABLES: { displayText: msg('Open scene variables'), shortcut: 'KeyV' },
  }),
};
