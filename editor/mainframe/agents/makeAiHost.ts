/*
 * Builds the object through which the assistant's chats act on this window. It extends the general
 * host for agents with opening editors, creating projects, restoring versions and autosaving.
 * State that can change is read from the store or the services when a member is used, so one host
 * can outlast the project that was open when it was made.
 */
import type { AiHost } from '@editor/ai/AiHost';
import { findExample } from '@editor/storage/exampleLibrary';
import { msg } from '@foundation/i18n';
import { getEditorTabOpenedWithKey } from '../EditorTabsState';
import { openEventsFunctionsExtension, openLayout, openTab } from '../navigation/openProjectItems';
import { saveBeforeLeaving } from '../project/closeProject';
import { reopenProject } from '../project/openProject';
import { autoSaveProject } from '../project/saveProject';
import { makeWorkbench } from '../providers/makeWorkbench';
import type { Frame } from '../state/Frame';
import { createProjectForAgent, makeEditorHost } from './makeEditorHost';

/** What the assistant's chat may do in the window. It works beside the user, who sees what it opens. */
export function makeAiHost(frame: Frame): AiHost {
  const { store, getServices } = frame;
  const { navigation } = makeWorkbench(frame);
  return {
    ...makeEditorHost(frame),
    editorCallbacks: {
      onOpenLayout: (name, options) => openLayout(frame, name, options),
      onOpenExternalLayout: (projectItemName) => openTab(frame, { kind: 'external layout', projectItemName }),
      onOpenEventsFunctionsExtension: (name, part) => openEventsFunctionsExtension(frame, name, part),
      onOpenCustomObjectEditor: navigation.onOpenEventBasedObjectVariantEditor,
      async onCreateProject({ name, exampleSlug }) {
        // Without an example the project starts out empty, and the null slug in the result tells
        // the caller so.
        const example = exampleSlug ? await findExample(exampleSlug) : null;
        const createdProject = await createProjectForAgent(frame, name, example, 'ai-agent-request');
        const { editorTabs } = store.getState();
        // Just a chat in the center pane is closed and opened again, so that navigation places it
        // anew now that a project is open. A chat in another pane stays where it is, as it does
        // when no project was created.
        if (createdProject && getEditorTabOpenedWithKey(editorTabs, 'ask-ai')?.paneIdentifier === 'center') {
          // The user follows the work beside the chat.
          navigation.onCloseAskAi();
          navigation.onOpenAskAi();
        }
        return { exampleSlug: example?.slug ?? null, createdProject };
      },
    },
    getProjectFile: () => ({
      fileMetadata: store.getState().currentFileMetadata,
      storageProviderName: store.getState().currentProject
        ? getServices().variant.getStorageProvider().internalName
        : null,
    }),
    // A getter, so the dialogs are looked up at each use. Spreading this object into another would
    // read them once and freeze the result.
    get dialogs() {
      return getServices().dialogs;
    },
    async restoreVersion(versionId) {
      // Has to be read before the project is reopened, since that may replace the open tabs.
      const hasChatTab = getEditorTabOpenedWithKey(store.getState().editorTabs, 'ask-ai') !== null;
      let latestVersion: string | undefined;
      const project = await reopenProject(frame, {
        versionId,
        openingMessage: msg('Opening older version...'),
        async askToLeave() {
          const work = await saveBeforeLeaving(frame);
          // Noted while the current work is being left, because afterwards the current metadata
          // describes the restored version.
          latestVersion = work?.fileMetadata?.version;
          return work;
        },
      });
      // No project came out of the reopening, so metadata, tabs and the unsaved state are left
      // alone.
      if (!project) return false;
      // It is going to be saved after the latest version, not in its place.
      store.update(({ currentFileMetadata }) => ({
        currentFileMetadata: currentFileMetadata && { ...currentFileMetadata, version: latestVersion },
      }));
      // The tab that the project had in front may cover it.
      if (hasChatTab) openTab(frame, { kind: 'ask-ai' });
      // With version 5 as the latest, restoring version 3 leaves content that differs from the
      // last save, so it is marked as unsaved. Restoring version 5 itself is not.
      if (versionId !== latestVersion) getServices().unsavedChanges.triggerUnsavedChanges();
      return true;
    },
    getExtensionErrors: () => store.getState().previewReports.inGameEditorExtensionErrors,
    hasUnsavedChanges: () => getServices().unsavedChanges.hasUnsavedChanges,
    // The result of the autosave is dropped, but a failure still rejects the promise.
    autoSaveProject: async () => void (await autoSaveProject(frame)),
  };
}
