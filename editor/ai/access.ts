/** Finds out who answers the chats of a window. */
import type { AiProviderState } from '@app/channels';
import type { AuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { isAiHidden } from '@editor/account/isAiHidden';
import type { Session } from '@editor/services/makeServiceClient';
import { loadOnce } from '@foundation/async/loadOnce';
import { optionalRequire } from '@foundation/optionalRequire';
import type { Preferences } from '@foundation/preferences/PreferencesStore';
import { hasService } from '@foundation/services/serviceUrls';
import { type AiChats, setAccess } from './AiChats';
import type { ChatService } from './ChatService';
import { resolveEditApproval } from './operations/editApprovals';
import { resetNavigation } from './operations/promptHistory';

/** Owns all chats with the user's own provider: they are kept on this computer, and belong to whoever uses it. */
export const localUserId = 'local';

/** Returns what gives the present service. It is loaded late: the editor's tools come with it. */
export function makeServiceAccess(
  { store }: AuthenticatedUser,
  preferences: Preferences,
): AiChats['getService'] {
  let online: { session: Session; load: AiChats['getService'] } | undefined;
  const loadOwn = loadOnce<ChatService>(async () =>
    (await import('./ownProvider/OwnProviderService')).openOwnProviderService(preferences),
  );
  return () => {
    if (!hasService('generation')) return loadOwn();
    const { session } = store.getState();
    if (!session) return Promise.reject(new Error('Nobody is logged in.'));
    if (online?.session !== session)
      online = {
        session,
        load: loadOnce(async () =>
          (await import('./onlineService/makeOnlineService')).makeOnlineService(session),
        ),
      };
    return online.load();
  };
}

/** Follows the user who is signed in, or the connection to their own AI provider. Returns an unsubscribe function. */
export function followAccess(chats: AiChats): () => void {
  if (hasService('generation')) {
    const { store } = chats.authenticatedUser;
    const update = (): void => {
      const user = store.getState();
      const userId = user.session?.userId ?? null;
      const access = userId === null ? 'signed out' : isAiHidden(user) ? 'nobody' : 'online service';
      const state = chats.store.getState();
      if (state.userId !== userId) {
        // An edit that waits for the former user would hold back those of the next one.
        resolveEditApproval(chats, false);
        resetNavigation(chats);
      }
      if (state.access !== access || state.userId !== userId) setAccess(chats, access, userId);
    };
    update();
    return store.subscribe(update);
  }

  const channels = optionalRequire('channels');
  if (!channels) return () => {};
  // The chats can be read without a connection.
  const update = (state: AiProviderState): void =>
    setAccess(chats, state === 'connected' ? 'own provider' : state, localUserId);
  channels.invoke('ai-provider-get-state').then(update, console.error);
  return channels.on('ai-provider-state', update);
}
