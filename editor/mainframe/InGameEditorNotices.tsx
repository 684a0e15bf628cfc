/*
 * Shows two notices side by side: errors of extensions in the in-game editor, and slow graphics
 * rendering. The errors live in the frame's store, and dismissing them empties that list while the
 * other preview reports are kept.
 */
import type { Project } from '@core/library';
import { isExtensionFromStore } from '@editor/project/extensions';
import { InGameEditorExtensionErrorsIndicator } from './previews/InGameEditorExtensionErrorsIndicator';
import type { InGameEditorExtensionError } from './previews/previewReports';
import { SlowGraphicsRenderingIndicator } from './previews/SlowGraphicsRenderingIndicator';
import { useMainFrame, useMainFrameState } from './state/MainFrameContext';

/**
 * An error can name an extension that the project no longer has, or none at all. The check for its
 * presence has to come before the extension is fetched; in all these cases the answer is false.
 */
const isExtensionErrorFromStore = (project: Project | null, { extensionName }: InGameEditorExtensionError) =>
  !!project &&
  !!extensionName &&
  project.hasEventsFunctionsExtensionNamed(extensionName) &&
  isExtensionFromStore(project.getEventsFunctionsExtension(extensionName));

/** Notices about the in-game editor, shown at the bottom of its iframe. */
export function InGameEditorNotices() {
  const { frame } = useMainFrame();
  const project = useMainFrameState(({ currentProject }) => currentProject);
  const errors = useMainFrameState(({ previewReports }) => previewReports.inGameEditorExtensionErrors);
  return (
    <div style={{ display: 'flex', gap: 8 }}>
      <InGameEditorExtensionErrorsIndicator
        errors={errors}
        isFromStore={(error) => isExtensionErrorFromStore(project, error)}
        onDismiss={() =>
          frame.store.update(({ previewReports }) => ({
            previewReports: { ...previewReports, inGameEditorExtensionErrors: [] },
          }))
        }
      />
      <SlowGraphicsRenderingIndicator />
    </div>
  );
}
