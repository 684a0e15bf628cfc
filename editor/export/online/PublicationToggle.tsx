/*
 * Renders a switch that makes one web build the public build of its game, or leaves the game
 * without one. The switch keeps no state of its own: it compares the build's id with the game's
 * publicWebBuildId, so it moves once the parent passes a changed game. A click first asks for
 * confirmation, then hands the request to the parent's update together with the message for a
 * failure, and the game that comes back goes to onGameUpdated.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import type { Build } from '@editor/services/build';
import type { Game } from '@editor/services/game';
import { msg, t } from '@foundation/i18n';
import { escapeMarkdown } from '@foundation/text/escapeMarkdown';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { Toggle } from '@ui/fields/Toggle';
import type { UpdateBuilds } from './BuildCard';
import { getBuildLabel } from './buildLabels';
import { publishBuild } from './publishBuild';

interface PublicationToggleProps {
  build: Build;
  game: Game;
  onGameUpdated(game: Game): void;
  disabled: boolean;
  update: UpdateBuilds;
}

/** Whether a web build is the one that the game's public page has. */
export function PublicationToggle({ build, game, onGameUpdated, disabled, update }: PublicationToggleProps) {
  const session = useAuthenticatedUser((user) => user.session);
  const { showConfirmation } = useAlertDialogs();
  const isPublic = game.publicWebBuildId === build.id;

  const toggle = async () => {
    // The label comes from free text, so characters that Markdown would read as formatting are
    // escaped.
    const values = { build: escapeMarkdown(getBuildLabel(build, game)) };
    const isConfirmed = await showConfirmation({
      title: isPublic ? msg('Unpublish this build?') : msg('Publish this build?'),
      message: isPublic
        ? msg('"{build}" will be unpublished on the games website. Continue?', values)
        : msg(
            '"{build}" will be the new build of this game published on the games website. Continue?',
            values,
          ),
    });
    if (!isConfirmed || !session) return;
    // Null in place of a build id leaves the game with no public build.
    await update(
      async () => onGameUpdated(await publishBuild(session, game.id, isPublic ? null : build.id)),
      msg('Unable to update the game'),
    );
  };

  return (
    <Toggle
      labelPosition="right"
      label={t('Publish this build on the games website')}
      toggled={isPublic}
      onToggle={() => void toggle()}
      disabled={disabled}
    />
  );
}
