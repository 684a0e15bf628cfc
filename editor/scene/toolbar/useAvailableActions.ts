import { subscribeToEdits } from '@editor/project/edits/edit';
import { useSyncExternalStore } from 'react';
import { useSceneEditor } from '../model/useSceneEditor';

/** Renders only when an answer changes, not at each step of a drag. */
export function useAvailableActions() {
  const editor = useSceneEditor();
  const selection = editor.instancesSelection;
  return {
    canUndo: useSyncExternalStore(subscribeToEdits, editor.canUndo),
    canRedo: useSyncExternalStore(subscribeToEdits, editor.canRedo),
    canDeleteSelection: useSyncExternalStore(selection.changed.subscribe, () =>
      selection.hasSelectedInstances(),
    ),
  };
}
