/*
 * Creates the chats of the window and offers them, along with the AI forms, to the components
 * below through two contexts. Separate effects keep the chats in step with the user's access,
 * leave a project when it is closed or replaced, and load the code that follows the chats as soon
 * as there is a request. The host that acts on the editor is imported on demand as well.
 */
import { AiChatsContext, makeAiChats } from '@editor/ai/AiChats';
import { followAccess, makeServiceAccess } from '@editor/ai/access';
import { leaveProject } from '@editor/ai/operations/leaveProject';
import { askAiForms } from '@editor/ai/standAlone/askAiForms';
import { AskAiFormsContext } from '@editor/storage/AskAiFormsContext';
import { loadOnce } from '@foundation/async/loadOnce';
import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { fetchCode } from '@foundation/loadLater';
import { type ReactNode, useEffect } from 'react';
import type { Frame } from '../state/Frame';

/** The assistant's chats of the window. Their work in the background is only loaded once there is a chat. */
export function AiChatsProvider({ frame, children }: { frame: Frame; children: ReactNode }) {
  const chats = useLazyValue(() => {
    const { authenticatedUser, preferences } = frame.getServices();
    return makeAiChats(
      {
        authenticatedUser,
        preferences,
        loadHost: loadOnce(async () => (await import('./makeAiHost')).makeAiHost(frame)),
      },
      makeServiceAccess(authenticatedUser, preferences),
    );
  });

  useEffect(() => followAccess(chats), [chats]);

  useEffect(() => {
    // Remembers the project as of the previous store update. Going from A to B or from A to none
    // leaves A; going from none to A leaves nothing, and updates that keep A are ignored.
    let project = frame.store.getState().currentProject;
    return frame.store.subscribe(() => {
      const { currentProject } = frame.store.getState();
      if (project && currentProject !== project) leaveProject(chats);
      project = currentProject;
    });
  }, [frame, chats]);

  useEffect(() => {
    // The unmount can come while the first request is awaited or the code is loading. The flag
    // then keeps followChats from starting, and if it has already started, stop ends it.
    let hasEnded = false;
    let stop = (): void => {};
    chats.store
      .waitFor(({ aiRequests }) => aiRequests.size > 0)
      .then(() =>
        fetchCode(
          () => import('@editor/ai/followChats'),
          () => !hasEnded,
        ),
      )
      .then(({ followChats }) => {
        if (!hasEnded) stop = followChats(chats);
      })
      .catch((error) => console.error('The assistant could not start:', error));
    return () => {
      hasEnded = true;
      stop();
    };
  }, [chats]);
  return (
    <AiChatsContext value={chats}>
      <AskAiFormsContext value={askAiForms}>{children}</AskAiFormsContext>
    </AiChatsContext>
  );
}
