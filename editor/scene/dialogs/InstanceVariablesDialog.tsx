/*
 * Edits the variables of one instance, shown over those inherited from its object. A single tab
 * ties both containers together and is handed to the shared variables editor, along with a way to
 * jump to the object's own variables. When the object can't be found, the editor gets no tab at
 * all.
 */
import {
  VariablesEditorDialog,
  type VariablesEditorDialogTab,
} from '@editor/variables/dialogs/VariablesEditorDialog';
import { findUsedObjectVariables } from '@editor/variables/dialogs/variablesTabs';
import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { t } from '@foundation/i18n';
import { findObject } from '../model/SceneTarget';
import { useSceneEditor } from '../model/useSceneEditor';
import { editObjectByName } from '../operations/selection';
import type { SceneDialogProps } from './SceneEditorDialogsHost';

export function InstanceVariablesDialog({ instance, onClose }: SceneDialogProps<'instanceVariables'>) {
  const editor = useSceneEditor();
  const { target, projectScopedContainersAccessor: accessor } = editor;
  // The object is only known by name here, so it has to be looked up in the target.
  const objectName = instance.getObjectName();
  // Kept across renders, so the editor goes on with the same tab and containers while the dialog
  // is open.
  const tab = useLazyValue(
    (): VariablesEditorDialogTab => ({
      id: 'instance-variables',
      label: t('Instance variables'),
      variablesContainer: instance.getVariables(),
      inheritedVariablesContainer: findObject(target, objectName)?.getVariables(),
      editTarget: editor.instancesTarget,
      emptyPlaceholderTitle: t('Add your first instance variable'),
      emptyPlaceholderDescription: t(
        'Instance variables overwrite the default values of the variables of the object.',
      ),
      // A callback, so the scope is only searched when the editor asks for the names, and as it is
      // at that moment.
      onComputeAllVariableNames: () => findUsedObjectVariables(accessor.getScope(), objectName),
    }),
  );
  // Cancel and Apply both just close: this component neither restores nor saves anything itself.
  return (
    <VariablesEditorDialog
      id="instance-variables-dialog"
      title={t('Instance variables')}
      helpPagePath="/all-features/variables/instance-variables"
      project={target.project}
      projectScopedContainersAccessor={accessor}
      tabs={tab.inheritedVariablesContainer ? [tab] : []}
      isListLocked
      onCancel={onClose}
      onApply={onClose}
      onEditObjectVariables={() => editObjectByName(editor, { objectName, initialTab: 'variables' })}
    />
  );
}
