/*
 * Edits the variables of one object in a single tab. The tab brings its own refactoring, so Apply
 * calls followObjectVariables with the former variables in place of the changeset that
 * VariablesEditorDialog computes otherwise.
 */
import type { vnObject } from '@core/library';
import { followObjectVariables } from '@editor/project/objects/followObjectVariables';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { t } from '@foundation/i18n';
import { useMemo } from 'react';
import {
  type VariablesDialogProps,
  VariablesEditorDialog,
  type VariablesEditorDialogTab,
} from './VariablesEditorDialog';
import { findUsedObjectVariables } from './variablesTabs';

interface ObjectVariablesDialogProps extends VariablesDialogProps {
  projectScopedContainersAccessor: ProjectScopedContainersAccessor;
  object: vnObject;
}

export function ObjectVariablesDialog({ object, ...props }: ObjectVariablesDialogProps) {
  const scope = props.projectScopedContainersAccessor.getScope();
  const objectName = object.getName();
  // Rebuilt when the object or the scope changes; other renders hand the same tab to the dialog.
  const tabs = useMemo(
    (): VariablesEditorDialogTab[] => [
      {
        id: 'object-variables',
        label: '',
        variablesContainer: object.getVariables(),
        editTarget: { kind: 'objects', place: scope, object },
        // Receives the snapshot taken before the edit, while the object already holds the edited
        // variables.
        refactor: (oldVariables) => followObjectVariables(scope, object, oldVariables),
        // The container belongs to the object, so the object has to outlive the dialog.
        getFollowers: () => [object],
        emptyPlaceholderTitle: t('Add your first object variable'),
        emptyPlaceholderDescription: t('These variables hold additional information on an object.'),
        // Gives an empty list when the scope has no layout.
        onComputeAllVariableNames: () => findUsedObjectVariables(scope, object.getName()),
      },
    ],
    [object, scope],
  );
  return (
    <VariablesEditorDialog
      {...props}
      id="object-variables-dialog"
      title={t('{objectName} variables', { objectName })}
      helpPagePath="/all-features/variables/object-variables"
      tabs={tabs}
      objectName={objectName}
    />
  );
}
