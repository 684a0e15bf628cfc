/*
 * Provides a toolbar with a single button that opens the extension's options dialog, along with
 * the icon of that button.
 */
import { EditorToolbar } from '@editor/workbench/EditorToolbar';
import { msg } from '@foundation/i18n';
import { IconButton } from '@ui/buttons/IconButton';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { ToolbarGroup } from '@ui/layout/Toolbar';
import { Settings2 } from 'lucide-react';
import { useExtensionEditor } from '../model/useExtensionEditor';

/**
 * Exported because the events sheet, which has its own toolbar, shows the same icon on its
 * settings button.
 */
export const ExtensionSettingsIcon = outlineIcon(Settings2);

/** The toolbar while no events sheet brings its own. */
export function ExtensionSettingsToolbar() {
  // The button only asks the editor to open the dialog; rendering it is left to whatever reads the
  // editor's dialog state.
  const editor = useExtensionEditor();
  return (
    <EditorToolbar>
      <ToolbarGroup lastChild>
        <IconButton
          size="small"
          color="default"
          tooltip={msg('Open extension settings')}
          onClick={() => editor.openDialog({ name: 'options' })}
        >
          <ExtensionSettingsIcon fontSize="small" />
        </IconButton>
      </ToolbarGroup>
    </EditorToolbar>
  );
}
