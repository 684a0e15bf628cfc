import type { CourseChapter, CourseProgress } from '@editor/services/learning';

export type ChaptersProgress = CourseProgress['progress'];

/** A tick that the service doesn't know yet. */
export interface TaskChange {
  chapterId: string;
  taskIndex: number;
  isDone: boolean;
}

/** Another window may have stored them again: they are other objects then. */
export const isSameChange = (one: TaskChange, other: TaskChange): boolean =>
  one.chapterId === other.chapterId && one.taskIndex === other.taskIndex && one.isDone === other.isDone;

export const isTaskDone = (progress: ChaptersProgress, chapterId: string, taskIndex: number): boolean =>
  progress.some((entry) => entry.chapterId === chapterId && entry.completedTasks.includes(taskIndex));

function applyChange(
  progress: ChaptersProgress,
  { chapterId, taskIndex, isDone }: TaskChange,
): ChaptersProgress {
  if (isTaskDone(progress, chapterId, taskIndex) === isDone) return progress;
  const known = progress.find((entry) => entry.chapterId === chapterId);
  const others = known?.completedTasks.filter((index) => index !== taskIndex) ?? [];
  const changed = { chapterId, completedTasks: isDone ? [...others, taskIndex] : others };
  return known ? progress.map((entry) => (entry === known ? changed : entry)) : [...progress, changed];
}

/** Lays what the user has ticked meanwhile over what the service knows. */
export const applyChanges = (progress: ChaptersProgress, changes: readonly TaskChange[]): ChaptersProgress =>
  changes.reduce(applyChange, progress);

const countTasks = ({ tasks, items }: CourseChapter): number =>
  (tasks ?? items?.filter(({ type }) => type === 'task') ?? []).length;

export interface ChapterCompletion {
  completedTasks: number;
  tasks: number;
}

/** Null for a chapter that the user can't see. */
export const getChapterCompletion = (
  chapter: CourseChapter | undefined,
  progress: ChaptersProgress,
): ChapterCompletion | null =>
  chapter && !chapter.isLocked
    ? {
        completedTasks:
          progress.find(({ chapterId }) => chapterId === chapter.id)?.completedTasks.length ?? 0,
        tasks: countTasks(chapter),
      }
    : null;

export const isChapterComplete = (completion: ChapterCompletion | null): boolean =>
  completion !== null && completion.completedTasks >= completion.tasks;

export interface CourseCompletion {
  /** From 0 to 1. */
  percentage: number;
  completedChapters: number;
  chapters: number;
}

/** Chapters that aren't published yet count as not done. */
export function getCourseCompletion(
  chaptersTargetCount: number,
  chapters: readonly CourseChapter[],
  progress: ChaptersProgress,
): CourseCompletion {
  const started = chapters.flatMap((chapter) => {
    const completion = getChapterCompletion(chapter, progress);
    return completion && progress.some(({ chapterId }) => chapterId === chapter.id) ? [completion] : [];
  });
  const shares = started.map(({ completedTasks, tasks }) => (tasks > 0 ? completedTasks / tasks : 1));
  return {
    percentage: shares.reduce((sum, share) => sum + share, 0) / Math.max(1, chaptersTargetCount),
    completedChapters: started.filter(isChapterComplete).length,
    chapters: chaptersTargetCount,
  };
}

/** The first chapter that isn't done, where the user goes on. The first one when all are done. */
export function findNextChapter(
  chapters: readonly CourseChapter[],
  progress: ChaptersProgress,
): CourseChapter | undefined {
  return (
    chapters.find((chapter) => !isChapterComplete(getChapterCompletion(chapter, progress))) ?? chapters[0]
  );
}

/** Where a strip of a few chapters begins: with the last one that is done, as long as there are enough after it. */
export function findFirstPreviewedChapter(
  chaptersTargetCount: number,
  chapters: readonly CourseChapter[],
  progress: ChaptersProgress,
  shownCount: number,
): number {
  const next = chapters.findIndex((chapter) => !isChapterComplete(getChapterCompletion(chapter, progress)));
  const doneCount = next === -1 ? chapters.length : next;
  return Math.max(0, Math.min(chaptersTargetCount - shownCount, doneCount - 1));
}
