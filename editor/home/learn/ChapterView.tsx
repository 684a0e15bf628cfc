/*
 * Shows one chapter of a course with its video, templates, tasks and lesson items, or a preview
 * with an offer to unlock the course if the chapter is locked. What the user has done isn't kept
 * here: it comes in as progress, and a tick is handed to the shared courses object. The only state
 * of these components is which tasks are unfolded. The course's video position decides whether the
 * video leads the chapter or follows the tasks as their answers.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import {
  type Course,
  type CourseChapter,
  type CourseChapterTask,
  getChapterRatingUrl,
} from '@editor/services/learning';
import { useProjectFiles } from '@editor/workbench/useProjectFiles';
import { i18n, t } from '@foundation/i18n';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Records } from '@ui/errors/RecordBoundary';
import { Checkbox } from '@ui/fields/Checkbox';
import { Surface } from '@ui/layout/Surface';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { MarkdownText } from '@ui/text/MarkdownText';
import { Text } from '@ui/text/Text';
import { textEllipsisStyle } from '@ui/text/textEllipsisStyle';
import { Lock, Star } from 'lucide-react';
import { useState } from 'react';
import { ChapterVideo, ChapterVideoPicture } from './ChapterVideo';
import { useCourses } from './Courses';
import { type ChaptersProgress, getChapterCompletion, isChapterComplete, isTaskDone } from './courseProgress';
import { Answer, LessonItemsList, type TaskProps, TasksBar, ZoomableImage } from './LessonItems';
import { getOrdinal } from './tutorialCategories';

interface ChapterViewProps {
  course: Course;
  chapter: CourseChapter;
  index: number;
  progress: ChaptersProgress;
  /** Leads to where the course is bought. */
  onClickUnlock: () => void;
}

/** One chapter on the page of its course. */
export function ChapterView({ course, chapter, index, progress, onClickUnlock }: ChapterViewProps) {
  const courses = useCourses();
  // Without a completion, the heading tells no progress. With one, it says that the chapter is
  // finished or gives a count such as "2 of 5 completed".
  const completion = getChapterCompletion(chapter, progress);
  // It tells the answers of the tasks then.
  const isVideoLast = course.videoPosition === 'bottom';
  // A task is known by its chapter and its position, so stored progress fits only as long as the
  // order of the tasks stays the same. ChapterTasks and LessonItemsList both get this function,
  // and so read and write the same progress.
  const getTask = (taskIndex: number): TaskProps => ({
    isDone: isTaskDone(progress, chapter.id, taskIndex),
    onComplete: (isDone) => courses.completeTask(course.id, { chapterId: chapter.id, taskIndex, isDone }),
  });
  // The video appears at most once: above the templates, or below the tasks under its own heading.
  // The hint to use the template after the video needs both links, and is left out when the video
  // comes last.
  return (
    <>
      <div style={{ display: 'flex', flexWrap: 'wrap', alignItems: 'baseline', gap: 8 }}>
        <Text size="title" noMargin style={{ flex: 1, minWidth: 0 }}>
          {`${index + 1}. ${chapter.title}`}
        </Text>
        {completion && (
          <Text noMargin color="secondary">
            {isChapterComplete(completion)
              ? t('Finished')
              : t('{0} of {1} completed', { 0: completion.completedTasks, 1: completion.tasks })}
          </Text>
        )}
      </div>
      {chapter.isLocked ? (
        <LockedChapterPreview chapter={chapter} onClickUnlock={onClickUnlock} />
      ) : (
        <>
          {!isVideoLast && <ChapterVideo chapter={chapter} />}
          {chapter.items && chapter.templates && <Text size="sub-title">{t('Chapter materials')}</Text>}
          <ChapterTemplates chapter={chapter} index={index} />
          {!isVideoLast && chapter.videoUrl && chapter.templateUrl && (
            <Text color="secondary">
              {t('After watching the video, use this template to complete the following tasks.')}
            </Text>
          )}
          {chapter.tasks && <ChapterTasks tasks={chapter.tasks} getTask={getTask} />}
          {isVideoLast && chapter.videoUrl && (
            <>
              <Text size="sub-title">{t('Answers video')}</Text>
              <ChapterVideo chapter={chapter} />
            </>
          )}
          {chapter.items && <LessonItemsList items={chapter.items} getTask={getTask} />}
          <RatingBanner courseId={course.id} chapterId={chapter.id} />
        </>
      )}
    </>
  );
}

/**
 * Takes the place of the whole chapter body, so a locked chapter shows neither tasks nor
 * templates. The two parts wrap when they don't fit side by side. If there is no picture, the
 * offer has the row to itself.
 */
const LockedChapterPreview = ({
  chapter,
  onClickUnlock,
}: Pick<ChapterViewProps, 'chapter' | 'onClickUnlock'>) => (
  <div style={{ display: 'flex', flexWrap: 'wrap', gap: 16, marginTop: 12 }}>
    <ChapterVideoPicture chapter={chapter} />
    <Surface
      background="medium"
      style={{ flex: '1 1 240px', padding: 16, borderRadius: 8, textAlign: 'center' }}
    >
      <Lock size={40} aria-hidden />
      <Text>{t('Unlock this lesson to finish the course')}</Text>
      <RaisedButton primary label={t('Unlock the whole course')} onClick={onClickUnlock} />
    </Surface>
  </div>
);

