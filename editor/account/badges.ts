import { type Badge, userApi } from '@editor/services/user';
import { extractWebApiError } from '@foundation/services/WebApiError';
import type { AuthenticatedUser } from './AuthenticatedUserContext';

type BadgeOwner = Pick<AuthenticatedUser, 'store' | 'refresh'>;

/** What users achieve in the editor by doing something for the first time. */
export const firstEventAchievementId = 'trivial_first-event';
export const firstBehaviorAchievementId = 'trivial_first-behavior';
export const firstEffectAchievementId = 'trivial_first-effect';
export const firstExtensionAchievementId = 'trivial_first-extension';
export const firstWebExportAchievementId = 'trivial_first-web-export';

/** Null when the user has the badge already, or isn't signed in. Rejects when the service fails. */
export async function createBadgeIfNotOwned(user: BadgeOwner, achievementId: string): Promise<Badge | null> {
  const { badges, session } = user.store.getState();
  if (!badges || !session || badges.some((badge) => badge.achievementId === achievementId)) return null;
  const path = { id: session.userId };
  const badge = await userApi('POST /user/:id/badge', { path, session, body: { achievementId } }).catch(
    (error) => {
      // Another window was faster.
      if (extractWebApiError(error)?.status !== 409) throw error;
      console.warn('Badge already exists');
      return null;
    },
  );
  void user.refresh('badges', 'limits');
  return badge;
}

/** Gives the user a badge for what was just done. Nothing waits for it, and nothing fails with it. */
export function giveBadge(user: BadgeOwner, achievementId: string): void {
  createBadgeIfNotOwned(user, achievementId).catch((error) =>
    console.error(`Couldn't create badge ${achievementId}; `, error),
  );
}

/** Never rejects. */
export async function markBadgesAsSeen(user: BadgeOwner): Promise<void> {
  const { badges, session } = user.store.getState();
  const unseen = badges?.filter(({ seen }) => !seen) ?? [];
  if (!session || unseen.length === 0) return;
  try {
    await userApi('PATCH /user/:id/badge', {
      path: { id: session.userId },
      session,
      body: unseen.map(({ achievementId }) => ({ achievementId, seen: true as const })),
    });
    void user.refresh('badges');
  } catch (error) {
    console.error("Couldn't mark badges as seen: ", error);
  }
}

/** The latest first, then those that are still locked, which keep their order. */
export const compareAchievementsByUnlockDate = (
  a: { unlockedAt: Date | null },
  b: { unlockedAt: Date | null },
): number => (b.unlockedAt?.getTime() ?? 0) - (a.unlockedAt?.getTime() ?? 0);
