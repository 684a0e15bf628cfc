import { assetApi } from '@editor/services/asset';
import { Catalogue } from '@editor/services/Catalogue';
import type { InAppTutorialShortHeader } from '@editor/services/learning';
import { Store } from '@foundation/Store';
import type { InAppTutorial, InAppTutorialProjectData } from './model/InAppTutorial';
import type { TutorialPlayer } from './TutorialPlayer';

export interface RunningTutorial {
  /** Differs with each start: authors load their lesson again while it runs. */
  startId: number;
  tutorial: InAppTutorial;
  startStepIndex: number;
  startProjectData: InAppTutorialProjectData;
}

interface InAppTutorialsState {
  running: RunningTutorial | null;
  /** Follows the running lesson, once its code is loaded. */
  player: TutorialPlayer | null;
}

/** The lesson that runs: at most one in the window. */
export const inAppTutorialsStore = new Store<InAppTutorialsState>({
  running: null,
  player: null,
});

export const inAppTutorials = new Catalogue('in-app tutorials', 'asset', () =>
  assetApi('GET /in-app-tutorial-short-header'),
);

export const getInAppTutorialShortHeader = (tutorialId: string): InAppTutorialShortHeader | undefined =>
  inAppTutorials.store.getState().content?.find(({ id }) => id === tutorialId);

let startsCount = 0;

export const startTutorial = (
  tutorial: InAppTutorial,
  { stepIndex = 0, projectData = {} }: { stepIndex?: number; projectData?: InAppTutorialProjectData } = {},
): void =>
  inAppTutorialsStore.update({
    running: {
      startId: ++startsCount,
      tutorial,
      startStepIndex: stepIndex,
      startProjectData: projectData,
    },
  });

export const endTutorial = (): void => inAppTutorialsStore.update({ running: null, player: null });
