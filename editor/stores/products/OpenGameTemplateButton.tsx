/*
 * Renders a button that fetches the address of a template with the user's session and hands it to
 * the handler that opens projects. The button is disabled while this runs, and a failure ends in
 * an alert with the reason.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { getServiceErrorText } from '@editor/services/WebApiError';
import { useProjectFiles } from '@editor/workbench/useProjectFiles';
import { msg, t } from '@foundation/i18n';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { useState } from 'react';
import { fetchGameTemplate } from './fetchGameTemplate';

/** Starts a new game from a template that the user owns. */
export function OpenGameTemplateButton({ id }: { id: string }) {
  const session = useAuthenticatedUser((user) => user.session);
  const { onOpenTemplateOfLesson } = useProjectFiles();
  const { showAlert } = useAlertDialogs();
  const [isLoading, setIsLoading] = useState(false);

  const open = async () => {
    if (!session) return;
    setIsLoading(true);
    try {
      // The address is awaited inside the argument, so a failed fetch skips the handler and goes
      // straight to the catch.
      onOpenTemplateOfLesson({ id, url: await fetchGameTemplate(session, id), kind: 'game-template' });
    } catch (error) {
      console.error('Unable to load the game template:', error);
      await showAlert({
        title: msg('Unable to create the project'),
        message: msg('{reason}', { reason: getServiceErrorText(error) }),
      });
    } finally {
      // The catch waits for the alert first, so after a failure the button stays disabled until
      // showAlert has settled.
      setIsLoading(false);
    }
  };
  return (
    <RaisedButton
      primary
      id="open-game_template"
      label={isLoading ? t('Loading...') : t('Open template')}
      disabled={isLoading}
      onClick={open}
    />
  );
}
