/*
 * Fills the state with lessons, tutorials, courses and chapters, and answers the requests that
 * read them. The seed turns the catalogue of lessons into documents and short headers, and builds
 * the rest with small factories. The handlers then read this state, and work out for each user
 * which courses are locked. Of all this, the code here changes only the progress in courses after
 * seeding. Two functions at the end serve what the links in the seeded data lead to: the pages of
 * tutorials and the documents of lessons.
 */
import type { assetApi } from '@editor/services/asset';
import type {
  Course,
  CourseChapter,
  CourseProgress,
  InAppTutorialShortHeader,
  Tutorial,
} from '@editor/services/learning';
import type { userApi } from '@editor/services/user';
import { lessons } from '../catalogue/lessons';
import { type Handlers, refuse } from '../handlers';
import type { HostedRequest } from '../hosts/hosts';
import type { State } from '../state';
import { isOwned } from './asset';

interface LearningState {
  /** The documents of the lessons, by id. */
  lessons: Map<string, object>;
  /**
   * One for each lesson in the catalogue, under the same id as its document, so that its
   * contentUrl leads to an entry of `lessons`.
   */
  inAppTutorialShortHeaders: InAppTutorialShortHeader[];
  tutorials: Tutorial[];
  /**
   * Here isLocked says whether the course has to be owned at all. What a user gets to see is
   * worked out for each request.
   */
  courses: Course[];
  /** With the content of those that are locked for some. */
  chapters: Map<string, CourseChapter[]>;
  /**
   * At most one entry for each pair of course and user: the PUT handler looks for one before it
   * adds another.
   */
  courseProgress: CourseProgress[];
}

/**
 * There is no dollar sign before `{server}`, so it stays in the string as plain text. The slug
 * names both the folder and the file: "cloud-hopper" ends in "cloud-hopper/cloud-hopper.json".
 */
const getTemplateUrl = (slug: string): string => `{server}/files/public-assets/${slug}/${slug}.json`;
const getPictureUrl = (slug: string): string => `{server}/files/public-assets/${slug}/preview.png`;

/**
 * The values in `more` are spread last, so they win over the defaults. That holds for undefined
 * too: the teacher's guide passes `duration: undefined` to get rid of the 125.
 */
const makeTutorial = (
  id: string,
  category: Tutorial['category'],
  title: string,
  more: Partial<Tutorial> = {},
): Tutorial => ({
  id,
  type: 'video',
  category,
  title,
  description: `${title}, step by step.`,
  link: `{server}/tutorials/${id}`,
  thumbnailUrlByLocale: { en: getPictureUrl('cloud-hopper') },
  duration: 125,
  ...more,
});

/**
 * As with tutorials, `more` wins over the defaults. The title is put in lower case for the
 * description: "Game design" becomes "Learn game design from the ground up."
 */
const makeCourse = (id: string, title: string, more: Partial<Course>): Course => ({
  id,
  titleByLocale: { en: title },
  shortDescriptionByLocale: { en: `Learn ${title.toLowerCase()} from the ground up.` },
  levelByLocale: { en: 'Beginner' },
  imageUrlByLocale: { en: getPictureUrl('cloud-hopper') },
  specializationId: 'game-development',
  chaptersTargetCount: 2,
  durationInWeeks: 4,
  isLocked: false,
  ...more,
});

/**
 * Makes two chapters of different shape: the first is free and consists of items, the second has a
 * video, a template and tasks. Only the second is cut down when the course is locked. The ids are
 * built from the slug, so two calls for the same course need different slugs.
 */
const makeChapters = (slug: string): CourseChapter[] => [
  {
    id: `${slug}-1`,
    title: 'Look around',
    isFree: true,
    templates: [{ id: 'start', title: 'Start', url: getTemplateUrl('cloud-hopper') }],
    items: [
      { type: 'text', text: 'Every game has **scenes**, and every scene has objects.' },
      {
        type: 'task',
        title: 'Open the template',
        items: [{ type: 'text', text: 'Open it, and start a preview.' }],
        answer: { items: [{ type: 'text', text: 'The button is at the top.' }] },
      },
      { type: 'code', language: 'js', code: "const hero = 'Anna';\nconsole.log(hero);" },
      { type: 'table', header: ['Key', 'Does'], rows: [['Space', 'Jumps']] },
      { type: 'callout', kind: 'info', text: 'Save **often**.' },
    ],
  },
  {
    id: `${slug}-2`,
    title: 'Make it yours',
    videoUrl: `{server}/videos/links/${slug}`,
    templateUrl: getTemplateUrl('cloud-hopper'),
    tasks: [
      { title: 'Change the hero', text: 'Give the hero another picture.', hint: 'Double-click it.' },
      { title: 'Add a coin', text: 'Drag a coin onto the scene.', answer: { text: 'It is in the list.' } },
    ],
  },
];

