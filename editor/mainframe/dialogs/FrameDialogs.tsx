import { ProjectPreCreationDialog } from '@editor/storage/ProjectPreCreationDialog';
import { ExtensionsSearchDialog } from '@editor/stores/ExtensionsSearchDialog';
import { t } from '@foundation/i18n';
import { loadLater } from '@foundation/loadLater';
import { isDesktop } from '@foundation/optionalRequire';
import { ErrorBoundary } from '@ui/errors/ErrorBoundary';
import { Suspense } from 'react';
import { AboutDialog } from '../about/AboutDialog';
import { DiagnosticReportDialog } from '../diagnostics/DiagnosticReportDialog';
import { MemoryTrackerRegistryDialog } from '../diagnostics/MemoryTrackerRegistryDialog';
import { LanguageDialog } from '../preferences/LanguageDialog';
import { createEmptyProject, createProjectFromExample } from '../project/createProject';
import { chooseProjectOf } from '../project/openProject';
import { saveProject } from '../project/saveProject';
import { saveProjectAsWithStorageProvider } from '../project/saveProjectAs';
import { useMainFrame, useMainFrameState } from '../state/MainFrameContext';
import { ChooseStorageProviderDialog, desktopAppPlaceholder } from './ChooseStorageProviderDialog';

const ProfileDialog = loadLater(async () => (await import('@editor/profile/ProfileDialog')).ProfileDialog);
// Its list of shortcuts comes with the commands of every editor.
const PreferencesDialog = loadLater(
  async () => (await import('../preferences/PreferencesDialog')).PreferencesDialog,
);
const ProjectDialogs = loadLater(async () => (await import('./ProjectDialogs')).ProjectDialogs);

/** The open dialog. To add one, add its name to `OpenedDialog` and a case here. */
export function FrameDialogs() {
  const { frame } = useMainFrame();
  const dialog = useMainFrameState(({ openedDialog }) => openedDialog);
  const project = useMainFrameState(({ currentProject }) => currentProject);
  const fileMetadata = useMainFrameState(({ currentFileMetadata }) => currentFileMetadata);
  const isSavingProject = useMainFrameState((state) => state.isSavingProject);
  const isProjectOpening = useMainFrameState(({ loader }) => loader !== null);
  const updateStatus = useMainFrameState((state) => state.updateStatus);
  const { variant } = frame.getServices();
  const onClose = () => frame.store.update({ openedDialog: null });

  if (!dialog) return null;
  switch (dialog.name) {
    case 'open from storage provider':
      return (
        <ChooseStorageProviderDialog
          title={t('Choose where to load the project from')}
          hint={
            isDesktop
              ? undefined
              : t('You can find the games saved in this browser in the Create section of the homepage.')
          }
          storageProviders={[
            ...variant.storageProviders.filter(({ hiddenInOpenDialog }) => !hiddenInOpenDialog),
            ...(isDesktop ? [] : [desktopAppPlaceholder]),
          ]}
          onClose={onClose}
          onChooseProvider={(storageProvider) => {
            onClose();
            void chooseProjectOf(frame, storageProvider);
          }}
        />
      );
    case 'save to storage provider':
      return (
        <ChooseStorageProviderDialog
          title={t('Choose where to save the project to')}
          storageProviders={variant.storageProviders.filter(({ hiddenInSaveDialog }) => !hiddenInSaveDialog)}
          onClose={onClose}
          onChooseProvider={(requestedStorageProvider) => {
            onClose();
            void saveProjectAsWithStorageProvider(frame, { requestedStorageProvider });
          }}
        />
      );
    case 'share':
      return (
        project && (
          <Suspense>
            {variant.renderShareDialog({
              project,
              fileMetadata,
              isSavingProject,
              onClose,
              onSaveProject: () => saveProject(frame),
              storageProvider: variant.getStorageProvider(),
              initialTab: dialog.initialTab,
            })}
          </Suspense>
        )
      );
    case 'new project':
      return (
        <ProjectPreCreationDialog
          key={dialog.example?.slug}
          example={dialog.example}
          storageProviders={variant.storageProviders}
          isProjectOpening={isProjectOpening}
          onCreateEmptyProject={(setup) => void createEmptyProject(frame, setup)}
          onCreateFromExample={(exampleShortHeader, newProjectSetup) =>
            void createProjectFromExample(frame, { exampleShortHeader, newProjectSetup })
          }
          onClose={onClose}
        />
      );
    case 'project properties':
    case 'global variables':
    case 'scene properties':
    case 'scene variables':
      return (
        project && (
          <Suspense>
            <ProjectDialogs project={project} dialog={dialog} />
          </Suspense>
        )
      );
    case 'diagnostic report':
      return project && <DiagnosticReportDialog project={project} onClose={onClose} />;
    case 'memory tracker':
      return <MemoryTrackerRegistryDialog onClose={onClose} />;
    case 'extension search':
      return (
        project && (
          <ExtensionsSearchDialog
            project={project}
            onClose={onClose}
            onCreateNewExtension={dialog.onCreateNewExtension}
          />
        )
      );
    case 'preferences':
      return (
        <ErrorBoundary componentTitle={t('Preferences')} scope="preferences" onClose={onClose} showOnTop>
          <PreferencesDialog
            renderProjectsFolderPicker={variant.renderProjectsFolderPicker}
            onClose={onClose}
          />
        </ErrorBoundary>
      );
    case 'profile':
      return (
        <Suspense>
          <ProfileDialog onClose={onClose} />
        </Suspense>
      );
    case 'language':
      return <LanguageDialog onClose={onClose} />;
    case 'about':
      return (
        <ErrorBoundary componentTitle={t('About dialog')} scope="about" onClose={onClose} showOnTop>
          <AboutDialog updateStatus={updateStatus} onClose={onClose} />
        </ErrorBoundary>
      );
  }
}
