import type { Project } from '@core/library';
import type { ShareDialogTab } from '@editor/export/preferences';
import type { ExampleShortHeader } from '@editor/services/asset';
import { getCloudProjectIdFromFileMetadata } from '@editor/storage/cloud/getCloudProjectFile';
import { ProjectPreCreationDialog } from '@editor/storage/ProjectPreCreationDialog';
import { t } from '@foundation/i18n';
import { loadLater } from '@foundation/loadLater';
import { isDesktop } from '@foundation/optionalRequire';
import { hasService } from '@foundation/services/serviceUrls';
import { Suspense } from 'react';
import { createEmptyProject, createProjectFromExample } from '../project/createProject';
import { getTrustKey, getUnsavedFile } from '../project/getTrustKey';
import { chooseProjectOf } from '../project/openProject';
import { saveProject, waitForSave } from '../project/saveProject';
import { saveProjectAsWithStorageProvider } from '../project/saveProjectAs';
import { confirmPackaging } from '../project/trustedProjects';
import { useMainFrame, useMainFrameState } from '../state/MainFrameContext';
import {
  ChooseStorageProviderDialog,
  openWithDesktopApp,
  saveWithDesktopApp,
} from './ChooseStorageProviderDialog';
import type { ClosableDialogProps } from './frameDialogRegistry';

const GamesToRemix = loadLater(
  async () => (await import('@editor/stores/gameTemplates/GamesToRemix')).GamesToRemix,
);

function getHint(): string | undefined {
  if (hasService('project'))
    return t('You can find your cloud projects in the Create section of the homepage.');
  return isDesktop
    ? undefined
    : t('You can find the games saved in this browser in the Create section of the homepage.');
}

export function OpenFromStorageDialog({ onClose }: ClosableDialogProps) {
  const { frame } = useMainFrame();
  const { storageProviders } = frame.getServices().variant;
  return (
    <ChooseStorageProviderDialog
      title={t('Choose where to load the project from')}
      hint={getHint()}
      storageProviders={[
        ...storageProviders.filter(({ hiddenInOpenDialog }) => !hiddenInOpenDialog),
        ...(isDesktop ? [] : [openWithDesktopApp]),
      ]}
      onClose={onClose}
      onChooseProvider={(storageProvider) => {
        onClose();
        void chooseProjectOf(frame, storageProvider);
      }}
    />
  );
}

export function SaveToStorageDialog({ onClose }: ClosableDialogProps) {
  const { frame } = useMainFrame();
  const { storageProviders } = frame.getServices().variant;
  return (
    <ChooseStorageProviderDialog
      title={t('Choose where to save the project to')}
      isForNewFile
      storageProviders={[
        ...storageProviders.filter(({ hiddenInSaveDialog }) => !hiddenInSaveDialog),
        ...(!isDesktop && hasService('project') ? [saveWithDesktopApp] : []),
      ]}
      onClose={onClose}
      onChooseProvider={(storageProvider) => {
        onClose();
        void saveProjectAsWithStorageProvider(frame, storageProvider);
      }}
    />
  );
}

interface ShareDialogProps extends ClosableDialogProps {
  project: Project;
  initialTab: ShareDialogTab | null;
}

export function ShareDialog({ project, initialTab, onClose }: ShareDialogProps) {
  const { frame } = useMainFrame();
  const fileMetadata = useMainFrameState(({ currentFileMetadata }) => currentFileMetadata);
  const { variant } = frame.getServices();
  return variant.renderShareDialog({
    project,
    onClose,
    projectKey: getTrustKey(fileMetadata ?? getUnsavedFile(project.getProjectUuid())),
    async onSaveProject() {
      await waitForSave(frame);
      // A publication goes on when another project is opened.
      return frame.store.getState().currentProject === project ? saveProject(frame) : undefined;
    },
    confirmPackaging: () => confirmPackaging(frame),
    cloudProjectId: getCloudProjectIdFromFileMetadata(
      variant.getStorageProvider().internalName,
      fileMetadata,
    ),
    initialTab,
  });
}

interface NewProjectDialogProps extends ClosableDialogProps {
  example?: ExampleShortHeader;
}

export function NewProjectDialog({ example, onClose }: NewProjectDialogProps) {
  const { frame } = useMainFrame();
  const isProjectOpening = useMainFrameState(({ loader }) => loader !== null);
  return (
    <ProjectPreCreationDialog
      key={example?.slug}
      example={example}
      storageProviders={frame.getServices().variant.storageProviders}
      isProjectOpening={isProjectOpening}
      onCreateEmptyProject={(setup) => void createEmptyProject(frame, setup)}
      onCreateFromExample={(exampleShortHeader, newProjectSetup) =>
        void createProjectFromExample(frame, { exampleShortHeader, newProjectSetup })
      }
      onClose={onClose}
      renderGames={(examples, onSelectExample) =>
        (hasService('asset') || hasService('shop')) && (
          <Suspense>
            <GamesToRemix
              examples={examples}
              disabled={isProjectOpening}
              onSelectExample={onSelectExample}
              onClose={onClose}
            />
          </Suspense>
        )
      }
    />
  );
}
