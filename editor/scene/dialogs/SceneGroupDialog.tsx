/*
 * Opens the group editor on the scene editor's target. One check decides for both the object list
 * and the variable list whether they are locked.
 */
import { ObjectGroupEditorDialog } from '@editor/objects/groups/ObjectGroupEditorDialog';
import { areListsLocked } from '../model/SceneTarget';
import { useSceneEditor } from '../model/useSceneEditor';
import type { SceneDialogProps } from './SceneEditorDialogsHost';

export function SceneGroupDialog(props: SceneDialogProps<'groupEditor'>) {
  const { target, projectScopedContainersAccessor } = useSceneEditor();
  const isLocked = areListsLocked(target);
  // Keyed by the group's `ptr`, so switching to another group remounts the editor instead of
  // carrying over its state.
  return (
    <ObjectGroupEditorDialog
      key={props.group?.ptr}
      {...props}
      place={target}
      projectScopedContainersAccessor={projectScopedContainersAccessor}
      isObjectListLocked={isLocked}
      isVariableListLocked={isLocked}
    />
  );
}
