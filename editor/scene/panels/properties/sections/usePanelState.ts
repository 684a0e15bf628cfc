import {
  editorStateByProject,
  getEditorStateForProject,
  type PropertiesPanelState,
  setEditorStateForProject,
} from '@editor/workbench/projectEditorState';
import { usePreference, usePreferences } from '@foundation/preferences/usePreference';
import { useSceneEditor } from '../../../model/useSceneEditor';
import type { Folding } from './FoldableSection';

export type PanelState = ReturnType<typeof usePanelState>;

/** The scroll position and the folded sections of a panel, which the preferences keep for each project. */
export function usePanelState(
  type: 'object' | 'instances-of-object' | 'layer' | 'scene' | 'objectGroup',
  id: string,
  foldedByDefault = false,
) {
  const preferences = usePreferences();
  // Renders the panel again when a section is folded.
  usePreference(editorStateByProject);
  const projectUuid = useSceneEditor().target.project.getProjectUuid();
  const readAll = () => getEditorStateForProject(preferences, projectUuid)?.propertiesPanel ?? {};
  const read = (): PropertiesPanelState => ({
    scrollPosition: 0,
    collapsedSections: {},
    ...readAll()[type]?.[id],
  });

  function write(changes: Partial<PropertiesPanelState>): void {
    if (!id) return;
    const all = readAll();
    const propertiesPanel = { ...all, [type]: { ...all[type], [id]: { ...read(), ...changes } } };
    setEditorStateForProject(preferences, projectUuid, { propertiesPanel });
  }

  function getFolding(section: string): Folding {
    const isFolded = read().collapsedSections[section] ?? foldedByDefault;
    return {
      isFolded,
      toggleFolded: () => write({ collapsedSections: { ...read().collapsedSections, [section]: !isFolded } }),
    };
  }

  return { read, write, getFolding };
}
