/*
 * Draws the card of a guided lesson: a picture, the texts, a level and the state of the lesson. It
 * keeps no state of its own; progress, lock and click handler come from the caller. The duration
 * does double duty, as it sets the level and is shown by LessonState until the lesson has been
 * begun.
 */
import { i18n, t } from '@foundation/i18n';
import { Chip } from '@ui/chips/Chip';
import { CardWidget } from '@ui/layout/CardWidget';
import { CompletionProgressBar } from '@ui/status/CompletionProgressBar';
import { Text } from '@ui/text/Text';
import { useWindowSize } from '@ui/window/useWindowSize';
import { Lock } from 'lucide-react';
import type { GuidedLesson } from './guidedLessons';
import { levels } from './levels';

/**
 * Both limits are inclusive: 2 minutes is still beginner, 5 is intermediate and 6 is advanced. A
 * lesson without a duration arrives here as 0 and so gets the beginner level.
 */
const getLevel = (minutes: number) => {
  if (minutes <= 2) return levels.beginner;
  return minutes <= 5 ? levels.intermediate : levels.advanced;
};

interface GuidedLessonCardProps {
  /**
   * The duration is optional for cards that stand for no single lesson, such as the one shown at
   * the end of the Fling game tutorial.
   */
  lesson: Omit<GuidedLesson, 'id' | 'durationInMinutes'> & { durationInMinutes?: number };
  /** In percent. */
  progress: number;
  /** Another one comes first. */
  isLocked?: boolean;
  /**
   * Turns off the click but keeps the illustration, whereas isLocked turns off the click and also
   * swaps in the lock and a grey background.
   */
  disabled?: boolean;
  size?: 'large' | 'banner';
  onClick: () => void;
}

export function GuidedLessonCard({
  lesson,
  progress,
  isLocked,
  disabled,
  size = 'large',
  onClick,
}: GuidedLessonCardProps) {
  const { isMobile } = useWindowSize();
  const { Illustration, durationInMinutes = 0, keyPoints } = lesson;
  const level = getLevel(durationInMinutes);
  // Needs its capital letter, since JSX takes a lowercase name for an HTML element.
  const Picture = isLocked ? Lock : Illustration;
  return (
    <CardWidget size={size} disabled={disabled || isLocked} onClick={onClick}>
      <div
        style={{
          display: 'grid',
          placeItems: 'center',
          height: isMobile ? 90 : 130,
          background: isLocked ? '#6b6b75' : 'linear-gradient(135deg, #7046EC, #4F28CD)',
          color: 'white',
        }}
      >
        <Picture size={isMobile ? 44 : 64} strokeWidth={1.4} aria-hidden />
      </div>
      <div style={{ display: 'flex', flexDirection: 'column', flex: 1, gap: 4, padding: '8px 16px 12px' }}>
        <Text size="sub-title" noMargin>
          {i18n._(lesson.title)}
        </Text>
        <Text noMargin color="secondary" displayAsBlockContainer style={{ flex: 1 }}>
          {i18n._(isMobile ? lesson.shortDescription : lesson.description)}
          {keyPoints && (
            <ul style={{ margin: '8px 0', paddingLeft: 20 }}>
              {keyPoints.map((point) => (
                <li key={point.id}>{i18n._(point)}</li>
              ))}
            </ul>
          )}
        </Text>
        <div style={{ display: 'flex', alignItems: 'center', justifyContent: 'space-between', gap: 8 }}>
          <Chip
            size="small"
            variant="outlined"
            label={i18n._(level.label)}
            style={{ borderColor: level.color }}
          />
          <LessonState progress={progress} minutes={durationInMinutes} />
        </div>
      </div>
    </CardWidget>
  );
}

/**
 * Shows one thing at a time: "Finished" at 100, a bar with "40%" at 40, and the duration at 0.
 */
function LessonState({ progress, minutes }: { progress: number; minutes: number }) {
  const { isMobile } = useWindowSize();
  // Has to come before the next check, which 100 would pass too.
  if (progress === 100) return <Chip size="small" color="success" label={t('Finished')} />;
  if (progress > 0)
    return (
      <span style={{ display: 'flex', alignItems: 'center', gap: 6, flex: 1, maxWidth: 120 }}>
        {`${progress}%`}
        <CompletionProgressBar value={progress} />
      </span>
    );
  // 0 stands for a lesson without a duration, so there is nothing to announce.
  if (minutes === 0) return null;
  const text = isMobile
    ? t('{durationInMinutes} min.', { durationInMinutes: minutes })
    : t('{minutes, plural, one {1 minute} other {# minutes}}', { minutes });
  return <Chip size="small" label={text} />;
}
