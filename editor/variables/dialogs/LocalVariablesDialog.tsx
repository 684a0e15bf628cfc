/*
 * Edits variables declared by an event in a dialog with a single unlabelled tab. The caller
 * supplies the container and the loop index callbacks, which go into the tab unchanged, while the
 * other props go straight to VariablesEditorDialog. The scope of the accessor decides which event
 * sheet the edit belongs to.
 */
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
      | 'changeContext'
      | 'loopIndexVariableName'
      | 'onRenameLoopIndexVariable'
      | 'onRemoveLoopIndexVariable'
    > {
  projectScopedContainersAccessor: ProjectScopedContainersAccessor;
}

/** The variables that an event declares. */
export function LocalVariablesDialog({
  variablesContainer,
  changeContext,
  loopIndexVariableName,
  onRenameLoopIndexVariable,
  onRemoveLoopIndexVariable,
  ...props
}: LocalVariablesDialogProps) {
  const place = props.projectScopedContainersAccessor.getScope();
  // The narrowest sheet wins: a function before external events, and those before the scene. With
  // none of them, editTarget stays undefined and VariablesEditorDialog falls back to a target of
  // kind 'variables'.
  const sheet = place.eventsFunction ?? place.externalEvents ?? place.layout;
  const tab = {
    variablesContainer,
    editTarget: sheet ? ({ kind: 'events', place, events: sheet.getEvents() } as const) : undefined,
    changeContext,
    loopIndexVariableName,
    onRenameLoopIndexVariable,
    onRemoveLoopIndexVariable,
  };
  return (
    <VariablesEditorDialog
      {...props}
      id="local-variables-dialog"
      title={t('Local variables')}
      helpPagePath="/all-features/variables/local-variables"
      tabs={[{ id: 'local-variables', label: '', ...tab }]}
    />
  );
}
