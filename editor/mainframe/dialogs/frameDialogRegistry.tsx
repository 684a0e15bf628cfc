import type { Project } from '@core/library';
import { EndsWithUser } from '@editor/account/EndsWithUser';
import type { ExtensionShortHeader } from '@editor/services/extensionRegistry';
import { useNavigation } from '@editor/workbench/useNavigation';
import { t } from '@foundation/i18n';
import { loadLater } from '@foundation/loadLater';
import { ErrorBoundary } from '@ui/errors/ErrorBoundary';
import type { ReactNode } from 'react';
import { AboutDialog } from '../about/AboutDialog';
import { DiagnosticReportDialog } from '../diagnostics/DiagnosticReportDialog';
import { MemoryTrackerRegistryDialog } from '../diagnostics/MemoryTrackerRegistryDialog';
import { LanguageDialog } from '../preferences/LanguageDialog';
import { useMainFrame, useMainFrameState } from '../state/MainFrameContext';
import type { OpenedDialog, OpenedProjectDialog } from '../state/MainFrameState';
import { NewProjectDialog, OpenFromStorageDialog, SaveToStorageDialog, ShareDialog } from './storageDialogs';

const ExtensionsSearchDialog = loadLater(
  async () => (await import('@editor/stores/extensions/ExtensionsSearchDialog')).ExtensionsSearchDialog,
);
const ExtensionInstallDialog = loadLater(
  async () => (await import('@editor/stores/extensions/ExtensionInstallDialog')).ExtensionInstallDialog,
);
const ProfileDialog = loadLater(async () => (await import('@editor/profile/ProfileDialog')).ProfileDialog);
// Its list of shortcuts comes with the commands of every editor.
const PreferencesDialog = loadLater(
  async () => (await import('../preferences/PreferencesDialog')).PreferencesDialog,
);
const StartInAppTutorialDialog = loadLater(
  async () => (await import('./StartInAppTutorialDialog')).StartInAppTutorialDialog,
);
const LeaderboardReplacerDialog = loadLater(
  async () =>
    (await import('@editor/games/leaderboards/LeaderboardReplacerDialog')).LeaderboardReplacerDialog,
);
const CloudProjectRecoveryDialog = loadLater(
  async () => (await import('../versionHistory/CloudProjectRecoveryDialog')).CloudProjectRecoveryDialog,
);
const SaveRecoveredVersionDialog = loadLater(
  async () => (await import('../versionHistory/SaveRecoveredVersionDialog')).SaveRecoveredVersionDialog,
);
const ProjectDialogs = loadLater(async () => (await import('./ProjectDialogs')).ProjectDialogs);

type DialogName = OpenedDialog['name'];

export interface ClosableDialogProps {
  onClose(): void;
}

export interface FrameDialogProps<Name extends DialogName> extends ClosableDialogProps {
  dialog: Extract<OpenedDialog, { name: Name }>;
  project: Project | null;
}

const renderProjectDialog = ({
  project,
  ...props
}: ClosableDialogProps & { project: Project | null; dialog: OpenedProjectDialog }) =>
  project && <ProjectDialogs project={project} {...props} />;

function Preferences({ onClose }: ClosableDialogProps) {
  const { renderProjectsFolderPicker } = useMainFrame().frame.getServices().variant;
  return (
    <ErrorBoundary componentTitle={t('Preferences')} scope="preferences" onClose={onClose} showOnTop>
      <PreferencesDialog renderProjectsFolderPicker={renderProjectsFolderPicker} onClose={onClose} />
    </ErrorBoundary>
  );
}

/** Shows an extension that the project has from the store. */
function ExtensionDetails(
  props: ClosableDialogProps & { project: Project; extension: ExtensionShortHeader },
) {
  const { onOpenEventsFunctionsExtension } = useNavigation();
  const edit = () => {
    props.onClose();
    onOpenEventsFunctionsExtension(props.extension.name);
  };
  return <ExtensionInstallDialog {...props} onEdit={edit} />;
}

function About({ onClose }: ClosableDialogProps) {
  const updateStatus = useMainFrameState((state) => state.updateStatus);
  return (
    <ErrorBoundary componentTitle={t('About dialog')} scope="about" onClose={onClose} showOnTop>
      <AboutDialog updateStatus={updateStatus} onClose={onClose} />
    </ErrorBoundary>
  );
}

/** Every dialog of the frame, by its name in `OpenedDialog`. Load large ones with `loadLater`. */
export const frameDialogRegistry: { [Name in DialogName]: (props: FrameDialogProps<Name>) => ReactNode } = {
  'open from storage provider': ({ onClose }) => <OpenFromStorageDialog onClose={onClose} />,
  'save to storage provider': ({ onClose }) => <SaveToStorageDialog onClose={onClose} />,
  'new project': ({ dialog, onClose }) => <NewProjectDialog example={dialog.example} onClose={onClose} />,
  share: ({ project, dialog, onClose }) =>
    project && <ShareDialog project={project} initialTab={dialog.initialTab} onClose={onClose} />,
  'project properties': renderProjectDialog,
  'global variables': renderProjectDialog,
  'scene properties': renderProjectDialog,
  'scene variables': renderProjectDialog,
  'extension search': ({ project, dialog, onClose }) =>
    project && (
      <ExtensionsSearchDialog
        project={project}
        onClose={onClose}
        onCreateNewExtension={dialog.onCreateNewExtension}
      />
    ),
  'extension details': ({ project, dialog, onClose }) =>
    project && <ExtensionDetails project={project} extension={dialog.extension} onClose={onClose} />,
  'diagnostic report': ({ project, onClose }) =>
    project && <DiagnosticReportDialog project={project} onClose={onClose} />,
  'memory tracker': ({ onClose }) => <MemoryTrackerRegistryDialog onClose={onClose} />,
  preferences: ({ onClose }) => <Preferences onClose={onClose} />,
  language: ({ onClose }) => <LanguageDialog onClose={onClose} />,
  profile: ({ onClose }) => <ProfileDialog onClose={onClose} />,
  'start in-app tutorial': ({ dialog, onClose }) => (
    <StartInAppTutorialDialog tutorialId={dialog.tutorialId} onClose={onClose} />
  ),
  'replace leaderboards': ({ project, dialog, onClose }) =>
    project && (
      <EndsWithUser>
        <LeaderboardReplacerDialog
          project={project}
          sourceGameId={dialog.sourceGameId}
          leaderboardsToReplace={dialog.leaderboardsToReplace}
          onClose={onClose}
        />
      </EndsWithUser>
    ),
  about: ({ onClose }) => <About onClose={onClose} />,
  'recover cloud project': ({ dialog, onClose }) => (
    <CloudProjectRecoveryDialog fileMetadata={dialog.fileMetadata} onClose={onClose} />
  ),
  'save recovered version': ({ onClose }) => <SaveRecoveredVersionDialog onClose={onClose} />,
};