/**
 * Each call builds new lists and maps, but the documents of the lessons are the catalogue's own
 * objects, so a change to one would show in every state. The premium course calls makeChapters
 * four times and gets eight chapters, from "premium-a-1" to "premium-d-2". Its chaptersTargetCount
 * of 10 is set by hand and doesn't follow from them.
 */
export const seedLearning = (): LearningState => ({
  lessons: new Map(lessons.map(({ document }) => [document.id, document])),
  inAppTutorialShortHeaders: lessons.map(({ document: { id }, title, points, isMiniTutorial, template }) => ({
    id,
    contentUrl: `{server}/files/lessons/${id}.json`,
    titleByLocale: { en: title },
    bulletPointsByLocale: points.map((en) => ({ en })),
    isMiniTutorial,
    shouldRestrictUI: isMiniTutorial,
    initialTemplateUrl: getTemplateUrl(template),
  })),
  tutorials: [
    makeTutorial('getting-started', 'official-beginner', 'Getting started'),
    makeTutorial('the-events', 'official-beginner', 'Events'),
    makeTutorial('variables', 'official-intermediate', 'Variables'),
    makeTutorial('functions', 'official-advanced', 'Functions', { duration: 3725 }),
    makeTutorial('platformer', 'full-game', 'A platformer'),
    makeTutorial('health-bar', 'game-mechanic', 'A health bar'),
    makeTutorial('teacher-guide', 'official-beginner', "The teacher's guide", {
      type: 'pdf-tutorial',
      isPrivateTutorial: true,
      duration: undefined,
    }),
    makeTutorial('curriculum-1', 'education-curriculum', 'What is a game?', {
      type: 'pdf-tutorial',
      isPrivateTutorial: true,
      sectionByLocale: { en: 'First term' },
      tagsByLocale: [{ en: 'Design' }],
      templateUrl: getTemplateUrl('cloud-hopper'),
    }),
    makeTutorial('curriculum-2', 'education-curriculum', 'Publishing a game', {
      sectionByLocale: { en: 'First term' },
      availableAt: '2030-03-01',
    }),
  ],
  courses: [
    makeCourse('first-game', 'Your first game', {}),
    makeCourse('game-design', 'Game design', {
      specializationId: 'game-design',
      isLocked: true,
      levelByLocale: { en: 'Intermediate' },
    }),
    makeCourse('premium-course', 'The whole craft', {
      specializationId: 'production-management',
      isLocked: true,
      levelByLocale: { en: 'Advanced' },
      chaptersTargetCount: 10,
      durationInWeeks: 12,
    }),
  ],
  chapters: new Map([
    ['first-game', makeChapters('first-game')],
    ['game-design', makeChapters('game-design')],
    ['premium-course', ['a', 'b', 'c', 'd'].flatMap((part) => makeChapters(`premium-${part}`))],
  ]),
  courseProgress: [],
});

/**
 * A course that is locked opens for those who own something with the id of the course. Without a
 * user there is nothing to look up, so it stays locked.
 */
const isCourseLocked = (state: State, course: Course, userId: string | null): boolean =>
  course.isLocked && !(userId && isOwned(state, userId, course.id));

/**
 * Picks the routes by how their paths begin. A new GET route of assetApi that begins with one of
 * these words becomes part of the type, and learningHandlers doesn't compile until it answers that
 * route.
 */
type LearningRoute = Extract<
  keyof Handlers<typeof assetApi>,
  `GET /${'in-app' | 'tutorial' | 'pdf' | 'course'}${string}`
>;

export const learningHandlers: Pick<Handlers<typeof assetApi>, LearningRoute> = {
  'GET /in-app-tutorial-short-header': { public: ({ state }) => state.inAppTutorialShortHeaders },
  'GET /tutorial': { public: ({ state }) => state.tutorials },
  'GET /pdf-tutorial/:id'({ path, state }) {
    // Only private tutorials are found here: "teacher-guide" is, while "variables" gets a 404
    // although it exists. Taking the id out of the result relies on refuse not returning.
    const { id } =
      state.tutorials.find((each) => each.id === path.id && each.isPrivateTutorial) ?? refuse(404);
    // The same address as the tutorial's link, which showTutorial answers with a page.
    return { id, downloadUrl: `{server}/tutorials/${id}` };
  },
  'GET /course': {
    // Spreads each course into a new object, because the state is shared by all users: writing
    // isLocked into the stored course would lock or unlock it for everybody.
    public: ({ userId, state }) =>
      state.courses.map((course) => ({ ...course, isLocked: isCourseLocked(state, course, userId) })),
  },
  'GET /course/:id/chapter': {
    public({ path, userId, state }) {
      // An unknown course is a 404, but a known one without an entry in `chapters` gives an empty
      // list.
      const course = state.courses.find(({ id }) => id === path.id) ?? refuse(404);
      const isLocked = isCourseLocked(state, course, userId);
      // Who hasn't unlocked "game-design" gets "game-design-1" whole, because it is free, and
      // "game-design-2" without its template and tasks. The short form names its fields one by
      // one, so a field that is added to the chapters stays out of it until it is listed here.
      return (state.chapters.get(course.id) ?? []).map((chapter) =>
        isLocked && !chapter.isFree
          ? { id: chapter.id, title: chapter.title, videoUrl: chapter.videoUrl, isLocked: true }
          : chapter,
      );
    },
  },
};

