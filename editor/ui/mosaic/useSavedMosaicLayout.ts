import { PreferencesContext } from '@foundation/preferences/PreferencesContext';
import { useContext } from 'react';
import type { EditorMosaicNode } from './internal/layout';

/** The props of an `EditorPanesMosaic` whose layout is kept in the preferences, and can be reset there. */
export function useSavedMosaicLayout(name: string, defaultLayout: EditorMosaicNode) {
  const { values, setDefaultEditorMosaicNode } = useContext(PreferencesContext);
  const savedLayout = values.defaultEditorMosaicNodes[name];
  return {
    initialNodes: savedLayout ?? defaultLayout,
    resetNodes: savedLayout ? undefined : defaultLayout,
    onPersistNodes(layout: EditorMosaicNode) {
      if (layout !== defaultLayout) setDefaultEditorMosaicNode(name, layout);
    },
  };
}
