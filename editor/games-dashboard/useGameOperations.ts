/*
 * Registers and unregisters games, and deletes and restores cloud projects, for the user who is
 * signed in. An operation first asks what it has to ask, then hands its requests to run, which
 * supplies the session, keeps the busy state and turns a rejection into an alert and null. After a
 * success the operation itself brings the lists of games or projects up to date; after a failure
 * run does so for both. The busy state and the message belong to the component that uses the hook,
 * so two components don't share them.
 */
import { AuthenticatedUserContext } from '@editor/account/AuthenticatedUserContext';
import { registrationErrorTexts } from '@editor/games/registrationErrors';
import { useUserGames } from '@editor/games/UserGames';
import { type Game, gameApi } from '@editor/services/game';
import type { Session } from '@editor/services/makeServiceClient';
import { type CloudProject, projectApi } from '@editor/services/project';
import type { FileMetadataAndStorageProviderName } from '@editor/storage/StorageProvider';
import { cloudStorageProviderName } from '@editor/storage/storageProviderNames';
import { useProjectFileState, useProjectFiles } from '@editor/workbench/useProjectFiles';
import { type MessageDescriptor, msg, t } from '@foundation/i18n';
import { extractWebApiError, type WebApiError } from '@foundation/services/WebApiError';
import { escapeMarkdown } from '@foundation/text/escapeMarkdown';
import { failureAlert } from '@ui/dialogs/failureAlert';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { useContext, useState } from 'react';

interface QuestionOptions {
  /** The caller has asked. */
  skipConfirmation?: boolean;
}

/** What users can do to their games and projects. All report their failures, and none rejects. */
export interface GameOperations {
  /** One of them runs, and no other should begin. */
  isBusy: boolean;
  /** Says what was done. */
  message: string | null;
  /**
   * A message stays until this is called or until the next deletion or restoration succeeds.
   */
  hideMessage(): void;
  /** Returns whether it is done. */
  unregisterGame(gameId: string, options?: QuestionOptions): Promise<boolean>;
  /** Null when it can't be registered. */
  registerProject(file: FileMetadataAndStorageProviderName): Promise<Game | null>;
  /** Does nothing for files that are stored elsewhere. */
  deleteCloudProject(file: FileMetadataAndStorageProviderName, options?: QuestionOptions): Promise<void>;
  /**
   * Brings back the project only: its game isn't registered again here.
   */
  restoreCloudProject(project: CloudProject): Promise<void>;
}

/**
 * What an alert says about an operation that failed. Without a message, run builds the alert from
 * the title and the error itself.
 */
interface Failure {
  title: MessageDescriptor;
  /** What the user can do about this refusal, if it is known. */
  message?: MessageDescriptor;
}

/**
 * Only the refusal over leaderboards has a text of its own. Any other error, or null, leaves the
 * message undefined.
 */
const getUnregistrationFailure = (error: WebApiError | null): Failure => ({
  title: msg('Unable to unregister the game'),
  message:
    error?.code === 'game-deletion/leaderboards-exist'
      ? msg(
          'You cannot unregister a game that has active leaderboards. To delete them, access the player services, and delete them one by one.',
        )
      : undefined,
});

/**
 * A reason known by its code goes before the status: a 403 with a known code shows the text for
 * that code, while a 403 with any other is taken to mean that the game belongs to someone else.
 */
function getRegistrationFailure(error: WebApiError | null): Failure {
  const knownReason = registrationErrorTexts[error?.code ?? ''];
  if (error?.status === 403 && !knownReason)
    return {
      title: msg('Game already registered'),
      message: msg(
        "This game is registered online but you don't have access to it. Ask the owner of the game to add your account to the list of owners to be able to manage it.",
      ),
    };
  return { title: msg('Unable to register the game'), message: knownReason };
}

const getDeletionFailure = (error: WebApiError | null): Failure => ({
  title: msg('Unable to delete the project'),
  message: error?.status === 403 ? msg("You don't have permissions to delete this project.") : undefined,
});

/**
 * Too many projects is the only case with its own title, since the user can do something about it.
 * An expired window keeps the general title and gets an explanation.
 */
function getRestorationFailure(error: WebApiError | null): Failure {
  if (error?.code === 'project-restoration/too-many-projects')
    return {
      title: msg('Too many projects'),
      message: msg(
        'You have reached the maximum number of projects. Delete or unpublish some of them, then try again.',
      ),
    };
  return {
    title: msg('Unable to restore the project'),
    message:
      error?.code === 'project-restoration/restoration-window-expired'
        ? msg('This project was deleted too long ago to be restored.')
        : undefined,
  };
}

