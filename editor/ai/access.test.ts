import type { AuthenticatedUserState } from '@editor/account/AuthenticatedUserContext';
import { makeUser } from '@editor/account/testing/makeUser';
import { ProductConfig } from '@foundation/ProductConfig';
import { PreferencesStore } from '@foundation/preferences/PreferencesStore';
import { expect, it, onTestFinished } from 'vitest';
import { isAssistantOffered, makeAiChats } from './AiChats';
import { followAccess } from './access';

it('offers no assistant to students from whom their teacher has taken it', () => {
  ProductConfig.servicesUrl = 'https://services.example';
  onTestFinished(() => {
    ProductConfig.servicesUrl = '';
  });
  const authenticatedUser = makeUser({ session: { userId: 'dan' } as AuthenticatedUserState['session'] });
  const unused = () => Promise.reject(new Error('This is not needed here.'));
  const chats = makeAiChats(
    { authenticatedUser, preferences: new PreferencesStore(), loadHost: unused },
    unused,
  );
  onTestFinished(followAccess(chats));
  const isOfferedWhenHidden = (hideAskAi: boolean) => {
    const limits = { capabilities: { classrooms: { hideAskAi } } } as AuthenticatedUserState['limits'];
    authenticatedUser.store.update({ limits });
    return isAssistantOffered(chats.store.getState());
  };
  expect([false, true, false].map(isOfferedWhenHidden)).toEqual([true, false, true]);
});
