/*
 * Takes a game from the launch button to a finished build: it is registered, exported, uploaded
 * and ordered, and the build is then watched until it ends. The run holds the build as it was
 * ordered, and a separate state holds its latest update, from which the shown build is put
 * together. The session is read once at the start and used to the end, so the user who launched is
 * the one who pays. Limits and the list of builds are refreshed after the order and again when the
 * build ends or is deleted.
 */
import type { Project } from '@core/library';
import { AuthenticatedUserContext } from '@editor/account/AuthenticatedUserContext';
import { firstWebExportAchievementId, giveBadge } from '@editor/account/badges';
import { EventsFunctionsExtensionsContext } from '@editor/extensions/EventsFunctionsExtensionsContext';
import type { GameRegistrationState } from '@editor/games/useGameRegistration';
import { edit } from '@editor/project/edits/edit';
import type { Build, BuildChoice, BuildType } from '@editor/services/build';
import type { Session } from '@editor/services/makeServiceClient';
import { i18n } from '@foundation/i18n';
import { NotLoggedInError } from '@foundation/services/WebApiError';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { useContext, useEffect, useRef, useState } from 'react';
import { registerGame } from '../internal/registerGame';
import { useExportRun } from '../internal/useExportRun';
import { BuildsWatcher } from './BuildsWatcher';
import { orderBuild } from './orderBuild';
import { onlinePipelineNames } from './pipelineNames';
import type { UploadGame } from './uploadGame';

export interface OnlineExportProps {
  project: Project;
  uploadGame: UploadGame;
  registration: GameRegistrationState;
  /** The user's builds of the game. Null until they have loaded. */
  gameBuilds: readonly Build[] | null;
  refreshGameBuilds(): Promise<void>;
  setIsNavigationDisabled(isDisabled: boolean): void;
}

interface OrderOptions {
  payWithCredits?: boolean;
  /** The game gets it before it is exported. */
  newVersion?: string | null;
  /** Called once the build has ended, even if the user has left the screen meanwhile. */
  onBuilt?(build: Build): void;
}

/** Exports and uploads a game, orders one build of it, and follows that. */
export function useOnlineBuild(
  { project, uploadGame, registration, refreshGameBuilds, setIsNavigationDisabled }: OnlineExportProps,
  type: BuildType,
  target?: Parameters<UploadGame>[1],
) {
  const user = useContext(AuthenticatedUserContext);
  const { ensureLoadSucceeded } = useContext(EventsFunctionsExtensionsContext);
  const { showConfirmation } = useAlertDialogs();
  const { run, launch, forgetResult, isExporting } = useExportRun<Build>(onlinePipelineNames[type]);
  const [updatedBuild, setUpdatedBuild] = useState<Build | null>(null);
  const orderedBuild = run.result ?? null;
  // An update counts only for the build of the current run. After a second launch, one left over
  // from the first has another id and is ignored.
  const build = orderedBuild && updatedBuild?.id === orderedBuild.id ? updatedBuild : orderedBuild;

  // An order whose answer nobody waits for could be given twice.
  useEffect(() => {
    setIsNavigationDisabled(isExporting);
    // The user may be logged out meanwhile.
    return () => setIsNavigationDisabled(false);
  }, [isExporting, setIsNavigationDisabled]);
  // The limits may have changed since they were loaded, so they are fetched anew when the screen
  // opens.
  useEffect(() => void user.refresh('limits'), [user]);
  const watcher = useRef(new BuildsWatcher());
  // Ends the watching that belongs to the screen. Watchers made for `onBuilt` aren't touched.
  useEffect(() => () => watcher.current.stop(), []);

  const refresh = () => {
    void user.refresh('limits');
    void refreshGameBuilds();
  };
  // With `onBuilt`, the build gets a watcher of its own that isn't stopped on leaving the screen,
  // as the caller is promised an answer. Otherwise the shared one is used and ends with the
  // screen.
  const follow = (session: Session, build: Build, onBuilt: OrderOptions['onBuilt']) =>
    (onBuilt ? new BuildsWatcher() : watcher.current).start({
      builds: [build],
      session,
      onBuildUpdated(build) {
        setUpdatedBuild(build);
        // While the build is pending, only the shown state changes. Limits, list and `onBuilt`
        // wait for its end, whether it succeeded or not.
        if (build.status === 'pending') return;
        refresh();
        onBuilt?.(build);
      },
      onBuildDeleted(build) {
        // Without its result the run has no build any more, so `isBusy` becomes false and the user
        // can launch again. `onBuilt` isn't called.
        forgetResult(build);
        refresh();
      },
    });

  const order = (choice: BuildChoice, { payWithCredits = false, newVersion, onBuilt }: OrderOptions = {}) =>
    launch(project, async ({ onStep, updateStepProgress }) => {
      // Read from the store at launch and not again: somebody else may sign in during a long
      // upload, and must not be charged.
      const { session, profile } = user.store.getState();
      if (!session) throw new NotLoggedInError();
      onStep('register');
      await registerGame(registration);
      // Has to come before the upload, so that the archive contains the new version, and
      // `getVersion()` below gives the same one to the order.
      if (newVersion) edit({ kind: 'properties', place: { project } }, () => project.setVersion(newVersion));
      const key = await uploadGame(
        { project, exportState: null, i18n, showConfirmation, updateStepProgress },
        target,
        {
          fallbackAuthor: profile && { id: profile.id, username: profile.username ?? '' },
          ensureLoadSucceeded,
          onStep,
        },
      );
      onStep('waiting-for-build');
      // Reached only with the key of a finished upload. If registering, exporting or uploading
      // fails, no build is ordered and no credits are spent.
      const build = await orderBuild(session, choice, {
        gameId: project.getProjectUuid(),
        key,
        gameName: project.getName(),
        gameVersion: project.getVersion(),
        payWithCredits,
      });
      follow(session, build, onBuilt);
      // The order may have used up credits or a build of the limits, and the list lacks the new
      // build.
      refresh();
      if (choice.type === 'web-build') giveBadge(user, firstWebExportAchievementId);
      // Becomes the result of the run, from which `orderedBuild` is taken.
      return build;
    });

  // `isExporting` ends with the order, while `isBusy` lasts until the build is no longer pending.
  return { run, build, order, isExporting, isBusy: isExporting || build?.status === 'pending' };
}
