/*
 * Edits the variables of one scene: it builds an accessor and a tab for the layout and leaves
 * editing, Apply and Cancel to VariablesEditorDialog.
 */
import type { Layout } from '@core/library';
import { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { t } from '@foundation/i18n';
import { useMemo } from 'react';
import { type VariablesDialogProps, VariablesEditorDialog } from './VariablesEditorDialog';
import { makeSceneVariablesTab } from './variablesTabs';

export function SceneVariablesDialog({ layout, ...props }: VariablesDialogProps & { layout: Layout }) {
  const { project } = props;
  // The scope needs the layout as well as the project, so a change of either makes a new accessor,
  // and likewise a new tab below.
  const accessor = useMemo(() => new ProjectScopedContainersAccessor({ project, layout }), [project, layout]);
  const tabs = useMemo(() => [makeSceneVariablesTab(project, layout)], [project, layout]);
  return (
    <VariablesEditorDialog
      {...props}
      id="scene-variables-dialog"
      title={t('{0} variables', { 0: layout.getName() })}
      helpPagePath="/all-features/variables/scene-variables"
      projectScopedContainersAccessor={accessor}
      tabs={tabs}
    />
  );
}
