import type { Project } from '@core/library';
import { isDefaultFont } from '@editor/resources/resourceKinds';
import { i18n, msg } from '@foundation/i18n';
import { IconButton } from '@ui/buttons/IconButton';
import { CompactTextField } from '@ui/compactFields/CompactTextField';
import { MoreIcon } from '@ui/icons/icons';
import { ElementWithContextMenu } from '@ui/menus/ElementWithContextMenu';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import { useResourceField } from './internal/useResourceField';
import { ResourceThumbnail } from './ResourceThumbnail';

interface Props {
  project: Project;
  resourceKind: string;
  resourceName: string;
  defaultNewResourceName?: string;
  /** Called at every keystroke, whether or not there is such a resource. */
  onChange(resourceName: string): void;
  /** The id of the input, for its label. */
  id?: string;
  placeholder?: string;
  disabled?: boolean;
}

/** The field for a resource in side panels. */
export function CompactResourceSelectorWithThumbnail(props: Props) {
  const { project, resourceKind, resourceName, disabled } = props;
  const { report, sourceActions, editorActions, externalEditorDialog } = useResourceField(props);
  const buildMenuTemplate = (): MenuItemTemplate[] => [
    ...sourceActions.map(({ displayName, click }) => ({ label: i18n._(displayName), click })),
    ...(editorActions.length > 0 ? [{ type: 'separator' } as const, ...editorActions] : []),
  ];
  return (
    <div style={{ display: 'flex', alignItems: 'center', gap: 4, flex: 1, minWidth: 0 }}>
      <ResourceThumbnail
        project={project}
        resourceName={resourceName}
        resourceKind={resourceKind}
        size={24}
      />
      <CompactTextField
        id={props.id}
        value={resourceName}
        onChange={report}
        placeholder={props.placeholder}
        disabled={disabled}
        errored={
          resourceName !== '' &&
          !project.getResourcesManager().hasResource(resourceName) &&
          !isDefaultFont(resourceKind, resourceName)
        }
      />
      <ElementWithContextMenu
        buildMenuTemplate={buildMenuTemplate}
        element={
          <IconButton size="small" tooltip={msg('Choose a file')} disabled={disabled}>
            <MoreIcon style={{ fontSize: 18 }} />
          </IconButton>
        }
      />
      {externalEditorDialog}
    </div>
  );
}
