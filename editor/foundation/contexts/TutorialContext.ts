import { createContext } from 'react';

export interface Tutorial {
  id: string;
  /** The address of the tutorial, and of its translations by language code. */
  link: string;
  linkByLocale?: Record<string, string>;
}

/** The tutorials that screens link to: null until they are loaded, and while the online services are off. */
export const TutorialContext = createContext<{
  tutorials: Tutorial[] | null;
  fetchTutorials: () => void;
  error: Error | null;
}>({ tutorials: null, fetchTutorials() {}, error: null });
