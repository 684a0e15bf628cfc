/*
 * Checks the functions that compute a user's progress in a course and those that choose and group
 * tutorials. The tests of progress share three chapters: one with a list of tasks, one whose task
 * is among its items, and one that is locked. Progress has one entry for each started chapter,
 * with the indexes of its done tasks.
 */
import type { CourseChapter } from '@editor/services/learning';
import { expect, it } from 'vitest';
import {
  applyChanges,
  findFirstPreviewedChapter,
  findNextChapter,
  getChapterCompletion,
  getCourseCompletion,
} from './courseProgress';
import { getCurriculumSections, getSomeTutorials } from './tutorialCategories';

const task = { title: '' };
const chapters: CourseChapter[] = [
  { id: 'video', title: '', tasks: [task, task] },
  {
    id: 'lesson',
    title: '',
    items: [
      { type: 'text', text: '' },
      { type: 'task', title: '', items: [] },
    ],
  },
  { id: 'locked', title: '', isLocked: true },
];

it('lays ticks over what the service knows', () => {
  const known = [{ chapterId: 'video', completedTasks: [0] }];
  const change = { chapterId: 'video', taskIndex: 1, isDone: true };
  // Repeating a change adds nothing, a later opposite change wins, and unticking what was never
  // ticked creates no entry.
  expect(applyChanges(known, [change, change])).toEqual([{ chapterId: 'video', completedTasks: [0, 1] }]);
  expect(applyChanges(known, [change, { ...change, isDone: false }])).toEqual(known);
  expect(applyChanges([], [{ ...change, isDone: false }])).toEqual([]);
});

it('measures what is done, of a course that isn’t complete itself', () => {
  const progress = [
    { chapterId: 'video', completedTasks: [1] },
    { chapterId: 'lesson', completedTasks: [1] },
  ];
  expect(chapters.map((chapter) => getChapterCompletion(chapter, progress))).toEqual([
    { completedTasks: 1, tasks: 2 },
    { completedTasks: 1, tasks: 1 },
    null,
  ]);
  // (1/2 + 1/1) / 10 = 0.15: the shares are divided by the planned 10 chapters, not by the three
  // that exist.
  expect(getCourseCompletion(10, chapters, progress)).toEqual({
    percentage: 0.15,
    completedChapters: 1,
    chapters: 10,
  });
  expect(findNextChapter(chapters, progress)?.id).toBe('video');
  // 'lesson' is complete, and a locked chapter counts as not complete.
  expect(findNextChapter(chapters.slice(1), progress)?.id).toBe('locked');
});

it('chooses and arranges tutorials', () => {
  const make = (id: string, category: string, section?: string) =>
    ({ id, category, ...(section && { sectionByLocale: { en: section } }) }) as never;
  const some = getSomeTutorials([
    make('a', 'official-intermediate'),
    make('b', 'official-beginner'),
    make('c', 'official-intermediate'),
    make('d', 'official-intermediate'),
  ]);
  // The beginner tutorial moves to the front, and d, the third intermediate one, is left out.
  expect(some.map(({ id }) => id)).toEqual(['b', 'a', 'c']);
  const sections = getCurriculumSections([
    make('a', '', 'First'),
    make('b', ''),
    make('c', '', 'First'),
    make('d', '', 'Second'),
  ]);
  // b has no section and is in none of them.
  expect(sections.map(({ title, lessons }) => [title, lessons.length])).toEqual([
    ['First', 2],
    ['Second', 1],
  ]);
});

it.each([
  { done: 0, first: 0 },
  { done: 3, first: 2 },
  { done: 10, first: 6 },
])('previews the chapters where the user is: $done of 10 are done', ({ done, first }) => {
  const ten = Array.from({ length: 10 }, (_, index) => ({ id: `${index}`, title: '', tasks: [task] }));
  const progress = ten.slice(0, done).map(({ id }) => ({ chapterId: id, completedTasks: [0] }));
  // The start is min(10 - 4, done - 1), but at least 0: 3 done give 2, and 10 done give min(6, 9)
  // = 6.
  expect(findFirstPreviewedChapter(10, ten, progress, 4)).toBe(first);
});
