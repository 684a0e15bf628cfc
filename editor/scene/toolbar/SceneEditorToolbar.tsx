import { type MessageDescriptor, msg, t } from '@foundation/i18n';
import { IconButton } from '@ui/buttons/IconButton';
import { CompactToggleButtons } from '@ui/compactFields/CompactToggleButtons';
import { DeleteIcon } from '@ui/icons/icons';
import type { IconProps } from '@ui/icons/outlineIcon';
import { ToolbarGroup, ToolbarSeparator } from '@ui/layout/Toolbar';
import { ElementWithContextMenu } from '@ui/menus/ElementWithContextMenu';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import type { ComponentType } from 'react';
import type { SceneEditor } from '../model/SceneEditor';
import { useSceneEditor, useSceneEditorState } from '../model/useSceneEditor';
import { getContextMenuZoomItems } from '../operations/contextMenu';
import { openSceneProperties } from '../operations/sceneSettings';
import { setZoomFactor } from '../operations/view';
import { GridIcon, Mode2DIcon, Mode3DIcon, RedoIcon, SettingsIcon, UndoIcon, ZoomIcon } from './icons';
import { PanelButtons } from './PanelButtons';
import { type ActionName, useAction } from './useAction';

function buildGridMenu(editor: SceneEditor): MenuItemTemplate[] {
  const { windowMask, grid } = editor.state.instancesEditorSettings;
  return [
    { type: 'checkbox', label: t('Show Mask'), checked: windowMask, click: editor.toggleWindowMask },
    { type: 'checkbox', label: t('Show grid'), checked: grid, click: editor.toggleGrid },
    { type: 'separator' },
    { label: t('Setup grid'), click: () => editor.openDialog('setupGrid', {}) },
  ];
}

const buildZoomMenu = (editor: SceneEditor): MenuItemTemplate[] => [
  ...getContextMenuZoomItems(editor),
  { type: 'separator' },
  ...[5, 10, 25, 50, 100, 150, 200, 400].map((percent) => ({
    label: `${percent}%`,
    click: () => setZoomFactor(editor, percent / 100),
  })),
];

const button = (
  Icon: ComponentType<IconProps>,
  tooltip: MessageDescriptor,
  onClick?: () => void,
  enabled = true,
) => (
  <IconButton size="small" color="default" tooltip={tooltip} disabled={!enabled} onClick={onClick}>
    <Icon fontSize="small" />
  </IconButton>
);

function ActionButton(props: {
  action: ActionName;
  Icon: ComponentType<IconProps>;
  tooltip: MessageDescriptor;
}) {
  const { isEnabled, handler } = useAction(props.action);
  return button(props.Icon, props.tooltip, handler, isEnabled);
}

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
export function SceneEditorToolbar({ isCompact }: { isCompact: boolean }) {
  const editor = useSceneEditor();
  const gridButton = (
    <ElementWithContextMenu
      element={button(GridIcon, msg('Toggle/edit grid'))}
      buildMenuTemplate={() => buildGridMenu(editor)}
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
      <ActionButton action="undo" Icon={UndoIcon} tooltip={msg('Undo the last changes')} />
      <ActionButton action="redo" Icon={RedoIcon} tooltip={msg('Redo the last changes')} />
      <ElementWithContextMenu
        element={button(ZoomIcon, msg('Change editor zoom'))}
        buildMenuTemplate={() => buildZoomMenu(editor)}
      />
      <ActionButton
        action="deleteSelection"
        Icon={DeleteIcon}
        tooltip={msg('Delete the selected instances from the scene')}
      />
      <ToolbarSeparator />
      {isCompact && gridButton}
      {button(SettingsIcon, msg('Open settings'), () => openSceneProperties(editor))}
    </ToolbarGroup>
  );
}
