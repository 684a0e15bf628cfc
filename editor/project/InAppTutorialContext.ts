import { createContext } from 'react';

export interface InAppTutorial {
  id: string;
}

/** The in-app tutorial that is running. Provided by whatever runs it. */
export const InAppTutorialContext = createContext<{ currentlyRunningInAppTutorial: InAppTutorial | null }>({
  currentlyRunningInAppTutorial: null,
});
