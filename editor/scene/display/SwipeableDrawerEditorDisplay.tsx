/*
 * Lays out the scene editor with the canvas over the whole area, and a drawer and a bar of panel
 * buttons on top of its lower edge. One state holds the panel and how far the drawer is open.
 * Commands change it through the `display` that the component registers on the editor, and the
 * drawer changes it by swipes and taps. An effect passes the outcome on to the store as
 * `shownPanels`.
 */
import { i18n } from '@foundation/i18n';
import { Surface } from '@ui/layout/Surface';
import { Toolbar, ToolbarGroup } from '@ui/layout/Toolbar';
import { useElementSize } from '@ui/layout/useElementSize';
import { useLayoutEffect, useState } from 'react';
import type { SceneEditorPanelId } from '../model/SceneEditorState';
import { useSceneEditor } from '../model/useSceneEditor';
import { PropertiesPanelTitle } from '../panels/properties/PropertiesPanel';
import { PanelButtons } from '../toolbar/PanelButtons';
import { CentralPane } from './CentralPane';
import { Panel, sceneEditorPanels } from './panels';
import { type DrawerOpeningState, getDrawerHeight, SwipeableDrawer } from './SwipeableDrawer';

/**
 * Used for the toolbar and again in the margin of the central pane, which has to clear the bar
 * even when the drawer is closed.
 */
const buttonsBarHeight = 44;

interface DrawerState {
  /**
   * Null until a panel is first opened. Closing keeps it, so what counts as shown depends on
   * `openingState` as well.
   */
  panel: SceneEditorPanelId | null;
  openingState: DrawerOpeningState;
}

/**
 * From closed, a panel opens half way. With Layers fully open, toggling Properties swaps the
 * content and keeps the height, and toggling Layers closes the drawer.
 */
function toggle({ panel, openingState }: DrawerState, toggled: SceneEditorPanelId): DrawerState {
  if (openingState === 'closed') return { panel: toggled, openingState: 'halfOpen' };
  return { panel: toggled, openingState: toggled === panel ? 'closed' : openingState };
}

/** For small windows: the canvas fills the tab, and a drawer shows one panel at a time. */
export function SwipeableDrawerEditorDisplay({ isActive }: { isActive: boolean }) {
  const editor = useSceneEditor();
  const [measure, size] = useElementSize();
  const [{ panel, openingState }, setDrawer] = useState<DrawerState>({ panel: null, openingState: 'closed' });
  // Before the element has been measured there is no size, and 0 stands in for it.
  const maxHeight = size?.height ?? 0;

  useLayoutEffect(() => {
    editor.display = {
      name: 'swipeableDrawer',
      // Works from the drawer state at the time of the update, so the function stays correct
      // without being registered again after each change.
      toggleEditorView: (toggled) => setDrawer((drawer) => toggle(drawer, toggled)),
    };
  }, [editor]);
  useLayoutEffect(() => {
    // A closed drawer shows nothing, even though its last panel is still remembered and mounted.
    editor.store.update({ shownPanels: panel && openingState !== 'closed' ? [panel] : [] });
  }, [editor, panel, openingState]);

  return (
    <div
      ref={measure}
      style={{ position: 'relative', display: 'flex', flex: 1, minWidth: 0, overflow: 'hidden' }}
    >
      <CentralPane
        isActive={isActive}
        marginBottom={buttonsBarHeight + getDrawerHeight(openingState, maxHeight)}
      />
      <div
        id="swipeable-drawer-container"
        style={{
          position: 'absolute',
          inset: 'auto 0 0',
          pointerEvents: 'all',
          // Looks opaque. Without a GPU, Chromium cuts off the top of a WebGL canvas as high as opaque elements cover
          // its bottom.
          opacity: 0.999,
        }}
      >
        <SwipeableDrawer
          maxHeight={maxHeight}
          title={
            panel === 'properties' ? (
              <PropertiesPanelTitle />
            ) : (
              panel && i18n._(sceneEditorPanels[panel].drawerTitle)
            )
          }
          openingState={openingState}
          setOpeningState={(state) => setDrawer({ panel, openingState: state })}
        >
          {panel && <Panel key={panel} id={panel} />}
        </SwipeableDrawer>
        <Surface background="medium" square style={{ position: 'relative' }}>
          <Toolbar height={buttonsBarHeight}>
            <ToolbarGroup spaceOut>
              <PanelButtons size="medium" />
            </ToolbarGroup>
          </Toolbar>
        </Surface>
      </div>
    </div>
  );
}
