/*
 * Connects the signed-in user's session with the opening of a project; without a session a call
 * does nothing.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { useProjectFiles } from '@editor/workbench/useProjectFiles';
import { fetchGameTemplate } from './fetchGameTemplate';

/** Starts a new game from a template that the user owns. */
export function useOpenGameTemplate(): (id: string) => void {
  const session = useAuthenticatedUser((user) => user.session);
  const { onOpenTemplateOfLesson } = useProjectFiles();
  return (id) => {
    if (!session) return;
    onOpenTemplateOfLesson({
      id,
      // A function, so that loading starts only when it is called, with a signal that can cancel
      // it.
      url: (signal) => fetchGameTemplate(session, id, signal),
      kind: 'game-template',
    });
  };
}
