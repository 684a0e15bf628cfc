/*
 * Edits the global variables of a project by passing one tab and a project-wide accessor to
 * VariablesEditorDialog, which does the editing, Apply and Cancel.
 */
import { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { t } from '@foundation/i18n';
import { useMemo } from 'react';
import { type VariablesDialogProps, VariablesEditorDialog } from './VariablesEditorDialog';
import { makeGlobalVariablesTab } from './variablesTabs';

export function GlobalVariablesDialog(props: VariablesDialogProps) {
  const { project } = props;
  // Its scope holds the project alone, without a layout. Memoized so that renders with the same
  // project share one accessor.
  const accessor = useMemo(() => new ProjectScopedContainersAccessor({ project }), [project]);
  const tabs = useMemo(() => [makeGlobalVariablesTab(project)], [project]);
  return (
    <VariablesEditorDialog
      {...props}
      id="global-variables-dialog"
      title={t('Global variables')}
      helpPagePath="/all-features/variables/global-variables"
      projectScopedContainersAccessor={accessor}
      tabs={tabs}
    />
  );
}
