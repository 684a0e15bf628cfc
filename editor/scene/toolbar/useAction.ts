import { subscribeToEdits } from '@editor/project/edits/edit';
import { afterFrame } from '@foundation/afterFrame';
import { useCallback, useSyncExternalStore } from 'react';
import type { SceneEditor } from '../model/SceneEditor';
import { useSceneEditor } from '../model/useSceneEditor';
import { deleteSelection } from '../operations/editSelection';

/** What both a button and a command offer, but not at all times. */
const getActions = (editor: SceneEditor) => ({
  undo: { subscribe: subscribeToEdits, isEnabled: editor.canUndo, handler: editor.undo },
  redo: { subscribe: subscribeToEdits, isEnabled: editor.canRedo, handler: editor.redo },
  deleteSelection: {
    subscribe: editor.instancesSelection.changed.subscribe,
    isEnabled: () => editor.instancesSelection.hasSelectedInstances(),
    handler: () => deleteSelection(editor),
  },
});

export type ActionName = keyof ReturnType<typeof getActions>;

/** Renders only when the action is enabled or disabled, not at each step of a drag, and after the canvas. */
export function useAction(name: ActionName): { isEnabled: boolean; handler(): void } {
  const { subscribe, isEnabled, handler } = getActions(useSceneEditor())[name];
  const subscribeLater = useCallback(
    (notify: () => void) => subscribe(() => void afterFrame(notify)),
    [subscribe],
  );
  return { isEnabled: useSyncExternalStore(subscribeLater, isEnabled), handler };
}
