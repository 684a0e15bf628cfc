import type { PreviewLauncher } from '@editor/preview/PreviewLauncher';
import { previewPreferences } from '@editor/preview/preferences';
import { cloudStorageProviderName } from '@editor/storage/storageProviderNames';
import { getCloudResourceAccess } from '@foundation/files/projectResourcesUrls';
import { usePreference } from '@foundation/preferences/usePreference';
import { hasService } from '@foundation/services/serviceUrls';
import { useCallback } from 'react';
import type { MainFrameProps } from '../MainFrameProps';
import { useMainFrame } from '../state/MainFrameContext';
import { getNonEditionPreviewsCount } from '../state/previewReports';
import { launchPreviewWithOptions } from './launchPreview';
import { openShareDialog } from './prepareToRunGame';

/** Mounts the preview launcher of this variant of the application. */
export function PreviewLauncherHost({ variant }: { variant: MainFrameProps }) {
  const { frame } = useMainFrame();
  const crashReportUploadLevel = usePreference(previewPreferences.previewCrashReportUploadLevel);
  const setPreviewLauncher = useCallback(
    (previewLauncher: PreviewLauncher | null) => frame.store.update({ previewLauncher }),
    [frame],
  );
  /** While developing the runtime, running games hot-reload its new scripts. */
  const onVNRTUpdated = () => {
    if (getNonEditionPreviewsCount(frame.store.getState().previewReports) > 0)
      void launchPreviewWithOptions(frame, { hotReload: true });
  };
  return (
    <>
      {variant.renderPreviewLauncher(
        {
          crashReportUploadLevel: hasService('analytics') ? crashReportUploadLevel : 'none',
          updateCode: () => frame.getServices().extensions.updateCode(),
          getIncludeFileHashs: () => frame.getServices().extensions.getIncludeFileHashs(),
          getStoragePlace(project) {
            const { currentProject, currentFileMetadata } = frame.store.getState();
            const { internalName } = frame.getServices().variant.getStorageProvider();
            return currentProject === project && currentFileMetadata
              ? `${internalName}:${currentFileMetadata.fileIdentifier}`
              : `unsaved:${project.getProjectUuid()}`;
          },
          getResourceAccess(project) {
            const { currentProject, currentFileMetadata } = frame.store.getState();
            const { internalName } = frame.getServices().variant.getStorageProvider();
            const isInCloud = currentProject === project && internalName === cloudStorageProviderName;
            return isInCloud && currentFileMetadata
              ? getCloudResourceAccess(currentFileMetadata.fileIdentifier)
              : null;
          },
          onExport: () => openShareDialog(frame, 'publish'),
        },
        setPreviewLauncher,
      )}
      {variant.renderVNRTDevelopmentWatcher?.({ onVNRTUpdated })}
    </>
  );
}
