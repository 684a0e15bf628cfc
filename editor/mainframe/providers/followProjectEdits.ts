import { gameFrames } from '@editor/preview/gameFrames';
import type { HotReloadRequest } from '@editor/preview/HotReloadRequest';
import type { EditKind, EditTarget } from '@editor/project/edits/EditTarget';
import { type ProjectEdit, subscribeToEdits } from '@editor/project/edits/edit';
import {
  registerOnResourceExternallyChangedCallback,
  unregisterOnResourceExternallyChangedCallback,
} from '@editor/resources/resourcesWatcher';
import { notifyInGameEditor } from '../projectItems/notifyInGameEditor';
import type { Frame } from '../state/Frame';
import { getNonEditionPreviewsCount } from '../state/previewReports';

/** What the frame itself displays: in the project manager, the toolbar and the window title. */
const kindsShownByFrame: readonly EditKind[] = ['projectItems', 'extensions', 'properties', 'test'];

/** Marks the open project as unsaved after each edit, and requests hot reloads. Returns the function that stops it. */
export const followProjectEdits = (frame: Frame): (() => void) =>
  subscribeToEdits((edit) => {
    const { target, isDraft } = edit;
    const { store, getServices } = frame;
    // A slow operation may end after its project was closed.
    if (isDraft || target.place.project !== store.getState().currentProject) return;
    getServices().unsavedChanges.triggerUnsavedChanges();
    if (kindsShownByFrame.includes(target.kind))
      store.update(({ projectRevision }) => ({ projectRevision: projectRevision + 1 }));
    if (outdatesExtensionsCode(edit))
      void getServices().extensions.loadProjectEventsFunctionsExtensions(target.place.project);
    const request = getHotReloadRequest(target);
    // Only noted: the scene editor that shows the game sends it most changes without a reload.
    if (request)
      gameFrames.embeddedGameFrame?.notifyChanges({ ...request, reasons: [`edited-${target.kind}`] });
  });

/** Running games load the files of resources again that have changed. Returns the function that stops it. */
export function followResourceFiles(frame: Frame): () => void {
  const { store } = frame;
  const id = registerOnResourceExternallyChangedCallback(({ identifier }) => {
    const { currentProject, previewReports } = store.getState();
    if (getNonEditionPreviewsCount(previewReports) > 0) store.update({ arePreviewFilesOutdated: true });
    // The folder of a project also has files that are no resources.
    const path = identifier.replaceAll('\\', '/');
    if (currentProject?.getResourcesManager().resources.some(({ file }) => file === path))
      notifyInGameEditor(frame, { shouldReloadResources: true, reasons: ['changed-resource-file'] });
  });
  return () => unregisterOnResourceExternallyChangedCallback(id);
}

/** For the edits that scene editors make to custom objects. Tools and the extension tab batch reloads of their own. */
function outdatesExtensionsCode({ target, origin, refactors }: ProjectEdit): boolean {
  if (origin === 'tool') return false;
  if (target.kind === 'extensions') return !!target.needsCodeRegeneration;
  if (!target.place.eventsBasedObjectVariant) return false;
  return (
    !!refactors || target.kind === 'objectGroups' || (target.kind === 'objects' && !!target.isNewTypeUsed)
  );
}

/** What the game in the in-game editor has to load again after an edit. */
function getHotReloadRequest(target: EditTarget): Partial<HotReloadRequest> | null {
  switch (target.kind) {
    case 'objects':
    case 'layers':
    case 'properties':
      return {
        shouldReloadProjectData: true,
        shouldReloadLibraries: 'isNewTypeUsed' in target && !!target.isNewTypeUsed,
        shouldReloadResources: 'hasResourceChanged' in target && !!target.hasResourceChanged,
      };
    case 'instances':
    case 'objectGroups':
    case 'variables':
      return { shouldReloadProjectData: true };
    case 'resources':
      return { shouldReloadProjectData: true, shouldReloadResources: true };
    case 'extensions':
      return target.needsCodeRegeneration || target.deleted
        ? { shouldReloadProjectData: true, shouldReloadLibraries: true }
        : null;
    // It runs no events of scenes, and the operations on project items send requests of their own.
    case 'events':
    case 'projectItems':
    case 'functionTexts':
    case 'test':
    case 'editorSettings':
      return null;
  }
}
