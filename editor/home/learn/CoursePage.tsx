/*
 * Shows the page of one course: a header with the offer to buy it, then its chapters beside a list
 * of links to them. Content and progress live in the shared store of the courses object, which the
 * page asks to fetch what is missing. The scrolled element is held by CoursePage and passed down,
 * so that the chapters can lead back up to the offer and the links can follow what is being read.
 * Chapters keeps a map of the chapter elements, which it fills and the links read.
 */
import { useCatalogue } from '@editor/services/Catalogue';
import type { Course, CourseChapter } from '@editor/services/learning';
import type { ProductListingData } from '@editor/services/shop';
import { AskAiFormsContext } from '@editor/storage/AskAiFormsContext';
import { defaultUsageType, findPrice, getProductPriceText } from '@editor/stores/products/productPrices';
import { ProductPurchaseDialog } from '@editor/stores/purchases/ProductPurchaseDialog';
import { useCreditsPurchase } from '@editor/stores/purchases/useProductPurchase';
import { stores } from '@editor/stores/stores';
import { recordCoursePurchaseClick } from '@editor/stores/usageReports';
import { useNavigation } from '@editor/workbench/useNavigation';
import { i18n, t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { selectLocalizedText } from '@foundation/text/selectLocalizedText';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { CardPicture } from '@ui/cards/ThumbnailCard';
import { Records } from '@ui/errors/RecordBoundary';
import { SectionContainer } from '@ui/layout/SectionContainer';
import { Surface } from '@ui/layout/Surface';
import { CompletionProgressBar } from '@ui/status/CompletionProgressBar';
import { LoadedContent } from '@ui/status/LoadedContent';
import { MarkdownText } from '@ui/text/MarkdownText';
import { Text } from '@ui/text/Text';
import { textEllipsisStyle } from '@ui/text/textEllipsisStyle';
import { useWindowSize } from '@ui/window/useWindowSize';
import { CircleCheck, Lock } from 'lucide-react';
import { type RefObject, useContext, useEffect, useRef, useState } from 'react';
import { ChapterView } from './ChapterView';
import { SpecializationLabel } from './CourseCard';
import { type CourseContent, useCourses } from './Courses';
import {
  findNextChapter,
  getChapterCompletion,
  getCourseCompletion,
  isChapterComplete,
} from './courseProgress';
import { findCreditPrice, getCourseTitle, getReportedCourse } from './courseTexts';

/** One course: what it costs, its chapters, and how far the user has come. */
export function CoursePage({ course, onBack }: { course: Course; onBack: () => void }) {
  const courses = useCourses();
  // Contents and errors are kept by course id, so the page renders again for its own course and
  // not for changes to others.
  const content = useStoreValue(courses.store, ({ contents }) => contents[course.id]);
  const error = useStoreValue(courses.store, ({ contentErrors }) => contentErrors[course.id]);
  const scroller = useRef<HTMLDivElement>(null);
  const { locale } = i18n;
  // Lets the user try again after an error. The effect below doesn't do so by itself, as a failed
  // fetch leaves isLoaded false and its dependencies unchanged.
  const load = () => void courses.fetchContent(course.id);
  const isLoaded = content !== undefined;
  // Nothing is loaded yet for another user who has signed in meanwhile.
  useEffect(() => {
    // Content that is already in the store is shown at once and not fetched here. If it disappears
    // from the store while the page is open, isLoaded turns false and the effect fetches it again.
    if (!isLoaded) void courses.fetchContent(course.id);
  }, [courses, course.id, isLoaded, locale]);

  return (
    <SectionContainer ref={scroller} backAction={onBack}>
      <CoursePageHeader course={course} />
      {course.introByLocale && (
        <MarkdownText isStandaloneText source={selectLocalizedText(i18n, course.introByLocale)} />
      )}
      <LoadedContent
        value={content}
        error={error}
        errorText={t("Can't load the course. Verify your internet connection or try again later.")}
        onRetry={load}
      >
        {(loaded) => <Chapters course={course} content={loaded} scroller={scroller} />}
      </LoadedContent>
    </SectionContainer>
  );
}

interface ChaptersProps {
  course: Course;
  content: CourseContent;
  /** The scrolled area around them. */
  scroller: RefObject<HTMLDivElement | null>;
}

function Chapters({ course, content: { chapters, progress }, scroller }: ChaptersProps) {
  const { isMobile, isLandscape } = useWindowSize();
  const { onOpenAskAi } = useNavigation();
  const canAskAi = useContext(AskAiFormsContext).useCanAskAi();
  // The elements of the chapters by id. A ref rather than state, because filling it must not
  // render the page again.
  const blocks = useRef(new Map<string, HTMLElement>());
  // The page starts at its top for a course that hasn't begun.
  const [firstShown] = useState(() => {
    // Worked out once, when the chapters are first shown. If it followed the progress, finishing a
    // chapter would make the page jump while the user reads. With the third chapter next, its id
    // is kept; with the first one or none, there is nothing to scroll to.
    const next = findNextChapter(chapters, progress);
    return next === chapters[0] ? undefined : next?.id;
  });
  // Effects run after the refs are set, so the map already holds the chapter here.
  useEffect(() => {
    if (firstShown) blocks.current.get(firstShown)?.scrollIntoView();
  }, [firstShown]);
  // A fraction despite its name: 0.4 becomes 40 for the bar, which is capped at 100.
  const { percentage } = getCourseCompletion(course.chaptersTargetCount, chapters, progress);
  // A phone held upright has no room for a side column: the navigation then sticks to the bottom,
  // with the list folded behind a button. In landscape, a phone gets the same layout as a wide
  // window.
  const isNarrow = isMobile && !isLandscape;
  const [isListOpen, setIsListOpen] = useState(false);

  return (
    <div style={{ display: 'flex', flexDirection: isNarrow ? 'column' : 'row', gap: 16 }}>
      <div style={{ flex: 1, minWidth: 0, paddingBottom: 150 }}>
        <Records>
          {chapters.map((chapter, index) => (
            <section
              key={chapter.id}
              ref={(element) => {
                // This function is a new one at each render, so React calls the old one with null
                // and then the new one with the element. Entries thus vanish for a moment during
                // the update, and the map should be read only in effects and event handlers, as it
                // is here.
                if (element) blocks.current.set(chapter.id, element);
                else blocks.current.delete(chapter.id);
              }}
              style={{ marginBottom: 32 }}
            >
              <ChapterView
                course={course}
                chapter={chapter}
                index={index}
                progress={progress}
                onClickUnlock={() => scroller.current?.scrollTo({ top: 0, behavior: 'smooth' })}
              />
            </section>
          ))}
        </Records>
      </div>
      <nav
        aria-label={t('Chapters')}
        style={{
          width: isNarrow ? '100%' : 250,
          flexShrink: 0,
          alignSelf: 'flex-start',
          position: 'sticky',
          zIndex: 2,
          ...(isNarrow ? { bottom: 0 } : { top: 20 }),
        }}
      >
        <Surface background="medium" style={{ padding: 12, borderRadius: 8 }}>
          {isNarrow ? (
            <FlatButton
              aria-expanded={isListOpen}
              label={t('Chapters')}
              onClick={() => setIsListOpen(!isListOpen)}
            />
          ) : (
            <Text size="block-title" noMargin>
              {t('Chapters')}
            </Text>
          )}
          <div style={{ display: 'flex', margin: '8px 0' }}>
            <CompletionProgressBar value={Math.min(100, percentage * 100)} />
          </div>
          {(!isNarrow || isListOpen) && (
            <div style={isNarrow ? { maxHeight: 250, overflowY: 'auto' } : undefined}>
              <ChapterLinks chapters={chapters} progress={progress} blocks={blocks} scroller={scroller} />
            </div>
          )}
        </Surface>
        {!isNarrow && canAskAi && (
          <Surface background="medium" style={{ marginTop: 16, padding: 12, borderRadius: 8 }}>
            <Text>{t('Do you need any help?')}</Text>
            <FlatButton label={t('Ask the AI')} onClick={() => onOpenAskAi()} />
          </Surface>
        )}
      </nav>
    </div>
  );
}

/**
 * Takes the chapters and progress of the content as separate props, so the effect that follows the
 * scrolling depends on the chapters alone and isn't set up again with each finished task.
 */
interface ChapterLinksProps extends CourseContent {
  /** The elements of the chapters, by id. */
  blocks: RefObject<Map<string, HTMLElement>>;
  scroller: ChaptersProps['scroller'];
}

/** Marks the chapter that is being read. Scrolling renders only the links again, and none of the chapters. */
function ChapterLinks({ chapters, progress, blocks, scroller }: ChapterLinksProps) {
  // The first chapter is marked until the first scroll event, because nothing is measured on
  // mount.
  const [readId, setReadId] = useState(chapters[0]?.id);
  useEffect(() => {
    // Kept in a constant so that the cleanup removes the listener from the same element that got
    // it, even if the ref has changed by then.
    const area = scroller.current;
    const follow = () => {
      // Both rectangles are relative to the window, so their tops can be compared directly.
      const { top = 0, height = 0 } = area?.getBoundingClientRect() ?? {};
      const getTop = ({ id }: CourseChapter) => blocks.current.get(id)?.getBoundingClientRect().top ?? 0;
      // The chapter being read is the last one that starts above a line one third down the area.
      // With top 60 and height 900 the line is at 360: of chapters that start at -500, 200 and
      // 700, the second is marked. If none starts above the line, the first is taken. The search
      // relies on the chapters being in page order.
      const read = chapters.findLast((chapter) => getTop(chapter) < top + height / 3) ?? chapters[0];
      // Most scroll events find the same chapter, and setting an equal id doesn't update the
      // links.
      setReadId(read?.id);
    };
    // The listener doesn't prevent scrolling, and passive tells the browser so that it needn't
    // wait for it. Effects of children run before those of their parent: links mounted together
    // with Chapters already listen when it scrolls to the first shown chapter, and so move their
    // mark.
    area?.addEventListener('scroll', follow, { passive: true });
    return () => area?.removeEventListener('scroll', follow);
  }, [chapters, blocks, scroller]);
  return chapters.map((chapter, index) => {
    // No completion is shown as a lock, a full one as a check mark, and anything between as a
    // count such as "2/5".
    const completion = getChapterCompletion(chapter, progress);
    return (
      <button
        key={chapter.id}
        type="button"
        aria-current={chapter.id === readId ? 'location' : undefined}
        onClick={() => blocks.current.get(chapter.id)?.scrollIntoView({ behavior: 'smooth', block: 'start' })}
        style={{
          display: 'flex',
          alignItems: 'center',
          gap: 6,
          width: '100%',
          padding: 6,
          border: 0,
          borderRadius: 4,
          background: chapter.id === readId ? 'var(--theme-list-item-hover-background-color)' : 'none',
          color: 'inherit',
          font: 'inherit',
          textAlign: 'start',
        }}
      >
        <span style={{ ...textEllipsisStyle, flex: 1 }}>
          {`${index + 1}. ${chapter.shortTitle || chapter.title}`}
        </span>
        {!completion && <Lock size={16} aria-label={t('Locked')} />}
        {completion &&
          (isChapterComplete(completion) ? (
            <CircleCheck size={16} aria-label={t('Finished')} />
          ) : (
            `${completion.completedTasks}/${completion.tasks}`
          ))}
      </button>
    );
  });
}

/**
 * Holds the state of the purchase, while BuyButtons only reports that the user wants to buy.
 */
function CoursePageHeader({ course }: { course: Course }) {
  const courses = useCourses();
  const listings = useCatalogue(stores.courseListings);
  // A listing has the same id as its course. Until the catalogue is there, or if it has no such
  // listing, the header offers nothing to buy.
  const listing = listings?.find(({ id }) => id === course.id);
  // Undefined until the content is loaded. The line about languages waits for it, because its
  // wording depends on whether any chapter has a video.
  const chapters = useStoreValue(courses.store, ({ contents }) => contents[course.id]?.chapters);
  // The dialog depends on this and not on the lock of the course. After the purchase the buttons
  // go away, but the dialog stays, learns through isUnlocked that it succeeded, and is closed by
  // the user.
  const [isBuying, setIsBuying] = useState(false);
  const { isMobile } = useWindowSize();
  return (
    <Surface variant="outlined" background="dark" style={{ marginBottom: 20, padding: 16, borderRadius: 8 }}>
      <div style={{ display: 'flex', flexDirection: isMobile ? 'column' : 'row', gap: 16 }}>
        <div style={{ width: isMobile ? '100%' : 300, flexShrink: 0, borderRadius: 8, overflow: 'hidden' }}>
          <CardPicture src={selectLocalizedText(i18n, course.imageUrlByLocale)} />
        </div>
        <div style={{ flex: 1, minWidth: 0 }}>
          <SpecializationLabel id={course.specializationId} />
          <Text size="bold-title">{getCourseTitle(course)}</Text>
          <Text>{selectLocalizedText(i18n, course.shortDescriptionByLocale)}</Text>
          <Text color="secondary">
            {[
              t('{0} chapters', { 0: course.chaptersTargetCount }),
              selectLocalizedText(i18n, course.levelByLocale),
              t('{0} weeks', { 0: course.durationInWeeks }),
            ].join(' • ')}
          </Text>
          {chapters && (
            <Text color="secondary">
              {chapters.some(({ videoUrl }) => videoUrl)
                ? t('Find the substitles in your language in the setting of each video.')
                : t('This course is translated in multiple languages.')}
            </Text>
          )}
          {course.isLocked && listing && (
            <BuyButtons course={course} listing={listing} onBuy={() => setIsBuying(true)} />
          )}
        </div>
      </div>
      {isBuying && listing && (
        <ProductPurchaseDialog
          productListingData={listing}
          usageType={defaultUsageType}
          isUnlocked={!course.isLocked}
          onUnlock={courses.unlock}
          onClose={() => setIsBuying(false)}
        />
      )}
    </Surface>
  );
}

interface BuyButtonsProps {
  course: Course;
  listing: ProductListingData;
  onBuy: () => void;
}

function BuyButtons({ course, listing, onBuy }: BuyButtonsProps) {
  const buyWithCredits = useCreditsPurchase();
  const money = findPrice(listing.prices, defaultUsageType);
  // Without a price in credits, the second button is left out.
  const credits = findCreditPrice(listing);
  // Shared by both ways to pay, which differ only in the value and currency reported. Both may be
  // undefined if the listing has no price for the default usage type.
  const reportClick = (priceValue?: number, priceCurrency?: string) =>
    recordCoursePurchaseClick({
      ...getReportedCourse(course),
      usageType: defaultUsageType,
      priceValue,
      priceCurrency,
    });
  return (
    <div style={{ display: 'flex', flexWrap: 'wrap', gap: 8 }}>
      <RaisedButton
        primary
        label={t('Buy for {formattedProductPriceText}', {
          formattedProductPriceText: getProductPriceText(listing, defaultUsageType),
        })}
        onClick={() => {
          // Reported before the dialog opens, so the report counts clicks, including those that
          // don't end in a purchase.
          reportClick(money?.value, money?.currency);
          onBuy();
        }}
      />
      {credits && (
        <FlatButton
          label={t('Buy for {0} credits', { 0: credits.amount })}
          onClick={() => {
            // Credits aren't a currency, so a fixed word stands in the place of the currency code.
            reportClick(credits.amount, 'CREDITS');
            // The title of the course replaces the name in the listing, as it comes later in the
            // object. The usage type is the one that the price in credits belongs to, which
            // needn't be the default one.
            buyWithCredits({ ...listing, name: getCourseTitle(course) }, credits.usageType);
          }}
        />
      )}
    </div>
  );
}