export function useGameOperations(): GameOperations {
  const user = useContext(AuthenticatedUserContext);
  const userGames = useUserGames();
  const { closeDeletedProject } = useProjectFiles();
  const { fileMetadata } = useProjectFileState();
  const { showAlert, showConfirmation, showDeleteConfirmation } = useAlertDialogs();
  // Nothing in this hook checks it before an operation begins: holding back a second one is up to
  // the caller.
  const [isBusy, setIsBusy] = useState(false);
  const [message, setMessage] = useState<string | null>(null);

  /** Null when nobody is signed in, or when it failed. */
  async function run<Result>(
    operation: (session: Session) => Promise<Result>,
    logMessage: string,
    getFailure: (error: WebApiError | null) => Failure,
  ): Promise<Result | null> {
    // Read when the operation runs and not when the component rendered, because a dialog may have
    // been open for a while in between.
    const { session } = user.store.getState();
    // Ends without an alert and before the busy state is set, so there is nothing to undo.
    if (!session) return null;
    setIsBusy(true);
    try {
      // The await matters: if the promise were returned as it is, its rejection would bypass the
      // catch, and the busy state would end while the request still runs.
      return await operation(session);
    } catch (error) {
      console.error(logMessage, error);
      // Only the answer may have been lost: what is shown must be what there is now.
      void userGames.fetchGamesAgain();
      user.onCloudProjectsChanged();
      // This message is the text of the alert, and hides the state of the same name within the
      // block.
      const { title, message } = getFailure(extractWebApiError(error));
      // Not awaited, so that the operation ends and the busy state is cleared while the alert is
      // still open.
      void showAlert(message ? { title, message } : failureAlert(title, error));
      return null;
    } finally {
      setIsBusy(false);
    }
  }

  return {
    isBusy,
    message,
    hideMessage: () => setMessage(null),

    async unregisterGame(gameId, { skipConfirmation } = {}) {
      const isConfirmed =
        skipConfirmation ||
        (await showConfirmation({
          title: msg('Unregister game'),
          message: msg(
            "Are you sure you want to unregister this game?{0}If you haven't saved it, it will disappear from your games dashboard and you won't get access to player services, unless you register it again.",
            { 0: '\n\n' },
          ),
        }));
      // False stands for a refusal by the user, a missing session and a failure alike, so callers
      // can't tell them apart.
      if (!isConfirmed) return false;
      const unregister = async (session: Session) => {
        try {
          await gameApi('DELETE /game/:id', { path: { id: gameId }, session });
        } catch (error) {
          // Another window was faster.
          if (extractWebApiError(error)?.status !== 404) throw error;
        }
        // Also reached after a 404: the game is gone, as was wanted, so it leaves the list and
        // counts as done. Every other error has been thrown on to run by now.
        userGames.onGameUnregistered(gameId);
        // Needed because run answers null for a failure: without a value of its own, a success
        // would look the same.
        return true;
      };
      return !!(await run(unregister, 'Unable to delete the game:', getUnregistrationFailure));
    },

    async registerProject({ fileMetadata: { gameId, name }, storageProviderName }) {
      // A profile that isn't there gives an empty author and doesn't stop the registration.
      const author = user.store.getState().profile?.username ?? '';
      // The open project may not be stored anywhere yet.
      const savedStatus = storageProviderName ? 'saved' : 'draft';
      const register = async (session: Session) => {
        // Thrown inside the operation and not before it, so that run reports it with an alert like
        // any other failure.
        if (!gameId) throw new Error(t('The project has no id. Save it, then try again.'));
        return userGames.register({ id: gameId, name: name ?? '', author, savedStatus }, session);
      };
      return run(register, 'Unable to register the game.', getRegistrationFailure);
    },

    async deleteCloudProject(file, { skipConfirmation } = {}) {
      if (file.storageProviderName !== cloudStorageProviderName) return;
      const { fileIdentifier: id, name } = file.fileMetadata;
      const projectName = name || t('Unknown game');
      const isOpen = fileMetadata?.fileIdentifier === id;
      // Asked even when the caller has already asked, since that question needn't have mentioned
      // unsaved changes. Without skipConfirmation the user answers both questions in turn, and
      // declining either one leaves everything as it was.
      if (isOpen) {
        const isConfirmed = await showConfirmation({
          title: msg('Project is opened'),
          message: msg(
            'You are about to delete the project {projectName}, which is currently opened. If you proceed, the project will be closed and you will lose any unsaved changes. Do you want to proceed?',
            { projectName: escapeMarkdown(projectName) },
          ),
          confirmButtonLabel: msg('Continue'),
        });
        if (!isConfirmed) return;
      }
      if (!skipConfirmation) {
        // Translated once and used both in the text and for the comparison, so the word to type is
        // the one the user reads.
        const confirmText = t('delete');
        const isConfirmed = await showDeleteConfirmation({
          title: msg('Permanently delete the project?'),
          message: msg('Project {projectName} will be deleted. You will no longer be able to access it.', {
            projectName: escapeMarkdown(projectName),
          }),
          fieldMessage: msg('To confirm, type "{translatedConfirmText}"', {
            translatedConfirmText: confirmText,
          }),
          confirmText,
          confirmButtonLabel: msg('Delete project'),
        });
        if (!isConfirmed) return;
      }
      // The order counts. When the service refuses, the rejection skips all that follows, so the
      // open project, its changes and its autosave are kept.
      const remove = async (session: Session) => {
        await projectApi('DELETE /project/:id', { path: { id }, session });
        user.onCloudProjectsChanged();
        // Not before it is deleted: its unsaved changes are lost.
        if (isOpen) await closeDeletedProject(id);
        // Imported only here, so the module for saving isn't loaded by the dashboard just for
        // using this hook.
        const { forgetAutosave } = await import('@editor/storage/cloud/saveCloudProject');
        await forgetAutosave(session, id);
        // Set last, so it appears only when the steps before it have succeeded.
        setMessage(t('{projectName} has been deleted.', { projectName }));
      };
      await run(remove, 'Unable to delete the project:', getDeletionFailure);
    },

    async restoreCloudProject({ id, name }) {
      const restore = async (session: Session) => {
        await projectApi('POST /project/:id/action/restore', { path: { id }, body: {}, session });
        // Awaited so that the refresh has ended before the message appears and the busy state is
        // cleared. If it rejects, the user gets the alert and no message.
        await user.refresh('cloudProjects');
        setMessage(t('{0} has been restored.', { 0: name }));
      };
      await run(restore, 'Unable to restore the project:', getRestorationFailure);
    },
  };
}
