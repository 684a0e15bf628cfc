import { usePreference, usePreferences } from '@foundation/preferences/usePreference';
import { uiPreferences } from '../preferences';
import type { EditorMosaicNode } from './internal/layout';

/** The props of an `EditorPanesMosaic` whose layout is kept in the preferences, and can be reset there. */
export function useSavedMosaicLayout(name: string, defaultLayout: EditorMosaicNode) {
  const { defaultEditorMosaicNodes } = uiPreferences;
  const { setEntry } = usePreferences();
  const savedLayout = usePreference(defaultEditorMosaicNodes)[name];
  return {
    initialNodes: savedLayout ?? defaultLayout,
    resetNodes: savedLayout ? undefined : defaultLayout,
    onPersistNodes(layout: EditorMosaicNode) {
      if (layout !== defaultLayout) setEntry(defaultEditorMosaicNodes, name, layout);
    },
  };
}
