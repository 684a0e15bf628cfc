/*
 * Draws the row of controls above a scene: the switch between the 2D and 3D editors, buttons that
 * run scene commands, and two buttons that open menus for the grid and the zoom. The editor comes
 * from `useSceneEditor`, so the components here pass no state to each other. A click goes to the
 * handler of an action or to a method of the editor, and what the buttons show is then read back
 * from the editor through its subscriptions.
 */
import { ActionButton } from '@editor/commands/ActionButton';
import { type EditorAction, isEnabled } from '@editor/commands/Command';
import { type ActionItemBuilder, useActionItems } from '@editor/commands/useActionItems';
import { subscribeToEdits } from '@editor/project/edits/edit';
import { afterFrame } from '@foundation/afterFrame';
import { msg, t } from '@foundation/i18n';
import { IconButton } from '@ui/buttons/IconButton';
import { CompactToggleButtons } from '@ui/compactFields/CompactToggleButtons';
import { ToolbarGroup, ToolbarSeparator } from '@ui/layout/Toolbar';
import { ElementWithContextMenu } from '@ui/menus/ElementWithContextMenu';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import { memo, useCallback, useSyncExternalStore } from 'react';
import { sceneCommands } from '../commands';
import type { SceneEditor } from '../model/SceneEditor';
import { useSceneEditor, useSceneEditorState } from '../model/useSceneEditor';
import { getContextMenuZoomItems } from '../operations/contextMenu';
import { setZoomFactor } from '../operations/view';
import { GridIcon, Mode2DIcon, Mode3DIcon, ZoomIcon } from './icons';
import { PanelButtons } from './PanelButtons';

const gridCommands = [sceneCommands.TOGGLE_WINDOW_MASK, sceneCommands.TOGGLE_GRID];

/**
 * The first entries are those of the context menu of the scene, then come fixed steps that call
 * the editor directly instead of through a command.
 */
const buildZoomMenu = (editor: SceneEditor, itemOf: ActionItemBuilder<SceneEditor>): MenuItemTemplate[] => [
  ...getContextMenuZoomItems(itemOf),
  { type: 'separator' },
  ...[5, 10, 25, 50, 100, 150, 200, 400].map((percent) => ({
    label: `${percent}%`,
    // A factor of 1 is the real size: 5% gives 0.05 and 400% gives 4.
    click: () => setZoomFactor(editor, percent / 100),
  })),
];

/** Renders only when its action is enabled or disabled, not at each step of a drag, and after the canvas. */
function Tool({ action }: { action: EditorAction<SceneEditor> }) {
  const editor = useSceneEditor();
  const subscribe = useCallback(
    (notify: () => void) => {
      // Waiting for the frame puts the check of `isEnabled` off as well, since React reads it
      // again only once it is notified.
      const notifyLater = () => void afterFrame(notify);
      // An edit can change what undo and redo may do, a selection what can be deleted. Each button
      // listens to both, so that it needn't know which of them its action depends on.
      const stops = [subscribeToEdits(notifyLater), editor.instancesSelection.changed.subscribe(notifyLater)];
      return () => {
        // React calls this when the button goes away or gets another editor. Both subscriptions
        // must end, or the old editor would keep notifying. `useCallback` keeps `subscribe` the
        // same between renders, without which each render would subscribe anew.
        for (const stop of stops) stop();
      };
    },
    [editor],
  );
  // The snapshot is a plain boolean, which React compares with the last one: twenty notifications
  // that all answer true cause no render. An object made on each call would count as a change
  // every time.
  const disabled = !useSyncExternalStore(subscribe, () => isEnabled(action, editor));
  return <ActionButton action={action} disabled={disabled} onClick={() => action.handler?.(editor)} />;
}

/**
 * Clicking only asks the editor for the other mode. Which button looks active follows from
 * `gameEditorMode` in the state, so it is also right when something else changes the mode.
 */
function ModeSwitch() {
  const editor = useSceneEditor();
  const mode = useSceneEditorState((state) => state.instancesEditorSettings.gameEditorMode);
  return (
    <span style={{ display: 'flex', flexShrink: 0, marginInline: 4 }}>
      <CompactToggleButtons
        id="game-editor-toggle"
        noSeparator
        buttons={[
          {
            id: '2d-instances-editor',
            label: t('2D'),
            tooltip: t('Top-down, classic editor'),
            renderIcon: (className) => <Mode2DIcon className={className} />,
            isActive: mode === 'instances-editor',
            onClick: () => editor.setGameEditorMode('instances-editor'),
          },
          {
            id: '3d-game-editor',
            label: t('3D'),
            tooltip: t('3D, real-time editor (new)'),
            renderIcon: (className) => <Mode3DIcon className={className} />,
            isActive: mode === 'embedded-game',
            onClick: () => editor.setGameEditorMode('embedded-game'),
          },
        ]}
      />
    </span>
  );
}

/** The compact one is for small windows, whose drawer has the buttons of the panels. */
export const SceneEditorToolbar = memo(function SceneEditorToolbar({ isCompact }: { isCompact: boolean }) {
  const editor = useSceneEditor();
  const itemOf = useActionItems(editor);
  // Made once and placed in one of two spots below: beside the panel buttons in a wide toolbar, or
  // just before the scene properties in a compact one. The two conditions exclude each other, so
  // it never shows twice.
  const gridButton = (
    <ElementWithContextMenu
      element={
        <IconButton size="small" color="default" tooltip={msg('Toggle/edit grid')}>
          <GridIcon fontSize="small" />
        </IconButton>
      }
      buildMenuTemplate={() => [
        ...gridCommands.map(itemOf),
        { type: 'separator' },
        itemOf(sceneCommands.OPEN_SETUP_GRID),
      ]}
    />
  );
  return (
    <ToolbarGroup lastChild>
      <ModeSwitch />
      {!isCompact && (
        <>
          <ToolbarSeparator />
          <PanelButtons size="small" />
          {gridButton}
          <ToolbarSeparator />
        </>
      )}
      <Tool action={sceneCommands.SCENE_EDITOR_UNDO} />
      <Tool action={sceneCommands.SCENE_EDITOR_REDO} />
      <ElementWithContextMenu
        element={
          <IconButton size="small" color="default" tooltip={msg('Change editor zoom')}>
            <ZoomIcon fontSize="small" />
          </IconButton>
        }
        buildMenuTemplate={() => buildZoomMenu(editor, itemOf)}
      />
      <Tool action={sceneCommands.DELETE_INSTANCES} />
      <ToolbarSeparator />
      {isCompact && gridButton}
      <Tool action={sceneCommands.OPEN_SCENE_PROPERTIES} />
    </ToolbarGroup>
  );
});
