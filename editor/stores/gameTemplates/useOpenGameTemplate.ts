import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { useProjectFiles } from '@editor/workbench/useProjectFiles';
import { useIsMounted } from '@foundation/hooks/useIsMounted';
import { msg } from '@foundation/i18n';
import { failureAlert } from '@ui/dialogs/failureAlert';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { useState } from 'react';
import { fetchGameTemplate } from './fetchGameTemplate';

/** Starts a new game from a template that the user owns, unless the screen was left before the template had loaded. */
export function useOpenGameTemplate(): { open(id: string): Promise<void>; isLoading: boolean } {
  const session = useAuthenticatedUser((user) => user.session);
  const { onOpenTemplateOfLesson } = useProjectFiles();
  const { showAlert } = useAlertDialogs();
  const isMounted = useIsMounted();
  const [isLoading, setIsLoading] = useState(false);

  const open = async (id: string) => {
    if (!session) return;
    setIsLoading(true);
    try {
      const url = await fetchGameTemplate(session, id);
      if (isMounted.current) onOpenTemplateOfLesson({ id, url, kind: 'game-template' });
    } catch (error) {
      console.error('Unable to load the game template:', error);
      if (isMounted.current) await showAlert(failureAlert(msg('Unable to create the project'), error));
    } finally {
      setIsLoading(false);
    }
  };
  return { open, isLoading };
}
