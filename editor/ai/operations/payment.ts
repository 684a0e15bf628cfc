import type { Limits } from '@editor/services/usage';
import { delay } from '@foundation/async/delay';
import { usePreference } from '@foundation/preferences/usePreference';
import { type AiChats, useAiChatsState } from '../AiChats';
import { aiPreferences } from '../preferences';

/** What the limits say about requests to the AI. */
export const getAiLimits = (limits: Limits | null) => ({
  quota: limits?.quotas['consumed-ai-credits'] ?? null,
  price: limits?.credits.prices['ai-request']?.priceInCredits ?? null,
  availableCredits: limits?.credits.userBalance.amount ?? 0,
});

export const canSendAiRequest = (
  { quota, price, availableCredits }: ReturnType<typeof getAiLimits>,
  usesCredits: boolean,
): boolean => !quota?.limitReached || (usesCredits && (price === null || availableCredits >= price));

/** Whether the user has chosen to go on with credits once the quota is used up. */
export function useUsesCredits(): boolean {
  const choices = usePreference(aiPreferences.automaticallyUseCreditsForAiRequests);
  const userId = useAiChatsState((state) => state.userId);
  return userId !== null && !!choices[userId];
}

export function switchToCredits({ store, preferences }: AiChats): void {
  const { userId } = store.getState();
  if (userId) preferences.setEntry(aiPreferences.automaticallyUseCreditsForAiRequests, userId, true);
}

/** How the next message is paid. The user's own provider has neither a quota nor prices here. */
export function getPayment({ store, authenticatedUser, preferences }: AiChats): {
  canSend: boolean;
  payWithCredits: boolean;
  /** A price is known. */
  hasPrice: boolean;
} {
  const { access, userId } = store.getState();
  if (access === 'own provider') return { canSend: true, payWithCredits: false, hasPrice: false };
  const limits = getAiLimits(authenticatedUser.store.getState().limits);
  const hasPrice = limits.price !== null;
  const choices = preferences.get(aiPreferences.automaticallyUseCreditsForAiRequests);
  return {
    canSend: canSendAiRequest(limits, userId !== null && !!choices[userId]),
    payWithCredits: !!limits.quota?.limitReached && hasPrice,
    hasPrice,
  };
}

/** In milliseconds. What shows it would flash otherwise. */
const shortestRefresh = 2000;

/** Looks up what the user may still ask. Never rejects. */
export async function refreshLimits({ store, authenticatedUser }: AiChats): Promise<void> {
  if (store.getState().access !== 'online service') return;
  store.update({ isRefreshingLimits: true });
  await Promise.all([authenticatedUser.refresh('limits'), delay(shortestRefresh)]);
  store.update({ isRefreshingLimits: false });
}

/** Quotas and credits have changed, but the service needs a moment to know. */
export async function refreshLimitsSoon(chats: AiChats): Promise<void> {
  await delay(500);
  await refreshLimits(chats);
}
