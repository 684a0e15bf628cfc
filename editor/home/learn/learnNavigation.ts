import { keepWithUser } from '@editor/account/UserStore';
import type { TutorialCategory } from '@editor/services/learning';
import { Store } from '@foundation/Store';

export type LearnSectionCategory = 'all-tutorials' | 'in-app-tutorials' | 'all-courses' | TutorialCategory;

interface LearnPlace {
  /** Null for the main page. */
  category: LearnSectionCategory | null;
  /** Covers the page under it. */
  courseId: string | null;
}

/** Where the user is among the pages of the section, to which they return from other tabs. */
export const useLearnNavigation = keepWithUser(() => {
  const store = new Store<LearnPlace>({ category: null, courseId: null });
  return { store, select: (place: Partial<LearnPlace>) => store.update(place) };
});
