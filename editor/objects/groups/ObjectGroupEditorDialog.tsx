/*
 * Leads the user from choosing the members of a group to editing it, in one of two dialogs.
 * `edited` decides which: while it is null the dialog for the members is shown, and `create` sets
 * it once the group has been filled. The group is written to the project at that point, before the
 * second dialog opens.
 */
import type { ObjectGroup } from '@core/library';
import { edit } from '@editor/project/edits/edit';
import { getValidatedObjectOrGroupName } from '@editor/project/objects/objectEdits';
import { useState } from 'react';
import { editGroups, getLocalGroups } from './groupEdits';
import { EditObjectGroupDialog, type EditObjectGroupDialogProps } from './internal/EditObjectGroupDialog';
import { type NewGroup, NewObjectGroupDialog } from './internal/NewObjectGroupDialog';

interface ObjectGroupEditorDialogProps extends Omit<EditObjectGroupDialogProps, 'group'> {
  /** Null to create one. */
  group: ObjectGroup | null;
}

/** Asks for the members of a new or empty group first, then edits it. */
export function ObjectGroupEditorDialog({ group, initialTab, ...props }: ObjectGroupEditorDialogProps) {
  const { place, projectScopedContainersAccessor: accessor } = props;
  // Evaluated on mount only, so a group that becomes empty later doesn't bring back the first
  // dialog. A locked group skips that step even when empty, as its members can't be chosen.
  const [edited, setEdited] = useState(() =>
    group && (props.isObjectListLocked || group.getAllObjectsNames().size() > 0)
      ? { group, initialTab }
      : null,
  );

  function create({ name, objectNames, shouldSpreadAnyVariables }: NewGroup): void {
    const { objectsContainer, globalObjectsContainer } = place;
    const groups = getLocalGroups(place);
    const objects = accessor.get().getObjectsContainersList();
    const created = editGroups(place, () => {
      // An existing empty group is filled as it is and keeps its name. Otherwise a blank name
      // becomes 'Group', is validated, and the new group goes to the end.
      const filled =
        group ??
        groups.insertNew(getValidatedObjectOrGroupName(accessor, name.trim() || 'Group'), groups.count());
      // An agent may have deleted some while the dialog was open.
      for (const objectName of objectNames) if (objects.findObject(objectName)) filled.addObject(objectName);
      // Has to follow the loop, because the variables are spread among the members that `filled`
      // has by now.
      if (shouldSpreadAnyVariables)
        edit({ kind: 'objects', place }, () =>
          vn.ObjectRefactorer.fillAnyVariableBetweenObjects(
            globalObjectsContainer ?? objectsContainer,
            objectsContainer,
            filled,
          ),
        );
      return filled;
    });
    // Without members there is nothing more to edit here, but the group stays in the project.
    if (objectNames.length === 0) {
      props.onClose();
      return;
    }
    setEdited({ group: created, initialTab: 'variables' });
  }

  return edited ? (
    <EditObjectGroupDialog {...props} {...edited} />
  ) : (
    <NewObjectGroupDialog
      projectScopedContainersAccessor={accessor}
      isGroupAlreadyAdded={!!group}
      onApply={create}
      onCancel={props.onClose}
    />
  );
}
