import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { t } from '@foundation/i18n';
import {
  type VariablesDialogProps,
  VariablesEditorDialog,
  type VariablesEditorDialogTab,
} from './VariablesEditorDialog';

interface LocalVariablesDialogProps
  extends VariablesDialogProps,
    Pick<
      VariablesEditorDialogTab,
      | 'variablesContainer'
      | 'editTarget'
      | 'loopIndexVariableName'
      | 'onRenameLoopIndexVariable'
      | 'onRemoveLoopIndexVariable'
    > {
  projectScopedContainersAccessor: ProjectScopedContainersAccessor;
}

/** The variables that an event declares. */
export function LocalVariablesDialog({
  variablesContainer,
  editTarget,
  loopIndexVariableName,
  onRenameLoopIndexVariable,
  onRemoveLoopIndexVariable,
  ...props
}: LocalVariablesDialogProps) {
  const loop = { loopIndexVariableName, onRenameLoopIndexVariable, onRemoveLoopIndexVariable };
  return (
    <VariablesEditorDialog
      {...props}
      id="local-variables-dialog"
      title={t('Local variables')}
      helpPagePath="/all-features/variables/local-variables"
      tabs={[{ id: 'local-variables', label: '', variablesContainer, editTarget, ...loop }]}
    />
  );
}
