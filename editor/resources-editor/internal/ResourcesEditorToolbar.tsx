import type { Project } from '@core/library';
import { getProjectFolder } from '@editor/resources/localResourceFiles';
import { localFileStorageProviderName } from '@editor/storage/storageProviderNames';
import { useProjectFileState } from '@editor/workbench/useProjectFiles';
import { msg } from '@foundation/i18n';
import { optionalRequire } from '@foundation/optionalRequire';
import { IconButton } from '@ui/buttons/IconButton';
import { DeleteIcon, FolderIcon } from '@ui/icons/icons';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { ToolbarGroup } from '@ui/layout/Toolbar';
import { SlidersHorizontal } from 'lucide-react';

const PropertiesIcon = outlineIcon(SlidersHorizontal);

interface ResourcesEditorToolbarProps {
  project: Project;
  isPropertiesShown: boolean;
  onToggleProperties(): void;
  canDelete: boolean;
  onDelete(): void;
}

export function ResourcesEditorToolbar({ project, ...props }: ResourcesEditorToolbarProps) {
  const { fileMetadata, storageProvider } = useProjectFileState();
  const system = optionalRequire('system');
  return (
    <ToolbarGroup lastChild>
      {system && fileMetadata && storageProvider.internalName === localFileStorageProviderName && (
        <IconButton
          size="small"
          color="inherit"
          tooltip={msg('Open the project folder')}
          onClick={() => system.promises.openPath(getProjectFolder(project))}
        >
          <FolderIcon fontSize="small" />
        </IconButton>
      )}
      <IconButton
        size="small"
        color="inherit"
        tooltip={msg('Open the properties panel')}
        selected={props.isPropertiesShown}
        onClick={props.onToggleProperties}
      >
        <PropertiesIcon fontSize="small" />
      </IconButton>
      <IconButton
        size="small"
        color="inherit"
        tooltip={msg('Delete the selected resources')}
        disabled={!props.canDelete}
        onClick={props.onDelete}
      >
        <DeleteIcon fontSize="small" />
      </IconButton>
    </ToolbarGroup>
  );
}
