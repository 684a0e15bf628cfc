import type { Project } from '@core/library';
import type { ExampleShortHeader } from '@editor/storage/bundledTemplates';
import { ProjectPreCreationDialog } from '@editor/storage/ProjectPreCreationDialog';
import { t } from '@foundation/i18n';
import { isDesktop } from '@foundation/optionalRequire';
import type { ShareDialogTab } from '../MainFrameProps';
import { createEmptyProject, createProjectFromExample } from '../project/createProject';
import { chooseProjectOf } from '../project/openProject';
import { saveProject } from '../project/saveProject';
import { saveProjectAsWithStorageProvider } from '../project/saveProjectAs';
import { useMainFrame, useMainFrameState } from '../state/MainFrameContext';
import { ChooseStorageProviderDialog, desktopAppPlaceholder } from './ChooseStorageProviderDialog';
import type { ClosableDialogProps } from './frameDialogRegistry';

export function OpenFromStorageDialog({ onClose }: ClosableDialogProps) {
  const { frame } = useMainFrame();
  const { storageProviders } = frame.getServices().variant;
  return (
    <ChooseStorageProviderDialog
      title={t('Choose where to load the project from')}
      hint={
        isDesktop
          ? undefined
          : t('You can find the games saved in this browser in the Create section of the homepage.')
      }
      storageProviders={[
        ...storageProviders.filter(({ hiddenInOpenDialog }) => !hiddenInOpenDialog),
        ...(isDesktop ? [] : [desktopAppPlaceholder]),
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
      storageProviders={storageProviders.filter(({ hiddenInSaveDialog }) => !hiddenInSaveDialog)}
      onClose={onClose}
      onChooseProvider={(requestedStorageProvider) => {
        onClose();
        void saveProjectAsWithStorageProvider(frame, { requestedStorageProvider });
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
  const isSavingProject = useMainFrameState((state) => state.isSavingProject);
  const { variant } = frame.getServices();
  return variant.renderShareDialog({
    project,
    fileMetadata,
    isSavingProject,
    onClose,
    onSaveProject: () => saveProject(frame),
    storageProvider: variant.getStorageProvider(),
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
    />
  );
}
