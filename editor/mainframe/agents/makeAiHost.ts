import type { AiHost } from '@editor/ai/AiHost';
import { getBundledExampleShortHeader } from '@editor/storage/bundledTemplates';
import { openEventsFunctionsExtension, openLayout, openTab } from '../navigation/openProjectItems';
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
        const example = exampleSlug ? getBundledExampleShortHeader(exampleSlug) : null;
        const createdProject = await createProjectForAgent(frame, name, example, 'ai-agent-request');
        return { exampleSlug: example?.slug ?? null, createdProject };
      },
    },
    getProjectFile: () => ({
      fileMetadata: store.getState().currentFileMetadata,
      storageProviderName: store.getState().currentProject
        ? getServices().variant.getStorageProvider().internalName
        : null,
    }),
    getExtensionErrors: () => store.getState().previewReports.inGameEditorExtensionErrors,
    hasUnsavedChanges: () => getServices().unsavedChanges.hasUnsavedChanges,
  };
}
