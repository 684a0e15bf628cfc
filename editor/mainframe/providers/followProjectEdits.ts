import { gameFrames } from '@editor/preview/gameFrames';
import type { HotReloadRequest } from '@editor/preview/HotReloadRequest';
import type { EditKind, EditTarget } from '@editor/project/edits/EditTarget';
import { subscribeToEdits } from '@editor/project/edits/edit';
import { outdatesExtensionsCode } from '@editor/project/edits/outdatedByEdit';
import { areSourceFiles } from '@editor/project/extensions';
import {
  registerOnResourceExternallyChangedCallback,
  unregisterOnResourceExternallyChangedCallback,
} from '@editor/resources/resourcesWatcher';
import type { FileMetadata } from '@editor/storage/StorageProvider';
import { forgetCanceledChanges } from '../project/saveProject';
import { notifyInGameEditor } from '../projectItems/notifyInGameEditor';
import type { Frame } from '../state/Frame';
import { markAsOutdated } from '../state/outdatedPreviews';

/** What the frame itself displays: in the project manager, the toolbar and the window title. */
const kindsShownByFrame: readonly EditKind[] = ['projectItems', 'extensions', 'properties', 'test'];

/** Marks the open project as unsaved after each edit, and requests hot reloads. Returns the function that stops it. */
export function followProjectEdits(frame: Frame): () => void {
  const { store, getServices } = frame;
  /** The latest save at the last step of a drag, or of another edit that can still be canceled. */
  let saveBeforeDraft: FileMetadata | null | undefined;
  return subscribeToEdits((edit) => {
    const { target, isDraft } = edit;
    const { project } = target.place;
    const { currentProject, currentFileMetadata, isSavingProject } = store.getState();
    // A slow operation may end after its project was closed.
    if (project !== currentProject) return;
    const { extensions, unsavedChanges } = getServices();
    const isCodeOutdated = outdatesExtensionsCode(edit);
    // Also by drafts: a game that starts meanwhile has them, and one that starts after they were taken back doesn't.
    if (isCodeOutdated) extensions.markCodeAsOutdated(project);
    const wasDraftSaved =
      isDraft &&
      (isSavingProject || (saveBeforeDraft !== undefined && saveBeforeDraft !== currentFileMetadata));
    saveBeforeDraft = isDraft ? currentFileMetadata : undefined;
    // What was saved of a draft differs from the project, even when that is canceled.
    if (!isDraft || wasDraftSaved) unsavedChanges.triggerUnsavedChanges();
    if (isDraft) {
      forgetCanceledChanges(frame);
      return;
    }
    if (kindsShownByFrame.includes(target.kind))
      store.update(({ projectRevision }) => ({ projectRevision: projectRevision + 1 }));
    // Tools and the extension tab declare what they edit by themselves.
    if (target.kind === 'extensions' && target.needsCodeRegeneration && edit.origin !== 'tool')
      extensions.reloadProjectEventsFunctionsExtensions(project);
    // In the folder of a preview, the new file may have the name of the former one.
    if (target.kind === 'resources' && target.resourceNames) markAsOutdated(frame, 'files');
    const request = getHotReloadRequest(target);
    if (request?.shouldHardReload) markAsOutdated(frame, 'sourceFiles');
    // Only noted: the scene editor that shows the game sends it most changes without a reload.
    if (request || isCodeOutdated)
      gameFrames.embeddedGameFrame?.notifyChanges({
        ...request,
        shouldReload: true,
        reasons: [`edited-${target.kind}`],
      });
  });
}

/** Running games load the files of resources again that have changed. Returns the function that stops it. */
export function followResourceFiles(frame: Frame): () => void {
  const { store } = frame;
  const id = registerOnResourceExternallyChangedCallback(({ identifier }) => {
    const { currentProject } = store.getState();
    markAsOutdated(frame, 'files');
    // The folder of a project also has files that are no resources.
    const path = identifier.replaceAll('\\', '/');
    const changed = currentProject?.getResourcesManager().resources.filter(({ file }) => file === path);
    if (!currentProject || !changed?.length) return;
    const names = changed.map(({ name }) => name);
    const shouldHardReload = areSourceFiles(currentProject, names);
    if (shouldHardReload) markAsOutdated(frame, 'sourceFiles');
    notifyInGameEditor(frame, {
      shouldReloadResources: true,
      shouldHardReload,
      reasons: ['changed-resource-file'],
    });
  });
  return () => unregisterOnResourceExternallyChangedCallback(id);
}

/** What the game in the in-game editor has to load again after an edit, besides data and code. Null for nothing at all. */
function getHotReloadRequest(target: EditTarget): Partial<HotReloadRequest> | null {
  switch (target.kind) {
    case 'objects':
    case 'layers':
    case 'properties':
      return { shouldReloadResources: 'hasResourceChanged' in target && !!target.hasResourceChanged };
    case 'instances':
    case 'objectGroups':
    case 'variables':
    case 'extensions':
      return {};
    case 'resources':
      return {
        shouldReloadResources: true,
        shouldHardReload: areSourceFiles(target.place.project, target.resourceNames ?? []),
      };
    // It runs no events of scenes, and the operations on project items send requests of their own.
    case 'events':
    case 'projectItems':
    case 'functionTexts':
    case 'test':
    case 'editorSettings':
      return null;
  }
}
