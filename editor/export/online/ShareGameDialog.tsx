/*
 * Shows a dialog that first waits for a web build and then offers its link as text, as a QR code
 * and through share buttons. The caller owns the waiting: as long as it passes a loading text and
 * the build hasn't failed, a spinner stands in for the link. Once that is over, the game decides
 * which address is shown, the public page or the build's own, and the private one comes with a
 * notice on how to publish.
 */
import { GameThumbnail } from '@editor/games/GameThumbnail';
import { getGameThumbnailUrl, getGameUrl } from '@editor/games/gameInfo';
import { ShareButtons } from '@editor/games/ShareButtons';
import { type Build, getBuildArtifactUrl } from '@editor/services/build';
import type { Game } from '@editor/services/game';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { RowStack } from '@ui/layout/RowStack';
import { QrCode } from '@ui/media/QrCode';
import { CircularProgress } from '@ui/status/CircularProgress';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { ShareLink } from '@ui/text/ShareLink';
import { Text } from '@ui/text/Text';
import { BuildProgressAndActions } from './BuildProgressAndActions';

interface ShareGameDialogProps {
  build: Build;
  /**
   * Null while no game is known. The link can still be shown then, but without the picture and the
   * dashboard button.
   */
  game: Game | null;
  /** Null once the link leads to the game. */
  loadingText: string | null;
  onOpenGameDashboard(): void;
  onClose(): void;
}

/** Where a web build plays, and what can be done with its link. */
export function ShareGameDialog({
  build,
  game,
  loadingText,
  onOpenGameDashboard,
  onClose,
}: ShareGameDialogProps) {
  // Without a game this compares undefined with the build's id, so the build counts as private.
  const isPublished = game?.publicWebBuildId === build.id;
  // The public page is used only if it has this very build. If it has another one, its address
  // would lead people to a different version.
  const url = isPublished ? getGameUrl(game) : getBuildArtifactUrl(build, 's3Key');
  // Without a thumbnail the dialog also keeps its narrow width, as there is no picture to put
  // beside the link.
  const thumbnailUrl = game && getGameThumbnailUrl(game);
  // A failed build that has no link shows its own progress and actions instead of a spinner that
  // would never end.
  const hasFailed = build.status === 'error';
  // A failure overrules the loading text, so the button reads "Done" even if the caller still
  // passes one.
  const isLoading = loadingText !== null && !hasFailed;

  return (
    <Dialog
      open
      id="export-game-share-dialog"
      title={t('Share your game')}
      maxWidth={thumbnailUrl ? 'md' : 'sm'}
      onRequestClose={onClose}
      actions={[
        game && !isLoading && !hasFailed && (
          <FlatButton
            key="dashboard"
            primary
            label={t('Open Game dashboard')}
            onClick={onOpenGameDashboard}
          />
        ),
        // The build goes on without the dialog.
        <DialogPrimaryButton
          key="done"
          primary={!isLoading}
          label={isLoading ? t('Close') : t('Done')}
          onClick={onClose}
        />,
      ]}
    >
      {isLoading || !url ? (
        hasFailed ? (
          <BuildProgressAndActions build={build} />
        ) : (
          <ColumnStack noMargin alignItems="center">
            <CircularProgress size={40} />
            <Text>{loadingText}</Text>
          </ColumnStack>
        )
      ) : (
        <ColumnStack noMargin>
          <ResponsiveRowStack noMargin>
            {game && thumbnailUrl && (
              <GameThumbnail gameName={game.gameName} thumbnailUrl={thumbnailUrl} fullWidthOnMobile />
            )}
            <div style={{ flex: 1, minWidth: 0 }}>
              <ColumnStack noMargin>
                <ShareLink url={url} withOpenButton />
                <RowStack noMargin alignItems="center">
                  <QrCode url={url} size={100} />
                  <ShareButtons url={url} />
                </RowStack>
              </ColumnStack>
            </div>
          </ResponsiveRowStack>
          {!isPublished && (
            <NoticeMessage kind="info">
              {t('This link is private. You can share it with collaborators, friends or testers.')}
              <br />
              {t("When you're ready, go to the Game Dashboard and publish it on the games website.")}
            </NoticeMessage>
          )}
        </ColumnStack>
      )}
    </Dialog>
  );
}
