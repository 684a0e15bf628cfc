import { createContext } from 'react';

export interface Tutorial {
  id: string;
  link: string;
  /** URLs by language code. */
  linkByLocale?: Record<string, string>;
}

interface Tutorials {
  /** Null until they are loaded. */
  tutorials: Tutorial[] | null;
  fetchTutorials: () => void;
}

/** The public tutorials. Provided by whatever loads them. */
export const TutorialContext = createContext<Tutorials>({
  tutorials: null,
  fetchTutorials: () => {},
});
