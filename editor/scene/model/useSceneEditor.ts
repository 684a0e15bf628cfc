import type { InitialInstance } from '@core/library';
import { useRequiredContext } from '@foundation/hooks/useRequiredContext';
import { useStoreValue } from '@foundation/Store';
import { createContext, useSyncExternalStore } from 'react';
import type { SceneEditor } from './SceneEditor';
import type { SceneEditorState } from './SceneEditorState';

export const SceneEditorContext = createContext<SceneEditor | null>(null);

/** The editor around a panel, a dialog or the toolbar. Using it causes no render. */
export const useSceneEditor = (): SceneEditor => useRequiredContext(SceneEditorContext);

/** Renders again when the selected value changes, so it must not be a new object each time. */
export const useSceneEditorState = <Value>(select: (state: SceneEditorState) => Value): Value =>
  useStoreValue(useSceneEditor().store, select);

export function useSelectedInstances(): readonly InitialInstance[] {
  const { instancesSelection } = useSceneEditor();
  return useSyncExternalStore(instancesSelection.changed.subscribe, instancesSelection.getSelectedInstances);
}
