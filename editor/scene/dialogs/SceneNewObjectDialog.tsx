import { NewObjectDialog } from '@editor/objects/NewObjectDialog';
import { useSceneEditor } from '../model/useSceneEditor';
import { createObject } from '../operations/objects';
import type { SceneDialogProps } from './SceneEditorDialogsHost';

export function SceneNewObjectDialog({ origin, instancePosition, onClose }: SceneDialogProps<'newObject'>) {
  const editor = useSceneEditor();
  return (
    <NewObjectDialog
      place={editor.target}
      onClose={onClose}
      onCreateNewObject={(type) => {
        onClose();
        createObject(editor, type, { origin, instancePosition });
      }}
    />
  );
}
