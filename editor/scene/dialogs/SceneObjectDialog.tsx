/*
 * Edits an object that either existed before or was just created and is still a draft. For a
 * draft, Apply runs the hooks for added objects and Cancel discards it; an existing object gets
 * neither. If the dialog was opened with a position, Apply also places an instance there.
 */
import { ObjectEditorDialog } from '@editor/objects/dialog/ObjectEditorDialog';
import { areListsLocked } from '../model/SceneTarget';
import { useSceneEditor } from '../model/useSceneEditor';
import { addAndSelect, insertInstances } from '../operations/addInstances';
import { discardNewObject } from '../operations/objects';
import { runObjectAddedHooks } from '../operations/objectTypeHooks';
import type { SceneDialogProps } from './SceneEditorDialogsHost';

export function SceneObjectDialog({
  object,
  initialTab,
  isNew,
  instancePosition,
  onClose,
}: SceneDialogProps<'objectEditor'>) {
  const editor = useSceneEditor();
  const { target, projectScopedContainersAccessor, workbench } = editor;
  // One check locks the behaviors, variables, effects and name together.
  const isLocked = areListsLocked(target);
  return (
    <ObjectEditorDialog
      object={object}
      initialTab={initialTab}
      place={target}
      layersContainer={target.layersContainer}
      projectScopedContainersAccessor={projectScopedContainersAccessor}
      isBehaviorListLocked={isLocked}
      isVariableListLocked={isLocked}
      isEffectListLocked={isLocked}
      isNameLocked={isLocked}
      onApply={() => {
        // The hooks run before the instance is inserted, so they see the object without it. The
        // name is read now and not when the dialog opened, so an object renamed in the dialog is
        // inserted under its new name.
        if (isNew) runObjectAddedHooks(editor, [object]);
        if (instancePosition) addAndSelect(editor, insertInstances(editor, instancePosition, [object.name]));
      }}
      onCancel={() => isNew && discardNewObject(editor, object)}
      onClose={() => {
        onClose();
        // The in-game editor doesn't reload while the object is a draft.
        workbench.previews.triggerHotReloadInGameEditorIfNeeded();
      }}
    />
  );
}
