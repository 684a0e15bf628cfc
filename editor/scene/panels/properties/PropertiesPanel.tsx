import { t } from '@foundation/i18n';
import { ErrorBoundary } from '@ui/errors/ErrorBoundary';
import { Surface } from '@ui/layout/Surface';
import { CenteredEmptyMessage } from '@ui/status/EmptyMessage';
import { useSceneEditorState, useSelectedInstances } from '../../model/useSceneEditor';
import { InstancePropertiesEditor } from './instances/InstancePropertiesEditor';

/** Shows the properties of what was selected last. */
export function PropertiesPanel() {
  const instances = useSelectedInstances();
  const kind = useSceneEditorState((state) => state.lastSelectionType);
  return (
    <Surface
      background="dark"
      square
      style={{ display: 'flex', flexDirection: 'column', flex: 1, minWidth: 0, minHeight: 0 }}
    >
      {kind === 'instance' && instances.length > 0 ? (
        <ErrorBoundary
          key={`${instances[0]?.ptr} ${instances.length}`}
          componentTitle={t('Instance properties')}
          scope="scene-editor-instance-properties"
        >
          <InstancePropertiesEditor instances={instances} />
        </ErrorBoundary>
      ) : (
        <CenteredEmptyMessage>
          {t('Click on an instance on the canvas or an object in the list to display their properties.')}
        </CenteredEmptyMessage>
      )}
    </Surface>
  );
}