function RatingBanner(place: { courseId: string; chapterId: string }) {
  // Undefined while there is no profile, which disables the button. The check in onClick also
  // narrows the type, since the rating URL needs an id.
  const userId = useAuthenticatedUser(({ profile }) => profile?.id);
  return (
    <Surface
      background="medium"
      style={{
        display: 'flex',
        flexWrap: 'wrap',
        alignItems: 'center',
        gap: 8,
        marginTop: 12,
        padding: 12,
        borderRadius: 8,
      }}
    >
      <div style={{ flex: 1 }}>
        <Text size="sub-title" noMargin>
          {t('Help us improve our learning content')}
        </Text>
        <Text noMargin>{t('How would you rate this chapter?')}</Text>
      </div>
      <RaisedButton
        primary
        icon={<Star size={16} />}
        label={t('Rate chapter')}
        disabled={!userId}
        onClick={() =>
          userId &&
          EditorWindow.openExternalURL(getChapterRatingUrl(place, { userId, language: i18n.locale }))
        }
      />
    </Surface>
  );
}

function ChapterTemplates({ chapter, index }: { chapter: CourseChapter; index: number }) {
  const { onOpenTemplateOfLesson } = useProjectFiles();
  const { templateUrl } = chapter;
  // The list of templates wins over the single link, even when the list is empty. The single link
  // becomes a list of one, for which an empty id is enough as key; its empty title is dropped from
  // the label.
  const templates = chapter.templates ?? (templateUrl ? [{ id: '', title: '', url: templateUrl }] : []);
  // The label joins only the parts that aren't empty, so a template without a title gets no
  // doubled dash. The id handed on is that of the chapter, hence all templates of a chapter are
  // opened under the same id and differ by their URL.
  return templates.map(({ id, title, url }) => (
    <Surface
      key={id}
      background="medium"
      style={{ display: 'flex', alignItems: 'center', gap: 8, margin: '8px 0', padding: 12, borderRadius: 8 }}
    >
      <Text noMargin style={{ flex: 1 }}>
        {[`${getOrdinal(index)} ${t('Chapter')}`.trim(), title, t('Template')].filter(Boolean).join(' - ')}
      </Text>
      <RaisedButton
        primary
        label={t('Open template')}
        onClick={() => onOpenTemplateOfLesson({ id: chapter.id, url, kind: 'course-chapter' })}
      />
    </Surface>
  ));
}

function ChapterTasks({
  tasks,
  getTask,
}: {
  tasks: readonly CourseChapterTask[];
  getTask: (taskIndex: number) => TaskProps;
}) {
  // The key of each item contains this flag, so a click on the button changes "false 0" to "true
  // 0" and mounts all items anew, with the flag as their first state. Unfolding a task by hand
  // changes neither the flag nor the label of the button.
  const [areAllOpen, setAreAllOpen] = useState(false);
  return (
    <>
      <TasksBar title={t('Tasks')}>
        <FlatButton
          label={areAllOpen ? t('Close all tasks') : t('Open all tasks')}
          onClick={() => setAreAllOpen(!areAllOpen)}
        />
      </TasksBar>
      <Records>
        {tasks.map((task, index) => (
          // Closing all also closes those that were opened one by one.
          <ChapterTaskItem
            // biome-ignore lint/suspicious/noArrayIndexKey: the content of a chapter never changes, and titles may be the same
            key={`${areAllOpen} ${index}`}
            task={task}
            isOpenAtFirst={areAllOpen}
            {...getTask(index)}
          />
        ))}
      </Records>
    </>
  );
}

/**
 * Folding is local to the item, while isDone comes from the progress: the checkbox just passes the
 * wanted value to onComplete.
 */
function ChapterTaskItem({
  task,
  isOpenAtFirst,
  isDone,
  onComplete,
}: { task: CourseChapterTask; isOpenAtFirst: boolean } & TaskProps) {
  const { title, text, imageUrls, hint, answer } = task;
  // The prop counts only when the item is mounted. A later change takes effect because
  // ChapterTasks gives the item a new key.
  const [isOpen, setIsOpen] = useState(isOpenAtFirst);
  // A folded task shows its text cut to a preview; hint, pictures and answer wait until it is
  // unfolded. The URLs of pictures serve as keys, so one list must not hold the same URL twice.
  return (
    <div style={{ display: 'flex', alignItems: 'flex-start', gap: 8, marginBottom: 8 }}>
      <Checkbox aria-label={title} checked={isDone} onCheck={(_, checked) => onComplete(checked)} />
      <div style={{ flex: 1, minWidth: 0, paddingTop: 2 }}>
        <button
          type="button"
          aria-expanded={isOpen}
          onClick={() => setIsOpen(!isOpen)}
          style={{ all: 'unset', cursor: 'pointer', fontWeight: 600 }}
        >
          {title}
        </button>
        {!isOpen && text && (
          <div style={textEllipsisStyle}>
            <MarkdownText source={text} />
          </div>
        )}
        {isOpen && (
          <>
            {text && <MarkdownText isStandaloneText source={text} />}
            {imageUrls?.map((url) => (
              <ZoomableImage key={url} src={url} />
            ))}
            {hint && (
              <NoticeMessage kind="info" background="light">
                <MarkdownText source={hint} />
              </NoticeMessage>
            )}
            {(answer?.text || answer?.imageUrls?.length) && (
              <Answer>
                {answer.text && <MarkdownText isStandaloneText source={answer.text} />}
                {answer.imageUrls?.map((url) => (
                  <ZoomableImage key={url} src={url} />
                ))}
              </Answer>
            )}
          </>
        )}
      </div>
    </div>
  );
}
