/*
 * Registers a game around its export, and turns a failure into a console entry instead of an
 * exception. Reaching the limit of registered games also opens a message box, as the user can do
 * something about that.
 */
import type { GameRegistrationState } from '@editor/games/useGameRegistration';
import { t } from '@foundation/i18n';
import { showErrorBox } from '@foundation/messageBoxes';
import { extractWebApiError } from '@foundation/services/WebApiError';

/** Never rejects: a game that can't be registered is exported all the same. */
export async function registerGame({ registerGameIfNeeded }: GameRegistrationState): Promise<void> {
  try {
    await registerGameIfNeeded();
  } catch (rawError) {
    console.error('Error while registering the game.', rawError);
    // An error without this exact code, or without a web API error in it, ends here with the log
    // entry.
    if (extractWebApiError(rawError)?.code !== 'game-creation/too-many-games') return;
    const texts = [
      t(
        'You have reached the maximum number of games you can register! You can unregister games in your Games Dashboard.',
      ),
      t('A link or file will be created but the game will not be registered.'),
    ];
    showErrorBox({ message: texts.join('\n\n'), errorId: 'too-many-games-register' });
  }
}
