/*
 * Decides which scene or external layout a preview starts with. The state holds two pairs of
 * names, one that follows the editor and one that overrides it, and a flag that picks between
 * them. Changes go through the store, and the overriding scene is also written to the project,
 * from which it is read back. Renames and deletions have to be reported here, because the state
 * refers to scenes and layouts by name only.
 */
import type { Project } from '@core/library';
import { edit } from '@editor/project/edits/edit';
import type { PreviewedLayout } from '@editor/workbench/usePreviews';
import type { Frame } from './Frame';

/** What previews start with. */
export interface PreviewState {
  /** The scene of the editor that was used last. */
  previewLayoutName: string | null;
  previewExternalLayoutName: string | null;
  /** Overrides the start scene of every preview with the following. */
  isPreviewOverriden: boolean;
  overridenPreviewLayoutName: string | null;
  overridenPreviewExternalLayoutName: string | null;
}

/**
 * Leaves out the names that follow the editor, so that setting an override can't change them.
 */
export type PreviewOverride = Omit<PreviewState, 'previewLayoutName' | 'previewExternalLayoutName'>;

export const initialPreviewState: PreviewState = {
  previewLayoutName: null,
  previewExternalLayoutName: null,
  isPreviewOverriden: false,
  overridenPreviewLayoutName: null,
  overridenPreviewExternalLayoutName: null,
};

export const getPreviewedLayout = (state: PreviewState): PreviewedLayout =>
  state.isPreviewOverriden
    ? {
        layoutName: state.overridenPreviewLayoutName,
        externalLayoutName: state.overridenPreviewExternalLayoutName,
      }
    : { layoutName: state.previewLayoutName, externalLayoutName: state.previewExternalLayoutName };

/** The project remembers the scene that all its previews start with. */
export function readPreviewState(project: Project): PreviewState {
  const layoutName = project.getPreviewLayout();
  // The stored name may be empty or that of a scene that no longer exists. Previews then follow
  // the editor.
  if (!project.hasLayoutNamed(layoutName)) return initialPreviewState;
  return { ...initialPreviewState, isPreviewOverriden: true, overridenPreviewLayoutName: layoutName };
}

export function setPreviewOverride({ store }: Frame, override: PreviewOverride): void {
  store.update(({ previewState }) => ({ previewState: { ...previewState, ...override } }));
  const { currentProject } = store.getState();
  // An empty name stands for no override in the project. The external layout isn't stored there,
  // so it lasts only as long as this state.
  const layoutName = (override.isPreviewOverriden && override.overridenPreviewLayoutName) || '';
  // Avoids recording an edit when the project already has this name.
  if (!currentProject || currentProject.getPreviewLayout() === layoutName) return;
  edit({ kind: 'editorSettings', place: { project: currentProject } }, () =>
    currentProject.setPreviewLayout(layoutName),
  );
}

/** The names in the state, by what they name. */
const startNames = {
  scene: ['previewLayoutName', 'overridenPreviewLayoutName'],
  'external-layout': ['previewExternalLayoutName', 'overridenPreviewExternalLayoutName'],
} as const;

export type PreviewStart = keyof typeof startNames;

/** Updates the preview's start scene or layout after a rename. */
export const renamePreviewStart = (
  { store }: Frame,
  kind: PreviewStart,
  oldName: string,
  newName: string,
): void =>
  store.update(({ previewState }) => {
    // Both names can match: if "Level" is shown and also overrides, the two are renamed in one
    // update.
    const renamed = startNames[kind].filter((key) => previewState[key] === oldName);
    return {
      previewState: { ...previewState, ...Object.fromEntries(renamed.map((key) => [key, newName])) },
    };
  });

/** Clears the preview's start scene or layout after it was deleted. */
export function forgetPreviewStart(frame: Frame, kind: PreviewStart, deletedName: string): void {
  const { previewState } = frame.store.getState();
  // The first key is the name that follows the editor, the second the one that overrides it.
  const [shown, always] = startNames[kind];
  // Deleting a scene also clears the external layout shown with it, while deleting an external
  // layout keeps its scene.
  if (previewState[shown] === deletedName)
    setPreviewedLayout(frame, {
      layoutName: kind === 'scene' ? null : previewState.previewLayoutName,
      externalLayoutName: null,
    });
  // Still valid after the call above, which leaves the override alone. The whole override is
  // switched off, which also clears the scene stored in the project.
  if (previewState[always] === deletedName)
    setPreviewOverride(frame, {
      isPreviewOverriden: false,
      overridenPreviewLayoutName: null,
      overridenPreviewExternalLayoutName: null,
    });
}

export const setPreviewedLayout = (
  { store }: Frame,
  { layoutName, externalLayoutName }: PreviewedLayout,
): void =>
  store.update(({ previewState }) => ({
    previewState: {
      ...previewState,
      previewLayoutName: layoutName,
      previewExternalLayoutName: externalLayoutName,
    },
  }));
