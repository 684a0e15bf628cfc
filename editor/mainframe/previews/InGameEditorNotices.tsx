import type { Project } from '@core/library';
import { isExtensionFromStore } from '@editor/project/extensions';
import { useMainFrame, useMainFrameState } from '../state/MainFrameContext';
import type { InGameEditorExtensionError } from '../state/previewReports';
import { InGameEditorExtensionErrorsIndicator } from './InGameEditorExtensionErrorsIndicator';
import { SlowGraphicsRenderingIndicator } from './SlowGraphicsRenderingIndicator';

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
