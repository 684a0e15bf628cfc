/*
 * Opens the dialog with a game's online builds, or explains why they cannot be shown. The game and
 * the reason for its absence both come from the registration state, and changes made in the dialog
 * go back into it through setGame, so the dialog is rendered again with the new game.
 */
import type { GameAvailabilityError, GameRegistrationState } from '@editor/games/useGameRegistration';
import { type MessageDescriptor, msg, t } from '@foundation/i18n';
import { TextButton } from '@ui/buttons/TextButton';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { useWindowSize } from '@ui/window/useWindowSize';
import { useState } from 'react';
import { BuildsDialog } from './BuildsDialog';

const unavailableTexts: Record<GameAvailabilityError, MessageDescriptor> = {
  'not-found': msg('Register or publish your game first to see its exports.'),
  'not-owned': msg(
    'You are not the owner of this game, ask the owner to add you as an owner to see its exports.',
  ),
  unexpected: msg(
    'Either this game is not registered or you are not its owner, so you cannot see its builds.',
  ),
};

interface ExportsButtonProps {
  registration: GameRegistrationState;
  disabled: boolean;
  /** Builds may have been deleted. */
  onClose(): void;
}

/** Opens the list of a game's online builds. */
export function ExportsButton({ registration, disabled, onClose }: ExportsButtonProps) {
  const { game, setGame, gameAvailabilityError, isLoading } = registration;
  const { isMobile } = useWindowSize();
  const { showAlert } = useAlertDialogs();
  const [isOpen, setIsOpen] = useState(false);
  // The button is disabled while the registration loads, so a missing game here is a result and
  // not just a matter of waiting. If no reason was recorded, the text for 'unexpected' is used.
  const open = () => {
    if (game) setIsOpen(true);
    else
      void showAlert({
        title: msg('Cannot see the exports'),
        message: unavailableTexts[gameAvailabilityError ?? 'unexpected'],
      });
  };
  return (
    <>
      <TextButton
        id="see-all-exports-button"
        edge="start"
        label={isMobile ? t('Exports') : t('See all exports')}
        disabled={disabled || isLoading}
        onClick={open}
      />
      {isOpen && game && (
        <BuildsDialog
          game={game}
          onGameUpdated={setGame}
          onClose={() => {
            setIsOpen(false);
            // Told on each close, whether or not a build was deleted, so the owner can bring its
            // own list up to date.
            onClose();
          }}
        />
      )}
    </>
  );
}
