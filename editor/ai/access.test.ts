/*
 * Checks that the chats follow the user of the window, by changing the user's store and reading
 * the chats' state right after. Each test starts from chats that already follow a logged in user.
 * No service or host is contacted: both are functions that reject.
 */
import type { AuthenticatedUserState } from '@editor/account/AuthenticatedUserContext';
import { makeUser } from '@editor/account/testing/makeUser';
import { ProductConfig } from '@foundation/ProductConfig';
import { PreferencesStore } from '@foundation/preferences/PreferencesStore';
import { expect, it, onTestFinished } from 'vitest';
import { isAssistantOffered, makeAiChats, newChatKey } from './AiChats';
import { followAccess } from './access';
import { setDraft } from './operations/aiRequestStorage';

const makeSession = (userId: string) => ({ userId }) as AuthenticatedUserState['session'];

/** The chats of a window in which Dan is logged in. */
function makeChatsOfDan() {
  // The configuration is shared by the whole module, so it is put back after each test.
  ProductConfig.servicesUrl = 'https://services.example';
  onTestFinished(() => {
    ProductConfig.servicesUrl = '';
  });
  const authenticatedUser = makeUser({ session: makeSession('dan') });
  const unused = () => Promise.reject(new Error('This is not needed here.'));
  const chats = makeAiChats(
    { authenticatedUser, preferences: new PreferencesStore(), loadHost: unused },
    unused,
  );
  // What following returns is run at the end of the test, which ends the subscription.
  onTestFinished(followAccess(chats));
  return { chats, authenticatedUser };
}

it('offers no assistant to students from whom their teacher has taken it', () => {
  const { chats, authenticatedUser } = makeChatsOfDan();
  const isOfferedWhenHidden = (hideAskAi: boolean) => {
    const limits = { capabilities: { classrooms: { hideAskAi } } } as AuthenticatedUserState['limits'];
    authenticatedUser.store.update({ limits });
    return isAssistantOffered(chats.store.getState());
  };
  // The third value shows that the assistant comes back once the limit is lifted.
  expect([false, true, false].map(isOfferedWhenHidden)).toEqual([true, false, true]);
});

it('shows nobody what the former user has typed and attached', () => {
  const { chats, authenticatedUser } = makeChatsOfDan();
  setDraft(chats, newChatKey, 'My secret game');
  chats.attachments.addFiles(newChatKey, [new File([], 'secret.png')]);
  const getInput = () => [
    chats.store.getState().drafts.get(newChatKey),
    chats.attachments.getDrafts(newChatKey).map(({ file }) => file.name),
  ];
  expect(getInput()).toEqual(['My secret game', ['secret.png']]);
  // Going straight from one user to another drops the drafts. They would stay only if nobody had
  // been logged in before.
  authenticatedUser.store.update({ session: makeSession('eve') });
  expect(getInput()).toEqual([undefined, []]);
});
