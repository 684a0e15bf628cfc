import { assetApi } from '@editor/services/asset';
import type { InAppTutorialShortHeader } from '@editor/services/learning';
import { Store } from '@foundation/Store';
import { hasService } from '@foundation/services/serviceUrls';
import type { InAppTutorial, InAppTutorialProjectData } from './model/InAppTutorial';
import type { TutorialPlayer } from './TutorialPlayer';

export interface RunningTutorial {
  tutorial: InAppTutorial;
  startStepIndex: number;
  startProjectData: InAppTutorialProjectData;
}

interface InAppTutorialsState {
  /** Null until they are loaded. */
  inAppTutorialShortHeaders: InAppTutorialShortHeader[] | null;
  inAppTutorialsFetchingError: unknown;
  running: RunningTutorial | null;
  /** Follows the running lesson, once its code is loaded. */
  player: TutorialPlayer | null;
}

/** The lessons that there are, and the one that runs: at most one in the window. */
export const inAppTutorialsStore = new Store<InAppTutorialsState>({
  inAppTutorialShortHeaders: null,
  inAppTutorialsFetchingError: null,
  running: null,
  player: null,
});

let loading: Promise<void> | null = null;

/** Loads the list once. Never rejects: the store has the error. */
export function fetchInAppTutorials(): Promise<void> {
  if (!hasService('asset') || inAppTutorialsStore.getState().inAppTutorialShortHeaders)
    return Promise.resolve();
  inAppTutorialsStore.update({ inAppTutorialsFetchingError: null });
  loading ??= assetApi('GET /in-app-tutorial-short-header')
    .then(
      (inAppTutorialShortHeaders) => inAppTutorialsStore.update({ inAppTutorialShortHeaders }),
      (inAppTutorialsFetchingError) => {
        console.error('An error occurred when fetching in app tutorials:', inAppTutorialsFetchingError);
        inAppTutorialsStore.update({ inAppTutorialsFetchingError });
      },
    )
    .finally(() => {
      loading = null;
    });
  return loading;
}

export const getInAppTutorialShortHeader = (tutorialId: string): InAppTutorialShortHeader | undefined =>
  inAppTutorialsStore.getState().inAppTutorialShortHeaders?.find(({ id }) => id === tutorialId);

export const startTutorial = (
  tutorial: InAppTutorial,
  { stepIndex = 0, projectData = {} }: { stepIndex?: number; projectData?: InAppTutorialProjectData } = {},
): void =>
  inAppTutorialsStore.update({
    running: { tutorial, startStepIndex: stepIndex, startProjectData: projectData },
  });

export const endTutorial = (): void => inAppTutorialsStore.update({ running: null, player: null });
