import { t } from '@foundation/i18n';
import { ErrorBoundary } from '@ui/errors/ErrorBoundary';
import { Surface } from '@ui/layout/Surface';
import { CenteredEmptyMessage } from '@ui/status/EmptyMessage';
import { useSceneEditor, useSceneEditorState, useSelectedInstances } from '../../model/useSceneEditor';
import { getSelectedObjects } from '../../operations/selection';
import { InstancePropertiesEditor } from './instances/InstancePropertiesEditor';
import { CompactLayerPropertiesEditor } from './LayerPropertiesEditor';
import { ObjectPropertiesEditor } from './objects/ObjectPropertiesEditor';

/** Shows the properties of what was selected last. */
export const PropertiesPanel = () => (
  <Surface
    background="dark"
    square
    style={{ display: 'flex', flexDirection: 'column', flex: 1, minWidth: 0, minHeight: 0 }}
  >
    <SelectionProperties />
  </Surface>
);

function SelectionProperties() {
  const editor = useSceneEditor();
  const instances = useSelectedInstances();
  const kind = useSceneEditorState((state) => state.lastSelectionType);
  const items = useSceneEditorState((state) => state.selectedObjectFolderOrObjectsWithContext);
  const layer = useSceneEditorState((state) => state.selectedLayer);

  if (kind === 'instance' && instances[0])
    return (
      <ErrorBoundary
        key={`${instances[0].ptr} ${instances.length}`}
        componentTitle={t('Instance properties')}
        scope="scene-editor-instance-properties"
      >
        <InstancePropertiesEditor instances={instances} />
      </ErrorBoundary>
    );
  if (kind === 'layer' && layer)
    return (
      <ErrorBoundary
        key={layer.ptr}
        componentTitle={t('Layer properties')}
        scope="scene-editor-layer-properties"
      >
        <CompactLayerPropertiesEditor layer={layer} />
      </ErrorBoundary>
    );
  if (kind !== 'object' || items.length === 0)
    return (
      <CenteredEmptyMessage>
        {t('Click on an instance on the canvas or an object in the list to display their properties.')}
      </CenteredEmptyMessage>
    );

  const objects = getSelectedObjects(editor);
  const [object] = objects;
  if (object && items.length === 1)
    return (
      <ErrorBoundary
        key={object.ptr}
        componentTitle={t('Object properties')}
        scope="scene-editor-object-properties"
      >
        <ObjectPropertiesEditor object={object} />
      </ErrorBoundary>
    );
  return (
    <CenteredEmptyMessage>
      {object
        ? t('{0, plural, one {# object selected.} other {# objects selected.}}', { 0: objects.length })
        : t('Folder selected. No properties to display.')}
    </CenteredEmptyMessage>
  );
}
