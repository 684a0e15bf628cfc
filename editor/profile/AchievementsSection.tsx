/*
 * Shows how many achievements the user owns and, once there is at least one badge, a scrolling
 * list of all achievements. Both lists come from the authenticated user's state, and a placeholder
 * stands in until both are there. The list joins them by achievement id to tell owned, new and
 * locked entries apart. Meanwhile an observer on the section's outer element waits until the
 * section has stayed in view long enough and then marks the badges as seen, which is what the dots
 * of new entries depend on.
 */
import { AuthenticatedUserContext, useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { compareAchievementsByUnlockDate, markBadgesAsSeen } from '@editor/account/badges';
import type { Achievement, Badge } from '@editor/services/user';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { i18n, t } from '@foundation/i18n';
import { selectLocalizedText } from '@foundation/text/selectLocalizedText';
import { TrophyIcon } from '@ui/icons/icons';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { DotBadge } from '@ui/status/DotBadge';
import { LoadingPlaceholder } from '@ui/status/LoadingPlaceholder';
import { Text } from '@ui/text/Text';
import { Lock } from 'lucide-react';
import { type RefObject, useContext, useEffect, useMemo, useRef } from 'react';

const LockIcon = outlineIcon(Lock);
/**
 * The time without interruption that the section has to stay in view.
 */
const timeToSeeMs = 5000;

/** Marks the badges as seen once the element has been on the screen for some time. */
function useMarkBadgesAsSeen(element: RefObject<HTMLElement | null>): void {
  const user = useContext(AuthenticatedUserContext);
  // The effect below depends on this callback. Its stable identity keeps a new user value from
  // running the effect again, which would restart the countdown.
  const markAsSeen = useStableCallback(() => void markBadgesAsSeen(user));
  useEffect(() => {
    // The section renders its outer element during loading too, so the ref is already set when the
    // effect first runs.
    if (!element.current) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    // Reports once at the start and then whenever the visible share crosses 80 percent.
    const observer = new IntersectionObserver(
      ([entry]) => {
        // Every report cancels the running countdown, so times in view don't add up: 3 seconds in
        // view, scrolling away and coming back means waiting the full 5 seconds again.
        clearTimeout(timer);
        if (!entry?.isIntersecting) return;
        timer = setTimeout(() => {
          // Disconnecting first means that no later report can start another countdown, so one run
          // of the effect marks the badges at most once.
          observer.disconnect();
          markAsSeen();
        }, timeToSeeMs);
      },
      { threshold: 0.8 },
    );
    observer.observe(element.current);
    // Leaving the page before the time is up cancels the timer, and the badges stay unseen.
    return () => {
      clearTimeout(timer);
      observer.disconnect();
    };
  }, [element, markAsSeen]);
}

export function AchievementsSection() {
  const achievements = useAuthenticatedUser((state) => state.achievements);
  const badges = useAuthenticatedUser((state) => state.badges);
  const section = useRef<HTMLDivElement>(null);
  useMarkBadgesAsSeen(section);
  return (
    <div ref={section}>
      <Text size="block-title">{t('Achievements')}</Text>
      {!achievements || !badges ? (
        <LoadingPlaceholder />
      ) : (
        <ResponsiveRowStack noMargin alignItems="center">
          <div style={{ flex: 1, display: 'flex', flexDirection: 'column', alignItems: 'center' }}>
            <TrophyIcon color="secondary" fontSize="large" />
            <Text size="block-title" align="center">
              {t('{owned}/{all} achievements', { owned: badges.length, all: achievements.length })}
              {badges.length === 0 && ` ${t('(yet!)')}`}
            </Text>
          </div>
          {badges.length > 0 && <AchievementsList achievements={achievements} badges={badges} />}
        </ResponsiveRowStack>
      )}
    </div>
  );
}

function AchievementsList({ achievements, badges }: { achievements: Achievement[]; badges: Badge[] }) {
  const entries = useMemo(() => {
    // Gives each achievement its badge without searching the list again. Should two badges name
    // the same achievement, the later one wins.
    const badgesById = new Map(badges.map((badge) => [badge.achievementId, badge]));
    // The map makes a new array, so the sort, which works in place, doesn't reorder the
    // achievements in the shared state.
    return achievements
      .map((achievement) => {
        const badge = badgesById.get(achievement.id);
        const unlockTime = Date.parse(badge?.unlockedAt ?? '');
        // An unreadable date becomes null instead of an invalid Date. The entry still counts as
        // owned, but its row shows no date.
        const unlockedAt = Number.isNaN(unlockTime) ? null : new Date(unlockTime);
        // Ownership depends on the badge alone, not on its date. The strict comparison with false
        // means that an achievement without a badge, or a badge that doesn't say whether it was
        // seen, gets no dot.
        return { ...achievement, isOwned: !!badge, isNew: badge?.seen === false, unlockedAt };
      })
      .sort(compareAchievementsByUnlockDate);
  }, [achievements, badges]);
  return (
    <div style={{ flex: 2, maxHeight: 250, overflowY: 'auto', paddingRight: 8 }}>
      {entries.map((entry) => (
        <div
          key={entry.id}
          style={{
            display: 'flex',
            justifyContent: 'space-between',
            alignItems: 'center',
            gap: 8,
            padding: '6px 0',
            opacity: entry.isOwned ? 1 : 0.6,
          }}
        >
          <div>
            <DotBadge invisible={!entry.isNew}>
              <Text noMargin size="sub-title">
                {selectLocalizedText(i18n, entry.nameByLocale)}
              </Text>
            </DotBadge>
            <Text noMargin size="body2">
              {selectLocalizedText(i18n, entry.descriptionByLocale)}
            </Text>
          </div>
          {entry.isOwned ? (
            <Text noMargin noShrink>
              {entry.unlockedAt && i18n.date(entry.unlockedAt)}
            </Text>
          ) : (
            <LockIcon fontSize="small" />
          )}
        </div>
      ))}
    </div>
  );
}
