import { InAppTutorialContext } from '@editor/project/InAppTutorialContext';
import { useStoreValue } from '@foundation/Store';
import { TutorialContext } from '@ui/status/TutorialContext';
import { type ReactNode, useMemo } from 'react';
import { inAppTutorialsStore } from './inAppTutorials';
import { publicTutorials } from './publicTutorials';

/** Gives editors the tutorials that they suggest, and tells lists and notices that a lesson needs them out of its way. */
export function InAppTutorialProvider({ children }: { children: ReactNode }) {
  const running = useStoreValue(inAppTutorialsStore, (state) => state.running);
  const runningValue = useMemo(
    () => ({ currentlyRunningInAppTutorial: running?.tutorial ?? null }),
    [running],
  );
  const tutorials = useStoreValue(publicTutorials.store, ({ content }) => content);
  const tutorialsValue = useMemo(
    // A lesson is enough at a time.
    () => ({ tutorials: running ? null : tutorials, fetchTutorials: publicTutorials.load }),
    [tutorials, running],
  );
  return (
    <InAppTutorialContext value={runningValue}>
      <TutorialContext value={tutorialsValue}>{children}</TutorialContext>
    </InAppTutorialContext>
  );
}
