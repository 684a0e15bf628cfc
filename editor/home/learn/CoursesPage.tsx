/*
 * Shows the courses as cards and opens one on a click. WithCourses reads the list from the courses
 * store, fetches it when it is missing and hands it to a render function, so the pages using it
 * needn't deal with loading or errors themselves. CourseCards joins each course with its store
 * listing and the user's progress. A click goes through useOpenCourse, which puts the course id
 * into the learn navigation, where LearnSection picks it up and shows the course.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { useCatalogue } from '@editor/services/Catalogue';
import type { Course } from '@editor/services/learning';
import { BundlePreviewBanner } from '@editor/stores/bundles/BundlePreviewBanner';
import { defaultUsageType, findPrice } from '@editor/stores/products/productPrices';
import { useAreSalesHidden } from '@editor/stores/products/useAreSalesHidden';
import { stores } from '@editor/stores/stores';
import { reportCourseOpened } from '@editor/stores/usageReports';
import { t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { CardGrid } from '@ui/cards/CardGrid';
import { Carousel } from '@ui/cards/Carousel';
import { getColumnsFromWindowSize } from '@ui/cards/cardColumns';
import { ThumbnailCardGrid } from '@ui/cards/ThumbnailCard';
import { SectionContainer, SectionRow } from '@ui/layout/SectionContainer';
import { LoadedContent } from '@ui/status/LoadedContent';
import { Text } from '@ui/text/Text';
import { useWindowSize } from '@ui/window/useWindowSize';
import { type ReactNode, useEffect } from 'react';
import { CourseCard } from './CourseCard';
import { CoursePreviewBanner } from './CoursePreviewBanner';
import { useCourses } from './Courses';
import { getCourseCompletion } from './courseProgress';
import { getReportedCourse } from './courseTexts';
import { useLearnNavigation } from './learnNavigation';

/**
 * Without a course of this id in the list, CoursesPage leaves out the preview banner.
 */
const recommendedCourseId = 'premium-course';

interface WithCoursesProps {
  children: (courses: Course[]) => ReactNode;
  /** For a page of its own, which can be left although there are no courses. */
  onBack?: () => void;
}

/** Loads the courses when they are first shown, and again for another user. */
export function WithCourses({ children, onBack }: WithCoursesProps) {
  const courses = useCourses();
  const all = useStoreValue(courses.store, (state) => state.courses);
  // It may become known after the courses.
  const areSalesHidden = useAreSalesHidden();
  // While nothing is loaded, this stays empty instead of becoming a list, so it still counts as
  // missing below. If sales are hidden and every course is locked, the result is an empty list,
  // which counts as loaded and isn't fetched again.
  const list = areSalesHidden && all ? all.filter(({ isLocked }) => !isLocked) : all;
  const error = useStoreValue(courses.store, ({ loadErrors }) => loadErrors.courses);
  // Before that, a visitor's locks would be shown.
  const isUserKnown = useAuthenticatedUser(({ loginState }) => loginState === 'done');
  const isMissing = isUserKnown && !list;
  // If a fetch fails and the list stays missing, the dependencies don't change, so the effect
  // doesn't repeat the request in a loop. The next attempt is then up to onRetry.
  useEffect(() => {
    if (!isMissing) return;
    void courses.fetchCourses();
  }, [isMissing, courses]);
  const content = (
    <LoadedContent
      value={list}
      error={error}
      errorText={t("Can't load the courses. Verify your internet connection or try again later.")}
      onRetry={() => void courses.fetchCourses()}
      loading={<ThumbnailCardGrid items={null} />}
      empty={<Text color="secondary">{t('There is no course yet.')}</Text>}
    >
      {children}
    </LoadedContent>
  );
  // With no course to show, the page needs a container of its own to offer a way back. Once there
  // are courses, the children have to provide it, as CoursePage does with its onBack.
  return onBack && !list?.length ? (
    <SectionContainer backAction={onBack}>{content}</SectionContainer>
  ) : (
    content
  );
}

/** Opens the page of a course. */
function useOpenCourse(): (course: Course) => void {
  const { select } = useLearnNavigation();
  const { courseListings } = stores;
  return (course) => {
    if (course.isLocked) {
      // Read at the time of the click, without subscribing. If the listings aren't loaded by then,
      // the report goes out without a price and the course still opens.
      const listing = courseListings.store.getState().content?.find(({ id }) => id === course.id);
      const price = findPrice(listing?.prices, defaultUsageType);
      reportCourseOpened({
        ...getReportedCourse(course),
        priceValue: price?.value,
        priceCurrency: price?.currency,
      });
    }
    // Locked courses are opened too; the lock only adds the report above.
    select({ courseId: course.id });
  };
}

export function CourseCards({ list, isCarousel }: { list: Course[]; isCarousel?: boolean }) {
  const courses = useCourses();
  const openCourse = useOpenCourse();
  const listings = useCatalogue(stores.courseListings);
  const contents = useStoreValue(courses.store, (state) => state.contents);
  // The callers pass slices and filtered lists, which are new arrays on each render. The joined
  // string, such as "a,b", compares by value, so the effect below runs again only when the ids or
  // their order change. An id must not contain a comma.
  const ids = list.map(({ id }) => id).join();
  // The void keeps the effect from returning a value, which React would take for its cleanup
  // function.
  useEffect(() => void courses.fetchBegunContents(ids.split(',')), [courses, ids]);
  const cards = list.map((course) => {
    const content = contents[course.id];
    return (
      <CourseCard
        key={course.id}
        course={course}
        listing={listings?.find(({ id }) => id === course.id)}
        completion={
          content ? getCourseCompletion(course.chaptersTargetCount, content.chapters, content.progress) : null
        }
        onClick={() => openCourse(course)}
      />
    );
  });
  return isCarousel ? <Carousel>{cards}</Carousel> : <CardGrid>{cards}</CardGrid>;
}

export function CoursesPage() {
  const { select } = useLearnNavigation();
  const openCourse = useOpenCourse();
  const columns = getColumnsFromWindowSize(useWindowSize());
  return (
    <SectionContainer title={t('Official Game Dev courses')} backAction={() => select({ category: null })}>
      <WithCourses>
        {(list) => {
          const recommended = list.find(({ id }) => id === recommendedCourseId);
          // A row that would be empty is left out. With 3 columns and 8 courses, the rows hold
          // courses 0 to 2, 3 to 5, and 6 to 7; with 3 courses, the second row fails 3 > 3 and the
          // banners follow one another. The recommended course stays in the rows as well.
          const renderRow = (start: number, end?: number) =>
            list.length > start && (
              <SectionRow>
                <CourseCards list={list.slice(start, end)} />
              </SectionRow>
            );
          return (
            <>
              {recommended && (
                <SectionRow>
                  <CoursePreviewBanner course={recommended} onOpen={() => openCourse(recommended)} />
                </SectionRow>
              )}
              {renderRow(0, columns)}
              <BundlePreviewBanner category="starter" />
              {renderRow(columns, 2 * columns)}
              <BundlePreviewBanner category="premium" />
              {renderRow(2 * columns)}
            </>
          );
        }}
      </WithCourses>
    </SectionContainer>
  );
}
