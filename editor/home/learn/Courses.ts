import type { AuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { keepWithUser, UserStore } from '@editor/account/UserStore';
import { assetApi } from '@editor/services/asset';
import type { Course, CourseChapter } from '@editor/services/learning';
import type { Session } from '@editor/services/makeServiceClient';
import { userApi } from '@editor/services/user';
import { isProductPaidFor } from '@editor/stores/purchases/ownedProducts';
import { runInPool } from '@foundation/async/runInPool';
import { i18n } from '@foundation/i18n';
import type { Preferences } from '@foundation/preferences/PreferencesStore';
import { extractWebApiError, mayPass } from '@foundation/services/WebApiError';
import { homePreferences } from '../preferences';
import { applyChanges, type ChaptersProgress, isSameChange, type TaskChange } from './courseProgress';
import { warnOfUnknownSpecializations } from './courseTexts';

/** An opened course: what it teaches, and how far the user has come. */
export interface CourseContent {
  chapters: CourseChapter[];
  /** With the ticks that aren't saved yet. */
  progress: ChaptersProgress;
}

interface CoursesState {
  courses: Course[] | null;
  /** By course. */
  contents: Record<string, CourseContent>;
  /** Why contents couldn't be loaded. */
  contentErrors: Record<string, unknown>;
}

const { unsavedCourseTasks } = homePreferences;
const saveDelayMs = 500;
const retryDelayMs = 10_000;
/** They double with each attempt. */
const [firstUnlockDelayMs, longestUnlockDelayMs] = [2000, 60_000];
const requestsAtOnce = 4;

async function loadProgress(courseId: string, session: Session | null): Promise<ChaptersProgress> {
  if (!session) return [];
  try {
    const known = await userApi('GET /course/:id/progress', { path: { id: courseId }, session });
    return known?.progress ?? [];
  } catch (error) {
    // Not before the user has ticked something.
    if (extractWebApiError(error)?.status === 404) return [];
    throw error;
  }
}

async function listCourses(session: Session | null): Promise<Course[]> {
  const courses = await assetApi('GET /course', { session });
  warnOfUnknownSpecializations(courses);
  return courses;
}

/** The courses that there are for the user, and the progress in them. */
export class Courses {
  readonly store: UserStore<CoursesState>;
  /** By course: what the user ticks while it loads, whose answer may be older. Answers to earlier loads are dropped. */
  private readonly loads = new Map<string, TaskChange[]>();
  private readonly timers = new Map<string, ReturnType<typeof setTimeout>>();
  /** The courses whose progress is being saved. */
  private readonly savingIds = new Set<string>();
  /** The courses of which it is known whether the user has begun them. */
  private readonly checkedIds = new Set<string>();
  private unlockTimer: ReturnType<typeof setTimeout> | undefined;
  private userId: string | undefined;
  private ownedCount: number;

  constructor(
    private readonly user: AuthenticatedUser,
    private readonly preferences: Preferences,
  ) {
    this.store = new UserStore<CoursesState>(user, {
      courses: null,
      contents: {},
      contentErrors: {},
    });
    this.userId = this.store.getSession()?.userId;
    this.ownedCount = this.countOwned();
    user.store.subscribe(this.followUser);
  }

  private countOwned(): number {
    const { coursePurchases, bundlePurchases, receivedBundles } = this.user.store.getState();
    const lists = [coursePurchases, bundlePurchases, receivedBundles];
    return lists.reduce((count, list) => count + (list?.length ?? 0), 0);
  }

  private readonly followUser = (): void => {
    const userId = this.store.getSession()?.userId;
    const hadCourses = this.store.getState().courses !== null;
    const ownedCount = this.countOwned();
    if (userId !== this.userId) {
      this.userId = userId;
      clearTimeout(this.unlockTimer);
      this.loads.clear();
      this.checkedIds.clear();
    } else if (hadCourses && ownedCount !== this.ownedCount) void this.unlock();
    this.ownedCount = ownedCount;
  };

  private getUnsaved(courseId: string, userId = this.store.getSession()?.userId): readonly TaskChange[] {
    return (userId && this.preferences.get(unsavedCourseTasks)[userId]?.[courseId]) || [];
  }

  private setUnsaved(courseId: string, userId: string, changes: readonly TaskChange[]): void {
    const { [courseId]: _, ...others } = this.preferences.get(unsavedCourseTasks)[userId] ?? {};
    const all = changes.length > 0 ? { ...others, [courseId]: changes } : others;
    this.preferences.setEntry(unsavedCourseTasks, userId, Object.keys(all).length > 0 ? all : undefined);
  }

  /** Loads the courses, with what of them is locked. */
  fetchCourses = (): Promise<void> => this.store.load('courses', listCourses);

  /** The service may need a moment after a payment. */
  private isUnlockPending(): boolean {
    const user = this.user.store.getState();
    const { courses } = this.store.getState();
    return !!courses?.some(
      ({ id, isLocked }) => isLocked && isProductPaidFor(user, { id, productType: 'COURSE' }),
    );
  }

  /** After a purchase. What is open stays on the screen until its new content is there. */
  unlock = async (retryDelay = firstUnlockDelayMs): Promise<void> => {
    const opened = new Set([...Object.keys(this.store.getState().contents), ...this.loads.keys()]);
    clearTimeout(this.unlockTimer);
    // Its chapters may be unlocked no sooner than the course.
    await this.store.reload('courses', listCourses);
    const error = this.store.getState().loadErrors.courses;
    const hasFailed = !!error && mayPass(error);
    if (hasFailed || (retryDelay < longestUnlockDelayMs && this.isUnlockPending())) {
      clearTimeout(this.unlockTimer);
      const nextDelay = Math.min(2 * retryDelay, longestUnlockDelayMs);
      this.unlockTimer = setTimeout(() => void this.unlock(nextDelay), retryDelay);
    }
    if (hasFailed) return;
    await Promise.all([...opened].map((id) => this.fetchContent(id)));
  };

  fetchContent = async (courseId: string, knownProgress?: ChaptersProgress): Promise<void> => {
    const session = this.store.getSession();
    const setError = (error: unknown) =>
      this.store.update(({ contentErrors }) => ({ contentErrors: { ...contentErrors, [courseId]: error } }));
    setError(undefined);
    const changes = [...this.getUnsaved(courseId)];
    this.loads.set(courseId, changes);
    const isCurrent = () => this.loads.get(courseId) === changes;
    try {
      const [chapters, saved] = await Promise.all([
        assetApi('GET /course/:id/chapter', {
          path: { id: courseId },
          query: { language: i18n.locale },
          session,
        }),
        knownProgress ?? loadProgress(courseId, session),
      ]);
      if (!isCurrent()) return;
      const progress = applyChanges(saved, changes);
      this.setContent(courseId, { chapters, progress });
      if (this.getUnsaved(courseId).length > 0) this.saveLater(courseId);
    } catch (error) {
      if (!isCurrent()) return;
      console.error(`An error occurred while fetching chapters for course ${courseId}:`, error);
      setError(error);
    } finally {
      if (isCurrent()) this.loads.delete(courseId);
    }
  };

  /** Cards show how far the user has come: it loads what the user has begun, once. */
  fetchBegunContents = async (courseIds: readonly string[]): Promise<void> => {
    const session = this.store.getSession();
    if (!session) return;
    const unknownIds = courseIds.filter((id) => !this.checkedIds.has(id));
    for (const id of unknownIds) this.checkedIds.add(id);
    await runInPool(unknownIds, requestsAtOnce, async (id) => {
      try {
        const progress = await loadProgress(id, session);
        const isCurrent = this.store.getSession()?.userId === session.userId;
        if (isCurrent && progress.length > 0 && !this.store.getState().contents[id])
          await this.fetchContent(id, progress);
      } catch (error) {
        console.error(`Unable to load the progress in course ${id}:`, error);
        this.checkedIds.delete(id);
      }
    });
  };

  private setContent(courseId: string, content: CourseContent): void {
    this.store.update(({ contents }) => ({ contents: { ...contents, [courseId]: content } }));
  }

  /** Shows the tick at once, and saves it. */
  completeTask = (courseId: string, change: TaskChange): void => {
    const content = this.store.getState().contents[courseId];
    if (!content) return;
    const session = this.store.getSession();
    if (!session) {
      this.user.onOpenLoginDialog();
      return;
    }
    const others = this.getUnsaved(courseId).filter(
      ({ chapterId, taskIndex }) => chapterId !== change.chapterId || taskIndex !== change.taskIndex,
    );
    this.setUnsaved(courseId, session.userId, [...others, change]);
    this.loads.get(courseId)?.push(change);
    this.setContent(courseId, { ...content, progress: applyChanges(content.progress, [change]) });
    this.saveLater(courseId);
  };

  private saveLater(courseId: string, delayMs = saveDelayMs): void {
    clearTimeout(this.timers.get(courseId));
    this.timers.set(
      courseId,
      setTimeout(() => void this.save(courseId), delayMs),
    );
  }

  /** The service replaces the whole record, which may have ticks from another computer by now. */
  private async save(courseId: string): Promise<void> {
    this.timers.delete(courseId);
    // Two at the same time could each erase what the other saves.
    if (this.savingIds.has(courseId)) return this.saveLater(courseId);
    const saved = this.getUnsaved(courseId);
    const session = this.store.getSession();
    if (!session || saved.length === 0) return;
    this.savingIds.add(courseId);
    try {
      const progress = applyChanges(await loadProgress(courseId, session), saved);
      await userApi('PUT /course/:id/progress', { path: { id: courseId }, session, body: { progress } });
      // Ticks that came meanwhile have a save of their own.
      const newer = this.getUnsaved(courseId, session.userId).filter(
        (change) => !saved.some((each) => isSameChange(each, change)),
      );
      this.setUnsaved(courseId, session.userId, newer);
      const content = this.store.getState().contents[courseId];
      if (content && this.store.getSession()?.userId === session.userId)
        this.setContent(courseId, { ...content, progress: applyChanges(progress, newer) });
    } catch (error) {
      console.error('The progress in the course was not saved:', error);
      // Newer ticks are saved sooner, with these.
      if (mayPass(error) && !this.timers.has(courseId)) this.saveLater(courseId, retryDelayMs);
    } finally {
      this.savingIds.delete(courseId);
    }
  }
}

/** The same for all who ask, however often their screens are opened. */
export const useCourses = keepWithUser((user, preferences) => new Courses(user, preferences));
