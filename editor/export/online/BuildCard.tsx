/*
 * Shows one build of a game, with its name, id, date, progress and publication, and lets the user
 * rename or delete it. The card owns only whether the name is being edited; build and game come
 * from the parent, which learns of each change through the callbacks and has to pass the new
 * values back. Renaming and deleting run through the shared update function, which the publication
 * toggle gets too, so that changes don't overlap.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { type Build, buildApi } from '@editor/services/build';
import { type Game, gameApi } from '@editor/services/game';
import { copyTextToSystemClipboard } from '@foundation/Clipboard';
import { i18n, type MessageDescriptor, msg, t } from '@foundation/i18n';
import { IconButton } from '@ui/buttons/IconButton';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { InlineRenameInput } from '@ui/fields/InlineRenameInput';
import { CopyIcon, MoreIcon } from '@ui/icons/icons';
import { Card } from '@ui/layout/Card';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { RowStack } from '@ui/layout/RowStack';
import { ElementWithContextMenu } from '@ui/menus/ElementWithContextMenu';
import { DotBadge } from '@ui/status/DotBadge';
import { Text } from '@ui/text/Text';
import { useState } from 'react';
import { BuildProgressAndActions } from './BuildProgressAndActions';
import { formatBuildDate, getBuildLabel, isOldBuild } from './buildLabels';
import { getBuildTypeInfo } from './buildTypeMetadata';
import { PublicationToggle } from './PublicationToggle';

/**
 * In characters, as the limit of the input field.
 */
const longestName = 50;

/**
 * The date is that of the last update, else of the creation, else the number 0 is formatted.
 */
function BuildTypeAndDate({ build }: { build: Build }) {
  const { label, Icon } = getBuildTypeInfo(build);
  return (
    <RowStack noMargin alignItems="center">
      <Icon fontSize="small" />
      <Text noMargin color="secondary">
        {i18n._(label)} – {formatBuildDate(build.updatedAt ?? build.createdAt ?? 0)}
      </Text>
    </RowStack>
  );
}

/** Runs a change during which others can't be made. When it fails, the user reads the title, and what there is now. */
export type UpdateBuilds = (change: () => Promise<void>, failureTitle: MessageDescriptor) => Promise<void>;

export interface BuildCardProps {
  /**
   * The card never alters this object: a new name arrives as a new build through onBuildUpdated.
   */
  build: Build;
  game: Game;
  onGameUpdated(game: Game): void;
  onBuildUpdated(build: Build): void;
  onBuildDeleted(build: Build): void;
  /** A change of the game, or of any of its builds, is under way. */
  isUpdating: boolean;
  update: UpdateBuilds;
  /**
   * Called only after the clipboard has accepted the text; a failure to copy the id is just
   * logged.
   */
  onCopied(): void;
}

export function BuildCard({
  build,
  game,
  onGameUpdated,
  onBuildUpdated,
  onBuildDeleted,
  isUpdating,
  update,
  onCopied,
}: BuildCardProps) {
  // Without a session, a rename or deletion ends before any request is sent.
  const session = useAuthenticatedUser((user) => user.session);
  const { showDeleteConfirmation } = useAlertDialogs();
  const [isRenaming, setIsRenaming] = useState(false);
  const label = getBuildLabel(build, game);
  // The game stores a single id, so publishing another build there ends this one's highlight with
  // no change to the build itself.
  const isPublic = game.publicWebBuildId === build.id;

  // The field closes first, whatever was typed. A blank name or one equal to the shown label sends
  // nothing: with the label "Beta", typing " Beta " is trimmed to "Beta" and ignored.
  const rename = (typedName: string) => {
    setIsRenaming(false);
    const name = typedName.trim();
    if (!session || !name || name === label) return;
    void update(async () => {
      const options = { path: { id: build.id }, body: { name }, session };
      // Only the name is taken from the answer, as the service may have changed it; the other
      // values stay those of the props.
      onBuildUpdated({ ...build, name: (await buildApi('PATCH /build/:id', options)).name });
    }, msg('Could not update the build name'));
  };

  // The question is asked outside of update, so other changes aren't blocked while the dialog is
  // open. Inside it, the order counts: if the request is rejected, onBuildDeleted isn't reached
  // and the card stays.
  const remove = async () => {
    const isConfirmed = await showDeleteConfirmation({
      title: msg('Delete build'),
      message: msg('You are about to delete this build. Continue?'),
      confirmButtonLabel: msg('Delete'),
    });
    if (!isConfirmed || !session) return;
    await update(async () => {
      await buildApi('DELETE /build/:id', { path: { id: build.id }, session });
      onBuildDeleted(build);
      // Deleting a build that isn't online leaves the game as it was, so there is nothing to
      // fetch.
      if (!isPublic) return;
      // The service takes it off the games website.
      const offline = { ...game, publicWebBuildId: null };
      // The build is already gone at this point. If fetching the game fails, the catch supplies a
      // copy without a public build; otherwise the rejection would be reported as a failed
      // deletion.
      onGameUpdated(await gameApi('GET /game/:id', { path: { id: game.id }, session }).catch(() => offline));
    }, msg('Could not delete the build'));
  };

  // The corner of the header has room for one status: being online comes before being open for
  // feedback, which only web builds show. An old build gets a sentence in place of its progress,
  // downloads and publication toggle, but can still be renamed and deleted from the menu.
  return (
    <Card
      background="medium"
      isHighlighted={isPublic}
      header={
        <RowStack noMargin alignItems="center" justifyContent="space-between" expand>
          <BuildTypeAndDate build={build} />
          {isPublic ? (
            <Text noMargin>{t('Current build online')}</Text>
          ) : (
            game.acceptsBuildComments &&
            build.type === 'web-build' && (
              <DotBadge color="success">
                <Text noMargin>{t('Build open for feedbacks')}</Text>
              </DotBadge>
            )
          )}
        </RowStack>
      }
      cardCornerAction={
        <ElementWithContextMenu
          element={
            <IconButton size="small" tooltip={msg('More options')} disabled={isUpdating}>
              <MoreIcon />
            </IconButton>
          }
          buildMenuTemplate={() => [
            { label: t('Edit build name'), click: () => setIsRenaming(true) },
            { type: 'separator' },
            { label: t('Delete build'), click: () => void remove() },
          ]}
        />
      }
    >
      <ColumnStack noMargin>
        {isRenaming ? (
          <InlineRenameInput initialValue={label} maxLength={longestName} onEndRenaming={rename} />
        ) : (
          <Text noMargin allowSelection size="sub-title">
            {label}
          </Text>
        )}
        <RowStack noMargin alignItems="center">
          <Text noMargin allowSelection color="secondary">
            {build.id}
          </Text>
          <IconButton
            size="small"
            tooltip={msg('Copy')}
            onClick={() =>
              copyTextToSystemClipboard(build.id).then(onCopied, (error) =>
                console.error('Unable to copy the id:', error),
              )
            }
          >
            <CopyIcon fontSize="small" />
          </IconButton>
        </RowStack>
        {isOldBuild(build) ? (
          <Text noMargin>{t("This build is old and the generated games can't be downloaded anymore.")}</Text>
        ) : (
          <BuildProgressAndActions
            build={build}
            onCopyToClipboard={onCopied}
            publication={
              <PublicationToggle
                build={build}
                game={game}
                onGameUpdated={onGameUpdated}
                disabled={isUpdating}
                update={update}
              />
            }
          />
        )}
      </ColumnStack>
    </Card>
  );
}
