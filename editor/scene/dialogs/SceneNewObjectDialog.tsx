/*
 * Lets the user add an object, either from a type or from assets, and closes before acting on the
 * choice. A type still has to be turned into an object, whereas objects from assets already exist
 * and only need finishing.
 */
import { NewObjectDialog } from '@editor/objects/NewObjectDialog';
import { useSceneEditor } from '../model/useSceneEditor';
import { addAndSelect, insertInstances } from '../operations/addInstances';
import { createObject, finishAddingObjects, getNeighborOfNewObject } from '../operations/objects';
import type { SceneDialogProps } from './SceneEditorDialogsHost';

export function SceneNewObjectDialog({ origin, instancePosition, onClose }: SceneDialogProps<'newObject'>) {
  const editor = useSceneEditor();
  return (
    <NewObjectDialog
      place={editor.target}
      layers={editor.target.layersContainer}
      accessor={editor.projectScopedContainersAccessor}
      target={getNeighborOfNewObject(editor, origin)}
      onClose={onClose}
      onCreateNewObject={(type) => {
        // The position is just handed on here; the asset path below inserts the instance itself.
        onClose();
        createObject(editor, type, { origin, instancePosition });
      }}
      onObjectsAddedFromAssets={(added) => {
        onClose();
        finishAddingObjects(editor, added);
        // With one added object, `others` is empty and an instance is placed; with three, `others`
        // holds two and none is; with zero, `object` is undefined and none is either.
        const [object, ...others] = added.objects;
        // Those of a pack would cover each other.
        if (instancePosition && object && others.length === 0)
          addAndSelect(editor, insertInstances(editor, instancePosition, [object.getName()]));
      }}
    />
  );
}
