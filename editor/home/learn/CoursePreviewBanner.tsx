import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import type { Course, CourseChapter } from '@editor/services/learning';
import { i18n, t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { selectLocalizedText } from '@foundation/text/selectLocalizedText';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { CardPicture } from '@ui/cards/ThumbnailCard';
import { Chip } from '@ui/chips/Chip';
import { CheckIcon } from '@ui/icons/icons';
import { CardWidget } from '@ui/layout/CardWidget';
import { Surface } from '@ui/layout/Surface';
import { CompletionProgressBar } from '@ui/status/CompletionProgressBar';
import { LoadingPlaceholder } from '@ui/status/LoadingPlaceholder';
import { RetryPlaceholder } from '@ui/status/RetryPlaceholder';
import { Text } from '@ui/text/Text';
import { useWindowSize } from '@ui/window/useWindowSize';
import { Award, Circle, Lock } from 'lucide-react';
import { useEffect } from 'react';
import { useCourses } from './Courses';
import {
  type CourseCompletion,
  findFirstPreviewedChapter,
  getChapterCompletion,
  getCourseCompletion,
  isChapterComplete,
} from './courseProgress';
import { getCourseTitle } from './courseTexts';
import { getOrdinal } from './tutorialCategories';

const tilesCounts = { small: 2, medium: 4, large: 4, xlarge: 5 };

/** Recommends a course, with the chapters where the user is and the badge at its end. */
export function CoursePreviewBanner({ course, onOpen }: { course: Course; onOpen: () => void }) {
  const courses = useCourses();
  const content = useStoreValue(courses.store, ({ contents }) => contents[course.id]);
  const hasFailed = useStoreValue(courses.store, ({ contentErrors }) => !!contentErrors[course.id]);
  const { isMobile, isLandscape, windowSize } = useWindowSize();
  const isMissing = !content && !hasFailed;
  useEffect(() => {
    if (isMissing) void courses.fetchContent(course.id);
  }, [isMissing, courses, course.id]);

  const { chaptersTargetCount } = course;
  const completion = content && getCourseCompletion(chaptersTargetCount, content.chapters, content.progress);
  const isColumn = isMobile && !isLandscape;
  const tilesCount = Math.min(tilesCounts[windowSize], chaptersTargetCount);
  const first = content
    ? findFirstPreviewedChapter(chaptersTargetCount, content.chapters, content.progress, tilesCount)
    : 0;
  return (
    <CardWidget size="banner">
      <div style={{ display: 'flex', flexDirection: isColumn ? 'column' : 'row', gap: 16, padding: 16 }}>
        <div
          style={{
            display: 'flex',
            flexDirection: 'column',
            gap: 8,
            flex: isColumn ? undefined : '0 0 220px',
          }}
        >
          <Chip size="small" label={t('Recommended for you')} style={{ alignSelf: 'flex-start' }} />
          <Text size="block-title" noMargin>
            {getCourseTitle(course)}
          </Text>
          <CardPicture src={selectLocalizedText(i18n, course.imageUrlByLocale)} />
        </div>
        <div style={{ display: 'flex', flexDirection: 'column', gap: 12, flex: 1, minWidth: 0 }}>
          <Summary course={course} completion={completion} />
          {content && (
            <div style={{ display: 'flex', gap: 8 }}>
              {Array.from({ length: tilesCount }, (_, tile) => first + tile).map((index) => (
                <CourseChapterTitle
                  key={index}
                  course={course}
                  chapter={content.chapters[index]}
                  index={index}
                  isComplete={isChapterComplete(
                    getChapterCompletion(content.chapters[index], content.progress),
                  )}
                />
              ))}
            </div>
          )}
          {isMissing && <LoadingPlaceholder />}
          {!content && hasFailed && (
            <RetryPlaceholder onRetry={() => void courses.fetchContent(course.id)}>
              {t("Can't load the course. Verify your internet connection or try again later.")}
            </RetryPlaceholder>
          )}
          <BadgeLine course={course} completion={completion} onOpen={onOpen} />
        </div>
      </div>
    </CardWidget>
  );
}

interface CompletionProps {
  course: Course;
  /** Missing until it is known. */
  completion: CourseCompletion | undefined;
}

const Summary = ({ course, completion }: CompletionProps) => (
  <div style={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 8 }}>
    <Text noMargin>{t('{0} chapters', { 0: course.chaptersTargetCount })}</Text>
    {completion && (
      <span style={{ display: 'flex', alignItems: 'center', gap: 8, flex: '1 1 120px' }}>
        <CompletionProgressBar value={100 * completion.percentage} />
        <Text noMargin color="secondary">
          {`${completion.completedChapters}/${completion.chapters}`}
        </Text>
      </span>
    )}
    <Text noMargin color="secondary">
      {selectLocalizedText(i18n, course.levelByLocale)} • {t('{0} weeks', { 0: course.durationInWeeks })}
    </Text>
  </div>
);

