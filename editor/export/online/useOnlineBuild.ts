import type { Project } from '@core/library';
import { type AuthenticatedUser, AuthenticatedUserContext } from '@editor/account/AuthenticatedUserContext';
import { firstWebExportAchievementId, giveBadge } from '@editor/account/badges';
import { EventsFunctionsExtensionsContext } from '@editor/extensions/EventsFunctionsExtensionsContext';
import type { GameRegistrationState } from '@editor/games/useGameRegistration';
import { edit } from '@editor/project/edits/edit';
import type { Build, BuildChoice, BuildType } from '@editor/services/build';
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

/**
 * Runs the work for whoever is signed in now, and returns their session with its result. Rejects if they have signed out
 * meanwhile: somebody else may have signed in, or they may have begun the same work again.
 */
async function runForSameUser<Result>({ store }: AuthenticatedUser, work: () => Promise<Result>) {
  let { session } = store.getState();
  const stopFollowing = store.subscribe(() => {
    if (store.getState().session?.userId !== session?.userId) session = null;
  });
  try {
    const result = await work();
    if (!session) throw new NotLoggedInError();
    return { session, result };
  } finally {
    stopFollowing();
  }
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
  const build = orderedBuild && updatedBuild?.id === orderedBuild.id ? updatedBuild : orderedBuild;

  // An order whose answer nobody waits for could be given twice.
  useEffect(() => {
    setIsNavigationDisabled(isExporting);
    // The user may be logged out meanwhile.
    return () => setIsNavigationDisabled(false);
  }, [isExporting, setIsNavigationDisabled]);
  useEffect(() => void user.refresh('limits'), [user]);
  const watcher = useRef(new BuildsWatcher());
  useEffect(() => () => watcher.current.stop(), []);

  const refresh = () => {
    void user.refresh('limits');
    void refreshGameBuilds();
  };
  const follow = (build: Build, onBuilt: OrderOptions['onBuilt']) =>
    (onBuilt ? new BuildsWatcher() : watcher.current).start({
      builds: [build],
      getSession: () => user.store.getState().session,
      onBuildUpdated(build) {
        setUpdatedBuild(build);
        if (build.status === 'pending') return;
        refresh();
        onBuilt?.(build);
      },
      onBuildDeleted(build) {
        forgetResult(build);
        refresh();
      },
    });

  const order = (choice: BuildChoice, { payWithCredits = false, newVersion, onBuilt }: OrderOptions = {}) =>
    launch(project, async ({ onStep, updateStepProgress }) => {
      const { session, result: key } = await runForSameUser(user, async () => {
        onStep('register');
        await registerGame(registration);
        if (newVersion)
          edit({ kind: 'properties', place: { project } }, () => project.setVersion(newVersion));
        const { profile } = user.store.getState();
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
        return key;
      });
      const build = await orderBuild(session, choice, {
        gameId: project.getProjectUuid(),
        key,
        gameName: project.getName(),
        gameVersion: project.getVersion(),
        payWithCredits,
      });
      follow(build, onBuilt);
      refresh();
      if (choice.type === 'web-build') giveBadge(user, firstWebExportAchievementId);
      return build;
    });

  return { run, build, order, isExporting, isBusy: isExporting || build?.status === 'pending' };
}
