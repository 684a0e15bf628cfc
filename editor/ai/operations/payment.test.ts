/*
 * Checks that the consent to pay with credits is kept per user and outlasts a change of account.
 */
import { makeUser } from '@editor/account/testing/makeUser';
import type { Limits } from '@editor/services/usage';
import { PreferencesStore } from '@foundation/preferences/PreferencesStore';
import { expect, it } from 'vitest';
import { makeAiChats, setAccess } from '../AiChats';
import { getPayment, switchToCredits } from './payment';

it('spends the credits only of the user who has agreed to that', () => {
  // The quota is used up and 100 credits easily cover a price of 1, so `canSend` depends on the
  // consent alone.
  const limits = {
    quotas: { 'consumed-ai-credits': { limitReached: true } },
    credits: { userBalance: { amount: 100 }, prices: { 'ai-request': { priceInCredits: 1 } } },
  } as unknown as Limits;
  const unused = () => Promise.reject(new Error('This is not needed here.'));
  const chats = makeAiChats(
    { authenticatedUser: makeUser({ limits }), preferences: new PreferencesStore(), loadHost: unused },
    unused,
  );
  const canSendAs = (userId: string) => {
    setAccess(chats, 'online service', userId);
    return getPayment(chats).canSend;
  };
  expect(canSendAs('ada')).toBe(false);
  switchToCredits(chats);
  // Only "ada" was signed in when credits were switched on, so "ben" is still refused, and "ada"
  // needn't agree again.
  expect(['ada', 'ben', 'ada'].map(canSendAs)).toEqual([true, false, true]);
});
