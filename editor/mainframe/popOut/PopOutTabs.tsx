import { WindowCommandManagerProvider } from '@editor/commands/commandManagerProviders';
import { loadLater } from '@foundation/loadLater';
import { Suspense } from 'react';
import type { MainFrameProps } from '../MainFrameProps';
import { useMainFrameState } from '../state/MainFrameContext';

const PopOutTab = loadLater(async () => (await import('./PopOutTab')).PopOutTab);

/** One window for each tab that was popped out. */
export function PopOutTabs({ variant }: { variant: MainFrameProps }) {
  const tabs = useMainFrameState(({ editorTabs }) => editorTabs.panes.external.editors);
  // By id: the key of a tab changes when its item is renamed.
  return tabs.map((tab) => (
    <WindowCommandManagerProvider key={tab.id}>
      <Suspense>
        <PopOutTab editorTab={tab} variant={variant} />
      </Suspense>
    </WindowCommandManagerProvider>
  ));
}
