import type { InitialInstance } from '@core/library';
import { useRequiredContext } from '@foundation/hooks/useRequiredContext';
import { useThrottledUpdate } from '@foundation/hooks/useThrottledUpdate';
import { useStoreValue } from '@foundation/Store';
import { createContext, useEffect, useSyncExternalStore } from 'react';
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

/**
 * Renders again while instances are dragged, or when a loaded image changes their size. Ten times a second is enough to
 * read numbers, and leaves the frames to the canvas.
 */
export function useThrottledMeasures(delay = 100): void {
  const { measurer } = useSceneEditor();
  const update = useThrottledUpdate(delay);
  const { changesCount } = measurer;
  useEffect(() => measurer.changed.subscribe(update), [measurer, update]);
  useEffect(() => {
    // More urgent work interrupts a render: an image may have arrived meanwhile.
    if (measurer.changesCount !== changesCount) update();
  });
}
