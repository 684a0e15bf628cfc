import { getServiceUrl } from '@foundation/services/serviceUrls';
/** Lessons, tutorials and courses: the part of the Asset API that teaches. */
import type { LocalizedText } from '@foundation/text/selectLocalizedText';
import { atMost, list, record } from './answers';
import { shape } from './endpoints';

export interface InAppTutorialShortHeader {
  id: string;
  /** Where the lesson's document is. */
  contentUrl: string;
  titleByLocale: LocalizedText;
  bulletPointsByLocale: LocalizedText[];
  isMiniTutorial?: boolean;
  /** The lesson may block the window outside of what it points at. */
  shouldRestrictUI?: boolean;
  initialTemplateUrl?: string;
}

export type TutorialCategory =
  | 'official-beginner'
  | 'official-intermediate'
  | 'official-advanced'
  | 'education-curriculum'
  | 'full-game'
  | 'game-mechanic';

/** A page or a video elsewhere, a PDF file, or a lesson of the curriculum. */
export interface Tutorial {
  id: string;
  type: string;
  category: TutorialCategory;
  title: string;
  titleByLocale?: LocalizedText;
  description: string;
  descriptionByLocale?: LocalizedText;
  link: string;
  linkByLocale?: Record<string, string>;
  thumbnailUrlByLocale: LocalizedText;
  /** In seconds. */
  duration?: number;
  isPrivateTutorial?: boolean;
  templateUrl?: string;
  sectionByLocale?: LocalizedText;
  tagsByLocale?: LocalizedText[];
  /** Until this day, the lesson is only announced. */
  availableAt?: string;
  gameLink?: string;
  courseId?: string;
  examUrl?: string;
}

export interface Course {
  id: string;
  titleByLocale: LocalizedText;
  shortDescriptionByLocale: LocalizedText;
  levelByLocale: LocalizedText;
  imageUrlByLocale: LocalizedText;
  /** In Markdown. */
  introByLocale?: LocalizedText;
  specializationId: string;
  /** How many chapters it has once all are published. */
  chaptersTargetCount: number;
  durationInWeeks: number;
  /** In milliseconds. */
  newUntil?: number;
  /** The user doesn't own it. */
  isLocked: boolean;
  videoPosition?: string;
}

export interface CourseChapterTask {
  title: string;
  /** In Markdown, as all texts here. */
  text?: string;
  imageUrls?: string[];
  hint?: string;
  answer?: { text?: string; imageUrls?: string[] };
}

export type LessonItem =
  | { type: 'text'; text: string }
  | { type: 'image' | 'video'; url: string; caption?: string }
  | { type: 'task'; title: string; items: LessonItem[]; answer?: { items: LessonItem[] } }
  | { type: 'code'; code: string; language?: string }
  | { type: 'callout'; kind: string; text: string }
  | { type: 'table'; header?: string[]; rows: string[][] };

/** With a video and tasks about a template, or with items to read. */
export interface CourseChapter {
  id: string;
  title: string;
  shortTitle?: string;
  /** Its content is missing. */
  isLocked?: boolean;
  /** Anybody may see it. */
  isFree?: boolean;
  videoUrl?: string;
  templateUrl?: string;
  tasks?: CourseChapterTask[];
  templates?: { id: string; title?: string; url: string }[];
  items?: LessonItem[];
}

export interface CourseProgress {
  courseId: string;
  userId: string;
  /** The places of the tasks that are done. */
  progress: { chapterId: string; completedTasks: number[] }[];
}

export const learningEndpoints = {
  'GET /in-app-tutorial-short-header': {
    isPublic: true,
    answer: list<InAppTutorialShortHeader>('id', 'contentUrl'),
  },
  'GET /tutorial': {
    isPublic: true,
    query: shape<{ include: 'upcoming' }>(),
    answer: atMost(1000, list<Tutorial>('id', 'category')),
  },
  'GET /pdf-tutorial/:id': { answer: record<{ id: string; downloadUrl: string }>('id', 'downloadUrl') },
  /** With the locks of the user, or of a visitor. */
  'GET /course': { isPublic: true, answer: atMost(200, list<Course>('id', 'titleByLocale~')) },
  'GET /course/:id/chapter': {
    isPublic: true,
    query: shape<{ language: string }>(),
    answer: atMost(200, list<CourseChapter>('id', 'title', '?tasks{}[]', '?templates{}[]', '?items{}[]')),
  },
} as const;

/** Where a user rates a chapter, in the browser. */
export function getChapterRatingUrl(
  { courseId, chapterId }: { courseId: string; chapterId: string },
  user: { userId: string; language: string },
): string {
  const path = `course/${encodeURIComponent(courseId)}/chapter/${encodeURIComponent(chapterId)}`;
  return `${getServiceUrl('asset')}/${path}/action/redirect-to-rating?${new URLSearchParams(user)}`;
}