/**
 * Returns the stored entry itself and no copy. The PUT handler relies on this when it writes to
 * it.
 */
const findProgress = (state: State, courseId: string, userId: string): CourseProgress | undefined =>
  state.courseProgress.find((each) => each.courseId === courseId && each.userId === userId);

/**
 * Progress exists from the first PUT on. Until then, GET answers with a 404 and not with an empty
 * progress.
 */
export const courseProgressHandlers: Pick<
  Handlers<typeof userApi>,
  'GET /course/:id/progress' | 'PUT /course/:id/progress'
> = {
  'GET /course/:id/progress': ({ path, userId, state }) =>
    findProgress(state, path.id, userId) ?? refuse(404),
  'PUT /course/:id/progress'({ path, body, userId, state }) {
    // Only the progress is taken from the body. The course comes from the path and the user from
    // the call.
    const { progress } = body;
    const known = findProgress(state, path.id, userId);
    // Changes the entry in place. If a second one were pushed, findProgress would go on returning
    // the older one.
    if (known) known.progress = progress;
    else state.courseProgress.push({ courseId: path.id, userId, progress });
  },
};

/** What the pages of the tutorials say. */
const tutorialTexts: Record<string, string[]> = {
  'getting-started': [
    'Create a project from a template, and start a preview: the button is at the top.',
    'Then change one thing after the other: a picture, a speed, the place of a coin. Play it again each time.',
  ],
  'the-events': [
    'An event has conditions and actions. While all of its conditions are true, its actions run.',
    'An example: when the hero touches a coin, delete the coin and add 1 to the score.',
  ],
  variables: [
    'A variable remembers a number or a text, such as the score or the name of the player.',
    'Those of a scene are forgotten when the scene ends. Global variables last as long as the game.',
  ],
  functions: [
    'A function is a group of events with a name. Write it once, and use it wherever you need it.',
    'Its parameters say what it works on, such as the object that gets hurt.',
  ],
  platformer: [
    'Give the ground the behavior "Platform", and the hero the behavior "Platformer character".',
    'Start a preview: the arrow keys move the hero.',
  ],
  'health-bar': [
    'Remember the health in a variable. Take 1 away when an enemy touches the hero.',
    'Then add an event without conditions that makes the bar as wide as the health that is left.',
  ],
  'teacher-guide': [
    'Create an account for each student on the page "Teach", and put them into groups.',
    'Let everybody play a finished game first. Then each student changes one thing in it, and shows it.',
  ],
  'curriculum-1': [
    'Play a game together, and collect what it needs: a goal, rules, and something that is in the way.',
    'Then ask what happens when one of the rules is left out. Try it in the project of this lesson.',
  ],
  'curriculum-2': ['This lesson is not there yet.'],
};

/** "/tutorials/ID" */
export function showTutorial({ url, state, sendHtml }: HostedRequest): void {
  // "/tutorials/variables" becomes "variables".
  const id = decodeURIComponent(url.pathname).replace('/tutorials/', '');
  const tutorial = state.tutorials.find((each) => each.id === id);
  if (!tutorial) return void sendHtml(404, 'There is no such tutorial.');
  // A tutorial without an entry in tutorialTexts shows its description as the only paragraph, such
  // as "Variables, step by step."
  const paragraphs = (tutorialTexts[id] ?? [tutorial.description]).map((text) => `<p>${text}</p>`);
  sendHtml(
    200,
    `<style>body { max-width: 40em; margin: 2em auto; padding: 0 1em; font: 18px/1.5 sans-serif }</style>
    <h1>${tutorial.title}</h1>${paragraphs.join('')}`,
  );
}

/** "/files/lessons/ID.json" */
export function serveLesson({ url, state, sendJson }: HostedRequest): void {
  // Undoes what the seed did to build contentUrl. Only a ".json" at the very end is cut off.
  const id = decodeURIComponent(url.pathname)
    .replace('/files/lessons/', '')
    .replace(/\.json$/, '');
  const lesson = state.lessons.get(id);
  // An unknown lesson still gets a JSON body, an empty object, along with the 404.
  sendJson(lesson ? 200 : 404, lesson ?? {});
}
