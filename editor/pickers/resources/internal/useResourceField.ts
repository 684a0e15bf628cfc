import type { Project } from '@core/library';
import { useExternalEditor } from '@editor/resources/externalEditors/useExternalEditor';
import { useResourceManagementProps } from '@editor/resources/ResourceManagementContext';
import type { ResourceExternalEditor } from '@editor/resources/ResourceManagementProps';
import type { ResourceSource } from '@editor/resources/ResourceSource';
import { chooseResources, getOfferedResourceSources } from '@editor/resources/sources/chooseResources';
import { useResourcesRevision } from '@editor/resources/useResourcesRevision';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { i18n } from '@foundation/i18n';

interface ResourceFieldOptions {
  project: Project;
  resourceKind: string;
  resourceName: string;
  defaultNewResourceName?: string;
  onChange(resourceName: string): void;
}

export interface ResourceFieldAction {
  label: string;
  click(): void;
}

/** What all fields for a resource offer: the sources of its kind, and its external editors. */
export function useResourceField(options: ResourceFieldOptions) {
  const { project, resourceKind, resourceName } = options;
  const resourceManagement = useResourceManagementProps();
  const { editWith, externalEditorDialog } = useExternalEditor(project);
  useResourcesRevision();

  // Stable: dialogs answer long after the render that opened them.
  const report = useStableCallback((name: string) => {
    if (name === resourceName) return;
    options.onChange(name);
    resourceManagement.onResourceUsageChanged?.();
  });

  const chooseFrom = async (source: ResourceSource) => {
    try {
      const name = (await chooseResources(project, resourceManagement, source))?.resourceNames[0];
      if (name !== undefined) report(name);
    } catch (error) {
      console.error('Unable to choose a resource', error);
    }
  };

  const getMetadata = (name: string) => project.getResourcesManager().getResource(name).getMetadata();
  /** Empty when the editor makes a new resource. */
  const getEditedName = (editor: ResourceExternalEditor) =>
    resourceName && editor.canEdit(getMetadata(resourceName)) ? resourceName : '';

  const edit = async (editor: ResourceExternalEditor) => {
    const editedName = getEditedName(editor);
    const result = await editWith(editor, {
      resourceNames: [editedName],
      extraOptions: {
        existingMetadata: getMetadata(editedName),
        singleFrame: true,
        fps: 0,
        name: editedName || options.defaultNewResourceName || '',
        isLooping: false,
      },
    });
    if (result?.resources[0]) report(result.resources[0].name);
  };

  const sourceActions = getOfferedResourceSources(resourceManagement, resourceKind).map((source) => ({
    displayName: source.displayName,
    click: () => void chooseFrom(source),
  }));
  const editorActions = resourceManagement.resourceExternalEditors
    .filter(({ kind }) => kind === resourceKind)
    .map(
      (editor): ResourceFieldAction => ({
        label: i18n._(getEditedName(editor) ? editor.editDisplayName : editor.createDisplayName),
        click: () => void edit(editor),
      }),
    );
  return { report, sourceActions, editorActions, externalEditorDialog };
}
