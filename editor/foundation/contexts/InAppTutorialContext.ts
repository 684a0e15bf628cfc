import { createContext } from 'react';

export interface InAppTutorial {
  id: string;
}

/** The tutorial that leads through the editor itself. Whoever runs it provides it. */
export const InAppTutorialContext = createContext<{ currentlyRunningInAppTutorial: InAppTutorial | null }>({
  currentlyRunningInAppTutorial: null,
});
