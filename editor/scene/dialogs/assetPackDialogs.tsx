/*
 * Connects the asset pack dialogs to the scene editor. Export needs the project and the layout it
 * was opened with, while import adds to the current target and then finishes the added objects as
 * the new object dialog does.
 */
import { AssetPackExportDialog } from '@editor/objects/packs/AssetPackExportDialog';
import { AssetPackImportDialog } from '@editor/objects/packs/AssetPackImportDialog';
import { useSceneEditor } from '../model/useSceneEditor';
import { finishAddingObjects } from '../operations/objects';
import type { SceneDialogProps } from './SceneEditorDialogsHost';

export function SceneExportAssetsDialog({ layout, onClose }: SceneDialogProps<'exportAssets'>) {
  return (
    <AssetPackExportDialog project={useSceneEditor().target.project} layout={layout} onClose={onClose} />
  );
}

export function SceneImportAssetsDialog({ onClose }: SceneDialogProps<'importAssets'>) {
  const editor = useSceneEditor();
  // Adding objects doesn't close the dialog here: that is left to `AssetPackImportDialog`, through
  // `onClose`.
  return (
    <AssetPackImportDialog
      place={editor.target}
      projectScopedContainersAccessor={editor.projectScopedContainersAccessor}
      onObjectsAdded={(added) => finishAddingObjects(editor, added)}
      onClose={onClose}
    />
  );
}
