/*
 * Lists the lessons of a curriculum under section titles, each as a wide card with a picture,
 * texts and buttons. CurriculumLessonList splits the tutorials into sections with
 * getCurriculumSections and passes its two callbacks on unchanged to each CurriculumLessonCard.
 * The card decides from the fields of the tutorial which buttons to show. Links to a game or an
 * exam open outside the editor, a template goes through useProjectFiles, and lessons and courses
 * go back to the caller through the callbacks.
 */
import type { Tutorial } from '@editor/services/learning';
import { useProjectFiles } from '@editor/workbench/useProjectFiles';
import { i18n, t } from '@foundation/i18n';
import { selectLocalizedText } from '@foundation/text/selectLocalizedText';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { CardPicture } from '@ui/cards/ThumbnailCard';
import { Chip } from '@ui/chips/Chip';
import { Records } from '@ui/errors/RecordBoundary';
import { Text } from '@ui/text/Text';
import { useWindowSize } from '@ui/window/useWindowSize';
import { getCurriculumSections, getOrdinal } from './tutorialCategories';

/**
 * Each available card offers exactly one of the two: onSelectCourse for a lesson with a courseId,
 * onSelectTutorial for one without.
 */
interface LessonActions {
  onSelectTutorial: (tutorial: Tutorial) => void;
  onSelectCourse: (courseId: string) => void;
}

/** What a teacher goes through with a class, lesson by lesson. */
export const CurriculumLessonList = ({
  tutorials,
  ...actions
}: { tutorials: Tutorial[] } & LessonActions) => (
  <div style={{ display: 'flex', flexDirection: 'column', gap: 24, maxWidth: 850 }}>
    {getCurriculumSections(tutorials).map(({ title, lessons }) => [
      <Text key={title} size="section-title" noMargin>
        {title}
      </Text>,
      <Records key={`lessons ${title}`}>
        {lessons.map((lesson, index) => (
          <CurriculumLessonCard key={lesson.id} tutorial={lesson} index={index} {...actions} />
        ))}
      </Records>,
    ])}
  </div>
);

/** What isn't a date, such as "soon", is shown as it is. */
const formatMonth = (date: string): string =>
  Number.isNaN(Date.parse(date)) ? date : i18n.date(new Date(date), { month: 'long', year: 'numeric' });

/**
 * A lesson with availableAt is only announced: its picture turns grey under an overlay, and it
 * gets no buttons, not even for links it already has. For "2030-05-15" the overlay reads "Coming
 * in May 2030" in English. The index is the position within the section, from 0, so the ordinals
 * start again in each section; where getOrdinal gives nothing, the chip is left out.
 */
function CurriculumLessonCard({
  tutorial,
  index,
  onSelectTutorial,
  onSelectCourse,
}: { tutorial: Tutorial; index: number } & LessonActions) {
  const { onOpenTemplateOfLesson } = useProjectFiles();
  const { isMobile, isLandscape } = useWindowSize();
  // As constants, these keep their checks inside the onClick functions: after "gameLink &&",
  // TypeScript still knows in the callback that there is a link, which it wouldn't for
  // tutorial.gameLink. The game, project and exam buttons are independent of one another, so a
  // lesson can show all three besides the one for the lesson or course.
  const { id, availableAt, gameLink, templateUrl, examUrl, courseId } = tutorial;
  // A phone held upright puts the picture above the text at full width. Held sideways, it gets the
  // same row as a larger screen, with the picture fixed at 250 pixels.
  const isNarrow = isMobile && !isLandscape;
  return (
    <div style={{ display: 'flex', flexDirection: isNarrow ? 'column' : 'row', gap: 16 }}>
      <div
        style={{
          position: 'relative',
          width: isNarrow ? '100%' : 250,
          flexShrink: 0,
          borderRadius: 8,
          overflow: 'hidden',
          alignSelf: 'flex-start',
          filter: availableAt && 'grayscale(1)',
        }}
      >
        <CardPicture src={selectLocalizedText(i18n, tutorial.thumbnailUrlByLocale)} />
        {availableAt && (
          <div
            style={{
              position: 'absolute',
              inset: 0,
              display: 'grid',
              placeItems: 'center',
              background: 'rgb(0 0 0 / 60%)',
              color: 'white',
            }}
          >
            {t('Coming in {0}', { 0: formatMonth(availableAt) })}
          </div>
        )}
      </div>
      <div style={{ display: 'flex', flexDirection: 'column', flex: 1, gap: 8, minWidth: 0 }}>
        <div style={{ display: 'flex', alignItems: 'center', gap: 8 }}>
          {getOrdinal(index) && <Chip size="small" label={getOrdinal(index)} />}
          <Text size="block-title" noMargin>
            {selectLocalizedText(i18n, tutorial.titleByLocale) || tutorial.title}
          </Text>
        </div>
        <div style={{ display: 'flex', flexWrap: 'wrap', gap: 4 }}>
          {tutorial.tagsByLocale?.map((tag) => {
            // The translated text is also the key of the chip, so the tags of one lesson have to
            // differ in every language.
            const text = selectLocalizedText(i18n, tag);
            return <Chip key={text} size="small" variant="outlined" textColor="secondary" label={text} />;
          })}
        </div>
        <Text noMargin>
          {selectLocalizedText(i18n, tutorial.descriptionByLocale) || tutorial.description}
        </Text>
        {!availableAt && (
          <div style={{ display: 'flex', flexWrap: 'wrap', justifyContent: 'flex-end', gap: 8 }}>
            {gameLink && (
              <RaisedButton
                primary
                label={t('Play game')}
                onClick={() => EditorWindow.openExternalURL(gameLink)}
              />
            )}
            {templateUrl && (
              <RaisedButton
                primary
                label={t('Open project')}
                onClick={() => onOpenTemplateOfLesson({ id, url: templateUrl, kind: 'tutorial' })}
              />
            )}
            {examUrl && (
              <RaisedButton
                primary
                label={t('Open exam')}
                onClick={() => EditorWindow.openExternalURL(examUrl)}
              />
            )}
            {courseId ? (
              <RaisedButton primary label={t('Open course')} onClick={() => onSelectCourse(courseId)} />
            ) : (
              <RaisedButton primary label={t('Open lesson')} onClick={() => onSelectTutorial(tutorial)} />
            )}
          </div>
        )}
      </div>
    </div>
  );
}
