import { ProjectPreCreationDialog } from '@editor/storage/ProjectPreCreationDialog';
import { ExtensionsSearchDialog } from '@editor/stores/ExtensionsSearchDialog';
import { msg, t } from '@foundation/i18n';
import { createEmptyProject, createProjectFromExample } from '../project/createProject';
import { chooseProjectOf } from '../project/openProject';
import { saveProject } from '../project/saveProject';
import { saveProjectAsWithStorageProvider } from '../project/saveProjectAs';
import { useMainFrame, useMainFrameState } from '../state/MainFrameContext';
import { ChooseStorageProviderDialog } from './ChooseStorageProviderDialog';
import { NotBuiltDialog } from './NotBuiltDialog';

/** The dialog that is open. A new one gets its name in `OpenedDialog`, and its place here. */
export function FrameDialogs() {
  const { frame } = useMainFrame();
  const dialog = useMainFrameState(({ openedDialog }) => openedDialog);
  const project = useMainFrameState(({ currentProject }) => currentProject);
  const fileMetadata = useMainFrameState(({ currentFileMetadata }) => currentFileMetadata);
  const isSavingProject = useMainFrameState((state) => state.isSavingProject);
  const isProjectOpening = useMainFrameState(({ loader }) => loader !== null);
  const { variant } = frame.getServices();
  const onClose = () => frame.store.update({ openedDialog: null });

  switch (dialog?.name) {
    case undefined:
      return null;
    case 'open from storage provider':
      return (
        <ChooseStorageProviderDialog
          title={t('Choose where to load the project from')}
          storageProviders={variant.storageProviders.filter(({ hiddenInOpenDialog }) => !hiddenInOpenDialog)}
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
        project &&
        variant.renderShareDialog({
          project,
          fileMetadata,
          isSavingProject,
          onClose,
          onSaveProject: () => saveProject(frame),
          storageProvider: variant.getStorageProvider(),
          initialTab: dialog.initialTab,
        })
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
      return (
        <NotBuiltDialog
          title={msg('Project properties')}
          message={msg("The properties, the icons and the loading screen of the game can't be changed yet.")}
          onClose={onClose}
        />
      );
    case 'global variables':
      return (
        <NotBuiltDialog
          title={msg('Global variables')}
          message={msg("The variables of the game can't be changed yet.")}
          onClose={onClose}
        />
      );
    case 'scene properties':
      return (
        <NotBuiltDialog
          title={msg('Scene properties')}
          message={msg("The properties of scenes can't be changed yet.")}
          onClose={onClose}
        />
      );
    case 'scene variables':
      return (
        <NotBuiltDialog
          title={msg('Scene variables')}
          message={msg("The variables of scenes can't be changed yet.")}
          onClose={onClose}
        />
      );
    case 'extension search':
      return <ExtensionsSearchDialog onClose={onClose} onCreateNewExtension={dialog.onCreateNewExtension} />;
    case 'preferences':
      return (
        <NotBuiltDialog
          title={msg('Preferences')}
          message={msg("The preferences can't be changed here yet.")}
          onClose={onClose}
        />
      );
    case 'about':
      return (
        <NotBuiltDialog title={msg('About')} message={msg("This page isn't there yet.")} onClose={onClose} />
      );
  }
}
