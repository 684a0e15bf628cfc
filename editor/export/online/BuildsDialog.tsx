/*
 * Wraps the list of a game's builds in a dialog that is open for as long as it is mounted, so the
 * owner closes it by no longer rendering it, and passes changes of the game straight up to that
 * owner.
 */
import type { Game } from '@editor/services/game';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { BuildsList } from './BuildsList';

interface BuildsDialogProps {
  game: Game;
  onGameUpdated(game: Game): void;
  onClose(): void;
}

export const BuildsDialog = ({ game, onGameUpdated, onClose }: BuildsDialogProps) => (
  <Dialog
    open
    id="builds-dialog"
    title={t('{0} builds', { 0: game.gameName })}
    minHeight="sm"
    onRequestClose={onClose}
    actions={[<FlatButton key="close" label={t('Close')} onClick={onClose} />]}
    secondaryActions={[<HelpButton key="help" helpPagePath="/publishing" />]}
  >
    <BuildsList game={game} onGameUpdated={onGameUpdated} />
  </Dialog>
);
