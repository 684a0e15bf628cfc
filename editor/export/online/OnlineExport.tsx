/*
 * Chooses what the online export shows for a build type. Signed-out users get only the prompt, so
 * neither export component is mounted and none of their hooks run. Signed-in users see the notices
 * first, then WebPublication for web builds or PackageExport with the matching exporter for the
 * other types. The remaining props pass through unchanged to either one.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { CreateAccountOrLoginPrompt } from '@editor/account/CreateAccountOrLoginPrompt';
import type { BuildType } from '@editor/services/build';
import type { Game } from '@editor/services/game';
import { t } from '@foundation/i18n';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { UnsavedChangesNotice } from '../internal/UnsavedChangesNotice';
import { onlineExporters } from './onlineExporters';
import { PackageExport } from './PackageExport';
import type { OnlineExportProps } from './useOnlineBuild';
import { WebPublication } from './WebPublication';

/**
 * The project key and the dashboard callback go only to the web publication, and saving only to
 * the notice about unsaved changes. A game owned by somebody else brings a warning here but does
 * not block the export.
 */
interface OnlineExportScreenProps extends OnlineExportProps {
  type: BuildType;
  projectKey: string;
  onSaveProject(): Promise<unknown>;
  onOpenGameDashboard(game: Game): void;
}

/** Exports a game with the build service, which needs an account. */
export function OnlineExport({
  type,
  projectKey,
  onSaveProject,
  onOpenGameDashboard,
  ...props
}: OnlineExportScreenProps) {
  const isSignedIn = useAuthenticatedUser(({ session }) => session !== null);
  if (!isSignedIn)
    return (
      <CreateAccountOrLoginPrompt
        message={t('Create an account or login first to export your game using online services.')}
      />
    );
  return (
    <ColumnStack noMargin>
      {props.registration.gameAvailabilityError === 'not-owned' && (
        <NoticeMessage kind="warning">
          {t(
            "The project currently opened is registered online but you don't have access to it. A link or file will be created but the game will not be registered.",
          )}
        </NoticeMessage>
      )}
      <UnsavedChangesNotice onSaveProject={onSaveProject} />
      {type === 'web-build' ? (
        <WebPublication {...props} projectKey={projectKey} onOpenGameDashboard={onOpenGameDashboard} />
      ) : (
        <PackageExport {...props} exporter={onlineExporters[type]} />
      )}
    </ColumnStack>
  );
}
