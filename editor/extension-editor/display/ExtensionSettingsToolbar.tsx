import { msg } from '@foundation/i18n';
import { IconButton } from '@ui/buttons/IconButton';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { ToolbarGroup } from '@ui/layout/Toolbar';
import { Settings2 } from 'lucide-react';

export const ExtensionSettingsIcon = outlineIcon(Settings2);

/** The toolbar while no events sheet brings its own. */
export const ExtensionSettingsToolbar = ({ onOpenSettings }: { onOpenSettings(): void }) => (
  <ToolbarGroup lastChild>
    <IconButton
      size="small"
      color="default"
      tooltip={msg('Open extension settings')}
      onClick={onOpenSettings}
    >
      <ExtensionSettingsIcon fontSize="small" />
    </IconButton>
  </ToolbarGroup>
);
