/*
 * Renders one pane: its tab strip or drawer bar, the toolbar and the editors of its tabs. The tabs
 * come from the frame's store, and clicks, drops and closing write back to it through helper
 * functions, which makes the pane render again. Closing goes through the editors first, as they
 * may refuse. The measured size is provided as the window size, so the contents lay themselves out
 * for the pane and not for the whole window.
 */
import { t } from '@foundation/i18n';
import { styled } from '@mui/material/styles';
import { DrawerTopBar } from '@ui/layout/DrawerTopBar';
import { BaseThemeProvider } from '@ui/themes/BaseThemeProvider';
import { FixedWindowSizeContext } from '@ui/window/useWindowSize';
import { useCallback } from 'react';
import { type EditorTab, isClosable } from '../EditorTabsState';
import { closeTabsAfterAsking, mayCloseTabs } from '../navigation/closeTabsAfterAsking';
import { popOutTab } from '../navigation/popOuts';
import { useMainFrame, useMainFrameState } from '../state/MainFrameContext';
import { DraggableEditorTabs } from '../tabStrip/DraggableEditorTabs';
import { TabsTitlebar } from '../tabStrip/TabsTitlebar';
import { moveEditorTabInPane } from '../tabs/moveEditorTabs';
import { changeCurrentTab } from '../tabs/openEditorTab';
import { PaneToolbarProvider } from '../toolbar/editorToolbarSlot';
import { MainFrameToolbar } from '../toolbar/MainFrameToolbar';
import type { PanePlace } from './PanesContainer';
import { TabContent } from './TabContent';
import { usePaneSize } from './usePaneSize';

const Pane = styled('div')({
  display: 'flex',
  flexDirection: 'column',
  flex: 1,
  minWidth: 0,
  position: 'relative',
});

/** Tabs, the toolbar, and below them the editor of the tab that is shown. */
export function EditorTabsPane(place: PanePlace) {
  const { paneIdentifier, isLeftMostPane, isRightMostPane, onCloseDrawer, onRequestPaneClose } = place;
  const { frame } = useMainFrame();
  const pane = useMainFrameState(({ editorTabs }) => editorTabs.panes[paneIdentifier]);
  const project = useMainFrameState((state) => state.currentProject);
  const { paneRef, sizeInfo } = usePaneSize(isLeftMostPane && isRightMostPane);
  // Undefined in an empty pane, which is why the toolbar reads its kind with an optional access.
  const selectedTab = pane.editors[pane.currentTab];
  // Memoized because React calls a changed ref callback with null and then with the element again.
  // A new function on each render would write to the store twice each time.
  const setTitleBarEnd = useCallback(
    (titleBarEnd: HTMLElement | null) => frame.store.update({ titleBarEnd }),
    [frame],
  );

  const closeTabs = (tabs: EditorTab[]) => {
    // When the pane's single tab is closed, onRequestPaneClose receives the function that removes
    // it and so decides when that happens. In other cases, such as closing all of three tabs,
    // undefined selects the default, which removes them immediately.
    const isLastOfSidePane = tabs.length === 1 && pane.editors.length === 1;
    void closeTabsAfterAsking(frame, tabs, isLastOfSidePane ? onRequestPaneClose : undefined);
  };
  // Tabs that can't be closed are left out here, so closing all or the others keeps them.
  const closableTabs = pane.editors.filter(isClosable);

  // Nothing but the empty container is rendered until its size is known. After that all editors of
  // the pane are rendered, with one marked active, and the id as key keeps an editor's state when
  // tabs are reordered. For a drop, tab 3 on tab 1 gives position 2, while tab 1 on tab 3 gives
  // position 3, since taking out the earlier tab shifts the later ones by one.
  return (
    <Pane ref={paneRef}>
      {sizeInfo && (
        <FixedWindowSizeContext value={sizeInfo}>
          <BaseThemeProvider>
            {onCloseDrawer ? (
              <DrawerTopBar
                id={`${paneIdentifier}-top-bar`}
                title={t('Ask AI')}
                drawerAnchor={isRightMostPane ? 'right' : 'left'}
                onClose={async () => {
                  // Closing the drawer asks all its editors but removes no tab here. A single
                  // refusal keeps it open.
                  if (await mayCloseTabs(pane.editors)) onCloseDrawer();
                }}
                disableSafeAreaTopMargin
              />
            ) : (
              <TabsTitlebar
                isLeftMostPane={isLeftMostPane}
                isRightMostPane={isRightMostPane}
                endRef={paneIdentifier === 'center' ? setTitleBarEnd : undefined}
                toggleProjectManager={
                  paneIdentifier === 'center'
                    ? () =>
                        frame.store.update(({ isProjectManagerOpen }) => ({
                          isProjectManagerOpen: !isProjectManagerOpen,
                        }))
                    : undefined
                }
              >
                <DraggableEditorTabs
                  pane={pane}
                  onClickTab={(index) =>
                    frame.store.update(({ editorTabs }) => ({
                      editorTabs: changeCurrentTab(editorTabs, paneIdentifier, index),
                    }))
                  }
                  onCloseTab={(tab) => closeTabs([tab])}
                  onCloseOtherTabs={(tab) => closeTabs(closableTabs.filter((other) => other !== tab))}
                  onCloseAll={() => closeTabs(closableTabs)}
                  onPopOutTab={(tab) => popOutTab(frame, tab)}
                  onDropTab={(from, to) =>
                    frame.store.update(({ editorTabs }) => ({
                      // Right after the tab that it was dropped on.
                      editorTabs: moveEditorTabInPane(
                        editorTabs,
                        paneIdentifier,
                        from,
                        from > to ? to + 1 : to,
                      ),
                    }))
                  }
                />
              </TabsTitlebar>
            )}
            <PaneToolbarProvider>
              <MainFrameToolbar editorKind={selectedTab?.kind} />
              {pane.editors.map((tab) => (
                <TabContent
                  key={tab.id}
                  tab={tab}
                  paneIdentifier={paneIdentifier}
                  isActive={tab === selectedTab}
                  project={project}
                />
              ))}
            </PaneToolbarProvider>
          </BaseThemeProvider>
        </FixedWindowSizeContext>
      )}
    </Pane>
  );
}
