import { InAppTutorialContext } from '@editor/project/InAppTutorialContext';
import { useStoreValue } from '@foundation/Store';
import { type ReactNode, useMemo } from 'react';
import { inAppTutorialsStore } from './inAppTutorials';

/** Tells lists and notices that a lesson runs, which needs them out of its way. */
export function InAppTutorialProvider({ children }: { children: ReactNode }) {
  const running = useStoreValue(inAppTutorialsStore, (state) => state.running);
  const value = useMemo(() => ({ currentlyRunningInAppTutorial: running?.tutorial ?? null }), [running]);
  return <InAppTutorialContext value={value}>{children}</InAppTutorialContext>;
}
