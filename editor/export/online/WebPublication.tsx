/*
 * Orders a web build, shows its progress and opens the share dialog once the run has a result. If
 * the game's page is to be updated, the order carries a callback that publishes the finished
 * build; otherwise the build just gets its own link. Publishing asks the publication question with
 * the game as it is known by then, queues behind earlier publications of that game, and passes the
 * updated game to the registration. The queue lives in the module, so it also holds between builds
 * that were ordered from different mounts of the component.
 */
import { AuthenticatedUserContext, useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { getGameUrl } from '@editor/games/gameInfo';
import type { Build } from '@editor/services/build';
import type { Game } from '@editor/services/game';
import type { Session } from '@editor/services/makeServiceClient';
import { hasNoneLeft } from '@editor/services/usage';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { t } from '@foundation/i18n';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Toggle } from '@ui/fields/Toggle';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { Row } from '@ui/layout/Row';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { Gamepad2 } from 'lucide-react';
import { useContext, useEffect, useState } from 'react';
import { usePublicationQuestion } from '../publication/publishedGames';
import { ExportStepProgress } from './BuildStepsProgress';
import { onlinePipelineNames } from './pipelineNames';
import { publishBuild } from './publishBuild';
import { ShareGameDialog } from './ShareGameDialog';
import { type OnlineExportProps, useOnlineBuild } from './useOnlineBuild';

const WebsiteIcon = outlineIcon(Gamepad2);

/** By game: when the build was ordered that this window has published last, known once its publications have ended. */
const publishedOrders = new Map<string, Promise<number>>();

/** Null for a build that has ended after a later one: that one stays on the game's page, if it could be published. */
async function publishLatest(session: Session, { id, createdAt = 0 }: Build, gameId: string) {
  // The first publication of a game starts from 0, so it isn't skipped for its date.
  const earlier = publishedOrders.get(gameId) ?? Promise.resolve(0);
  const publishing = earlier.then((latest) =>
    createdAt < latest ? null : publishBuild(session, gameId, id),
  );
  // The queue is extended before anything is awaited, so a build that ends meanwhile waits for
  // this one. Suppose the build dated 2 ends before the one dated 1. If it gets published, the
  // entry becomes 2 and the build dated 1 is skipped, as 1 < 2. If it fails, the entry falls back
  // to the earlier 0 and the build dated 1 is published after all.
  publishedOrders.set(
    gameId,
    Promise.all([earlier, publishing]).then(
      ([latest]) => Math.max(latest, createdAt),
      () => earlier,
    ),
  );
  return publishing;
}

interface WebPublicationProps extends OnlineExportProps {
  projectKey: string;
  onOpenGameDashboard(game: Game): void;
}

