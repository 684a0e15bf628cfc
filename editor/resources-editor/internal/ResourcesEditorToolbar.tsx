/*
 * Offers buttons to open the project folder, toggle the properties panel and delete the selection.
 * It keeps no state: the parent passes in what is shown and what can be deleted, and does the work
 * in its callbacks.
 */
import type { Project } from '@core/library';
import { ActionButton } from '@editor/commands/ActionButton';
import type { EditorAction } from '@editor/commands/Command';
import { getProjectFolder } from '@editor/resources/localResourceFiles';
import { localFileStorageProviderName } from '@editor/storage/storageProviderNames';
import { useProjectFileState } from '@editor/workbench/useProjectFiles';
import { msg } from '@foundation/i18n';
import { optionalRequire } from '@foundation/optionalRequire';
import { DeleteIcon, FolderIcon, PropertiesIcon } from '@ui/icons/icons';
import { ToolbarGroup } from '@ui/layout/Toolbar';

/**
 * `satisfies` checks each entry but keeps the exact keys, so a misspelled `actions.…` doesn't
 * compile.
 */
const actions = {
  openFolder: { displayText: msg('Open the project folder'), Icon: FolderIcon },
  toggleProperties: { displayText: msg('Open the properties panel'), Icon: PropertiesIcon },
  delete: { displayText: msg('Delete the selected resources'), Icon: DeleteIcon, editorKey: 'onDelete' },
} satisfies Record<string, EditorAction<never>>;

interface ResourcesEditorToolbarProps {
  project: Project;
  isPropertiesShown: boolean;
  onToggleProperties(): void;
  /**
   * False while no living resource is selected, which disables the button.
   */
  canDelete: boolean;
  onDelete(): void;
}

export function ResourcesEditorToolbar({ project, ...props }: ResourcesEditorToolbarProps) {
  const { fileMetadata, storageProvider } = useProjectFileState();
  // Empty where the desktop module isn't available, as in a browser. The folder button needs this
  // module, a saved project and local file storage, since a project stored elsewhere has no folder
  // to open here.
  const system = optionalRequire('system');
  return (
    <ToolbarGroup lastChild>
      {system && fileMetadata && storageProvider.internalName === localFileStorageProviderName && (
        <ActionButton
          action={actions.openFolder}
          color="inherit"
          onClick={() => system.promises.openPath(getProjectFolder(project))}
        />
      )}
      <ActionButton
        action={actions.toggleProperties}
        color="inherit"
        selected={props.isPropertiesShown}
        onClick={props.onToggleProperties}
      />
      <ActionButton
        action={actions.delete}
        color="inherit"
        disabled={!props.canDelete}
        onClick={props.onDelete}
      />
    </ToolbarGroup>
  );
}