interface CourseChapterTitleProps {
  course: Course;
  /** Missing until it is published. */
  chapter: CourseChapter | undefined;
  index: number;
  isComplete: boolean;
}

function CourseChapterTitle({ course, chapter, index, isComplete }: CourseChapterTitleProps) {
  const getStatus = () => {
    if (!chapter) return null;
    if (chapter.isLocked)
      return (
        <span style={{ display: 'flex', alignItems: 'center', gap: 4 }}>
          <Lock size={16} aria-hidden />
          <Text noMargin size="body-small">
            {t('Unlock with the full course')}
          </Text>
        </span>
      );
    if (isComplete) return <CheckIcon htmlColor="var(--theme-success-color)" titleAccess={t('Finished')} />;
    if (chapter.isFree && course.isLocked) return <Chip size="small" color="success" label={t('Free!')} />;
    return <Circle size={20} aria-hidden />;
  };
  return (
    <Surface
      background="light"
      style={{ display: 'flex', flexDirection: 'column', gap: 4, flex: 1, minWidth: 0, padding: 8 }}
    >
      <span style={{ display: 'flex', alignItems: 'center', minHeight: 24 }}>{getStatus()}</span>
      <Text noMargin size="body-small" color="secondary">
        {`${getOrdinal(index) || index + 1} ${t('Chapter')}`}
      </Text>
      <Text noMargin color={chapter && !chapter.isLocked ? 'primary' : 'secondary'}>
        {chapter ? chapter.shortTitle || chapter.title : t('Coming soon')}
      </Text>
    </Surface>
  );
}

/** The badge for the whole course, and the button that leads there. */
function BadgeLine({ course, completion, onOpen }: CompletionProps & { onOpen: () => void }) {
  const achievementId = `course-${course.id}`;
  const isEarned = useAuthenticatedUser(
    ({ badges }) => !!badges?.some((badge) => badge.achievementId === achievementId),
  );
  const iconUrl = useAuthenticatedUser(
    ({ achievements }) => achievements?.find(({ id }) => id === achievementId)?.iconUrl,
  );
  const { percentage = 0 } = completion ?? {};
  const getText = () => {
    if (isEarned) return t('Congrats on finishing this course!');
    return percentage === 1 ? t('Complete all tasks to claim your badge') : t('Earn an exclusive badge');
  };
  const getLabel = () => {
    if (percentage === 0) return t('Start learning');
    return percentage === 1 ? t('Open') : t('Keep learning');
  };
  return (
    <div style={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 8, marginTop: 'auto' }}>
      {isEarned && iconUrl ? (
        <img src={iconUrl} alt={t('Course badge')} width={32} height={32} />
      ) : (
        <Award size={32} aria-hidden style={{ opacity: 0.5 }} />
      )}
      <Text noMargin style={{ flex: 1 }}>
        {getText()}
      </Text>
      <RaisedButton primary label={getLabel()} onClick={onOpen} />
    </div>
  );
}
