/*
 * Works out what keeps the user from having a registered game, and shows the matching step:
 * logging in, registering, asking the owner or trying again. The answers come from the session and
 * from useGameRegistration, and are checked one after the other with early returns. Once the game
 * is there, nothing is rendered.
 */
import type { Project } from '@core/library';
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { CreateAccountOrLoginPrompt } from '@editor/account/CreateAccountOrLoginPrompt';
import { msg, t } from '@foundation/i18n';
import { extractWebApiError } from '@foundation/services/WebApiError';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { failureAlert } from '@ui/dialogs/failureAlert';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { LoadingPlaceholder } from '@ui/status/LoadingPlaceholder';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { RetryPlaceholder } from '@ui/status/RetryPlaceholder';
import { Text } from '@ui/text/Text';
import { useState } from 'react';
import { registrationErrorTexts } from './registrationErrors';
import { useGameRegistration } from './useGameRegistration';

interface GameRegistrationPromptProps {
  project: Project | null;
  onGameRegistered(): void;
}

/** Offers to register the open project where something needs a registered game. */
export function GameRegistrationPrompt({ project, onGameRegistered }: GameRegistrationPromptProps) {
  const isSignedIn = useAuthenticatedUser(({ session }) => !!session);
  const { game, gameAvailabilityError, refreshGame, registerGameIfNeeded } = useGameRegistration(project);
  const { showAlert } = useAlertDialogs();
  const [isRegistering, setIsRegistering] = useState(false);
  // Handles its own failures, so the click handler needs no catch. onGameRegistered runs after the
  // registration has succeeded, but still inside the try: if it throws, that is reported as a
  // failed registration too.
  const register = async () => {
    setIsRegistering(true);
    try {
      await registerGameIfNeeded();
      onGameRegistered();
    } catch (error) {
      console.error('Unable to register the game:', error);
      const title = msg('Unable to register the game');
      // A code that has a text in the table gets that text. Otherwise failureAlert is given the
      // error itself.
      const message = registrationErrorTexts[extractWebApiError(error)?.code ?? ''];
      void showAlert(message ? { title, message } : failureAlert(title, error));
    } finally {
      // Runs after a failure too, so that the button can be pressed again.
      setIsRegistering(false);
    }
  };

  // The early returns start here, after all the hooks, since React needs the same hooks at every
  // render.
  if (!project) return null;
  // Comes before the availability checks, so a signed-out user is asked to log in whatever error
  // the check has left.
  if (!isSignedIn)
    return (
      <CreateAccountOrLoginPrompt
        message={t('Log in to get access to leaderboards, player accounts, analytics and more!')}
      />
    );
  if (gameAvailabilityError === 'not-found')
    return (
      <ColumnStack alignItems="center">
        <NoticeMessage kind="info">
          {t(
            'The project currently opened is not registered online. Register it now to get access to leaderboards, player accounts, analytics and more!',
          )}
        </NoticeMessage>
        <RaisedButton
          primary
          label={t('Register the project')}
          disabled={isRegistering}
          onClick={() => register()}
        />
      </ColumnStack>
    );
  if (gameAvailabilityError === 'not-owned')
    return (
      <NoticeMessage kind="error">
        {t(
          "This game is registered online but you don't have access to it. Ask the owner of the game to add your account to the list of owners to be able to manage it.",
        )}
      </NoticeMessage>
    );
  // Both errors with a known meaning are handled above. What remains says nothing about whether
  // the game is registered, so a new check is offered and not a registration.
  if (gameAvailabilityError)
    return (
      <RetryPlaceholder onRetry={() => void refreshGame()}>
        <Text noMargin>{t("Can't check if the game is registered online.")}</Text>
        <Text noMargin>{t('Verify your internet connection or try again later.')}</Text>
      </RetryPlaceholder>
    );
  // Without an error, a missing game means that the answer is still awaited.
  return game ? null : <LoadingPlaceholder />;
}