/** Hosts the game on the games website: at a link of its own, and on the game's public page if the user wants that. */
export function WebPublication({ projectKey, onOpenGameDashboard, ...props }: WebPublicationProps) {
  // The context itself is needed here, because publish reads the session from the store when the
  // build ends, not when the component rendered.
  const user = useContext(AuthenticatedUserContext);
  const { run, build, order, isExporting, isBusy } = useOnlineBuild(props, 'web-build');
  const { game, setGame, gameAvailabilityError } = props.registration;
  // A game whose state isn't known may have been taken off the games website.
  const isOwned = game !== null || gameAvailabilityError === 'not-found';
  // While the builds aren't known, the game's page is left alone.
  const hasWebBuilds = props.gameBuilds?.some(({ type }) => type === 'web-build') ?? game !== null;
  // Null until the user moves the toggle; until then the default below applies.
  const [chosenUpdate, setChosenUpdate] = useState<boolean | null>(null);
  // A choice of the user wins over the default, but never over isOwned. By default the page is
  // updated for a first web build and for a game that already has a public one. A game with web
  // builds but no public one starts with the toggle off, so a new build doesn't bring it back
  // unasked.
  const updatesPage = isOwned && (chosenUpdate ?? (!hasWebBuilds || !!game?.publicWebBuildId));
  const [isPublishing, setIsPublishing] = useState(false);
  /** What was chosen when the latest build was launched. */
  const [willUpdatePage, setWillUpdatePage] = useState(false);
  const [isDialogOpen, setIsDialogOpen] = useState(false);

  const askAboutPublishing = usePublicationQuestion(projectKey);
  const mayPublish = (game: Game) =>
    askAboutPublishing({
      id: game.id,
      name: game.gameName,
      url: getGameUrl(game),
      isLive: !!game.publicWebBuildId,
    });
  // The build ends long after the click, so this has to work with the game of a later render, such
  // as one registered in the meantime.
  const publish = useStableCallback(async (build: Build) => {
    const { session } = user.store.getState();
    setIsPublishing(true);
    try {
      // The game may not have been known yet when the build was launched.
      if (session && game && build.status === 'complete' && (await mayPublish(game))) {
        const published = await publishLatest(session, build, game.id);
        // Null means that a later build has kept its place, so the known game stays as it is.
        if (published) setGame(published);
      }
    } catch (error) {
      // The dialog then has the private link.
      console.error('Unable to publish the build:', error);
    }
    // Reached after a failure too, since the error is caught above. Otherwise the button would
    // stay disabled and the dialog would go on loading.
    setIsPublishing(false);
  });
  const launch = async () => {
    // A refusal ends here, before a build is ordered. A game that isn't registered yet can't be
    // asked about now; publish does that once the build is complete.
    if (updatesPage && game && !(await mayPublish(game))) return;
    // The default behind updatesPage can change while the build runs, for instance when that build
    // joins the list, so the loading text relies on this copy.
    setWillUpdatePage(updatesPage);
    void order({ type: 'web-build' }, updatesPage ? { onBuilt: (build) => void publish(build) } : {});
  };

  const orderedId = run.result?.id;
  // Depends on the id alone: a dialog that the user has closed stays closed through later renders,
  // and the next ordered build opens it again.
  useEffect(() => setIsDialogOpen(!!orderedId), [orderedId]);

  const launchLabel = !isOwned
    ? t('Generate a link')
    : !hasWebBuilds
      ? t('Publish game')
      : updatesPage
        ? t('Publish new version')
        : t('Generate a new link');
  // Publishing counts as loading, so the dialog doesn't offer the private link just before the
  // public one is ready.
  const isLoading = isBusy || isPublishing;
  const hasNoBuildsLeft = useAuthenticatedUser(({ limits }) => hasNoneLeft(limits?.quotas['web-build']));
  return (
    <ColumnStack noMargin alignItems="center">
      <Text align="center">
        {t('Your game will be published on the games website. Games can be played from any device.')}
      </Text>
      <WebsiteIcon color="secondary" style={{ fontSize: 48 }} />
      {isExporting ? (
        <div style={{ width: '100%' }}>
          <ExportStepProgress run={run} />
        </div>
      ) : (
        <>
          <Row noMargin justifyContent="center">
            <RaisedButton
              primary
              id={`launch-export-${onlinePipelineNames['web-build']}-button`}
              label={launchLabel}
              disabled={isLoading || hasNoBuildsLeft || props.registration.isLoading}
              onClick={() => launch()}
            />
          </Row>
          {hasNoBuildsLeft && !isLoading && (
            <NoticeMessage kind="warning">
              {t('You have used all your web builds. Try again in some days.')}
            </NoticeMessage>
          )}
          {hasWebBuilds && isOwned && (
            <Toggle
              labelPosition="right"
              label={t('Update game page')}
              toggled={updatesPage}
              onToggle={(_event, toggled) => setChosenUpdate(toggled)}
              disabled={isLoading}
            />
          )}
        </>
      )}
      {build && isDialogOpen && (
        <ShareGameDialog
          build={build}
          game={game}
          loadingText={
            isLoading ? (willUpdatePage ? t('Loading the game...') : t('Loading the game link...')) : null
          }
          onOpenGameDashboard={() => game && onOpenGameDashboard(game)}
          onClose={() => setIsDialogOpen(false)}
        />
      )}
    </ColumnStack>
  );
}
