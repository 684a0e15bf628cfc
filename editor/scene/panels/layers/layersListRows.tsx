/*
 * Builds the rows of the layers list as plain data: a header with the actions for the whole list,
 * one row per layer, and a background color row if the target has a layout. Values such as
 * visibility, lock and color are read once, while a row is built, and its click handlers hold on
 * to them. The rows thus have to be built again after each change. The radio is the exception, as
 * it follows the editor's state by itself.
 */
import type { Layer, Layout } from '@core/library';
import { edit } from '@editor/project/edits/edit';
import type { RgbColor } from '@foundation/colors';
import { i18n, msg, t } from '@foundation/i18n';
import Radio from '@mui/material/Radio';
import Tooltip from '@mui/material/Tooltip';
import { ColorPicker } from '@ui/fields/ColorPicker';
import { AddIcon, LockedIcon, VisibilityIcon, VisibilityOffIcon } from '@ui/icons/icons';
import { outlineIcon } from '@ui/icons/outlineIcon';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import { makeRowMenuItem } from '@ui/tree/rowMenuItems';
import type { TreeViewItem, TreeViewItemButton } from '@ui/tree/TreeViewItem';
import { Lightbulb, LightbulbOff } from 'lucide-react';
import type { ReactNode } from 'react';
import type { SceneEditor } from '../../model/SceneEditor';
import { useSceneEditor, useSceneEditorState } from '../../model/useSceneEditor';
import {
  addLayer,
  addLightingLayer,
  askToRemoveLayer,
  findLightingLayer,
  getLayersEditTarget,
  setLayerLocked,
  setLayerVisibility,
} from '../../operations/layers';
import { selectLayer } from '../../operations/selection';
import { UnlockedIcon } from '../lockIcons';

const EffectsOnIcon = outlineIcon(Lightbulb);
const EffectsOffIcon = outlineIcon(LightbulbOff);

/**
 * Only rows of layers have a layer, and that is how LayersList tells them from the header and the
 * background. An empty menu hides the menu icon.
 */
export interface LayersListRow extends TreeViewItem {
  id: string;
  htmlId?: string;
  name: string;
  layer?: Layer;
  buttons?: TreeViewItemButton[];
  rightComponent?: ReactNode;
  menu: MenuItemTemplate[];
}

type StartRenaming = (layer: Layer) => void;

/**
 * Made from the pointer rather than the name or position, so a row keeps its id when its layer is
 * renamed or moved. Renaming finds the row by it.
 */
export const getLayerRowId = (layer: Layer): string => `layer-${layer.ptr}`;

/** The header, the layers from top to bottom, and the background of a scene. */
export function makeLayersListRows(editor: SceneEditor, startRenaming: StartRenaming): LayersListRow[] {
  // Positions are taken before the order is reversed: of three layers, the top row gets the htmlId
  // layer-2 and the bottom one layer-0.
  const { layersContainer, layout } = editor.target;
  return [
    makeHeaderRow(editor, startRenaming),
    ...layersContainer.layers
      .map((layer, position) => makeLayerRow(editor, layer, position, startRenaming))
      .reverse(),
    ...(layout ? [makeBackgroundRow(editor, layout)] : []),
  ];
}

function makeHeaderRow(editor: SceneEditor, startRenaming: StartRenaming): LayersListRow {
  const { target } = editor;
  // The flag is kept on the project, not on the scene that is being edited.
  const areEffectsHidden = target.project.areEffectsHiddenInEditor();
  const effectsButton: TreeViewItemButton = {
    id: 'show-effects-button',
    icon: areEffectsHidden ? <EffectsOffIcon /> : <EffectsOnIcon />,
    label: areEffectsHidden
      ? msg('Display effects/lighting in the editor')
      : msg('Disable effects/lighting in the editor'),
    click: () =>
      edit(getLayersEditTarget(target), () => target.project.setEffectsHiddenInEditor(!areEffectsHidden)),
  };
  const addButton: TreeViewItemButton = {
    id: 'add-layer-button',
    icon: <AddIcon />,
    label: msg('Add a layer'),
    // The new layer is selected before its name is opened for editing, and startRenaming needs the
    // layer itself to work out the row id.
    click() {
      const layer = addLayer(target);
      selectLayer(editor, layer);
      startRenaming(layer);
    },
  };
  // The effects button is only offered while editing in the game. The menu is derived from the
  // same array, so both show the same actions.
  const buttons = editor.isEditedInGame ? [effectsButton, addButton] : [addButton];
  return {
    id: 'layers',
    name: '',
    isRoot: true,
    buttons,
    menu: [
      ...buttons.map(({ label, click }) => ({ label: i18n._(label), click })),
      {
        label: t('Add 2D lighting layer'),
        enabled: !findLightingLayer(target),
        click: () => addLightingLayer(target, 200),
      },
    ],
  };
}

function makeLayerRow(
  editor: SceneEditor,
  layer: Layer,
  position: number,
  startRenaming: StartRenaming,
): LayersListRow {
  // The base layer is the one with an empty name. It gets a title for display only, and can be
  // neither renamed nor deleted.
  const name = layer.getName();
  const isVisible = layer.getVisibility();
  // The instances of a hidden layer can't be selected either.
  const isLocked = layer.isLocked() || !isVisible;
  // Writes the opposite of what was read when the row was built; a row that wasn't renewed would
  // write the same value twice.
  const toggleVisibility = () => setLayerVisibility(editor.target, layer, !isVisible);
  // A hidden layer counts as locked here even if its own flag is off, so the toggle would write
  // false for it. The button and the menu item are therefore disabled until the layer is visible,
  // when isLocked equals the flag again.
  const toggleLock = () => setLayerLocked(editor.target, layer, !isLocked);
  return {
    id: getLayerRowId(layer),
    htmlId: `layer-${position}`,
    name: name || t('Base layer'),
    layer,
    rightComponent: <ChosenLayerRadio layer={layer} />,
    buttons: [
      {
        id: 'layer-visibility',
        label: msg('Visible'),
        icon: isVisible ? <VisibilityIcon fontSize="small" /> : <VisibilityOffIcon fontSize="small" />,
        click: toggleVisibility,
      },
      {
        id: 'layer-lock',
        label: msg('Locked'),
        icon: isLocked ? <LockedIcon fontSize="small" /> : <UnlockedIcon fontSize="small" />,
        enabled: isVisible,
        click: toggleLock,
      },
    ],
    menu: [
      makeRowMenuItem('rename', () => startRenaming(layer), { enabled: !!name }),
      makeRowMenuItem('delete', () => askToRemoveLayer(editor, layer), { enabled: !!name }),
      { type: 'separator' },
      {
        label: t('Open layer editor'),
        click: () => editor.openDialog('layerEditor', { layer, initialTab: 'properties' }),
      },
      { type: 'separator' },
      { type: 'checkbox', label: t('Visible'), checked: isVisible, click: toggleVisibility },
      { type: 'checkbox', label: t('Locked'), checked: isLocked, enabled: isVisible, click: toggleLock },
    ],
  };
}

/**
 * The chosen layer is separate from the selected one. Each radio watches the state itself, so
 * choosing another layer updates the radios without new rows.
 */
function ChosenLayerRadio({ layer }: { layer: Layer }) {
  const editor = useSceneEditor();
  const isChosen = useSceneEditorState((state) => state.chosenLayer === layer);
  const label = t('Layer where instances are added by default');
  return (
    <Tooltip title={label} describeChild>
      <Radio
        id={`layer-selected-${isChosen ? 'checked' : 'unchecked'}`}
        size="small"
        style={{ padding: 4 }}
        slotProps={{ input: { 'aria-label': label } }}
        checked={isChosen}
        onChange={() => editor.store.update({ chosenLayer: layer })}
      />
    </Tooltip>
  );
}

/**
 * The color is stored on the layout, so a target without one has no such row.
 */
function makeBackgroundRow({ target }: SceneEditor, layout: Layout): LayersListRow {
  const color = {
    r: layout.getBackgroundColorRed(),
    g: layout.getBackgroundColorGreen(),
    b: layout.getBackgroundColorBlue(),
  };
  // Recorded as an edit of the kind 'properties', one of the two that LayersList watches, so the
  // row is built again with the new color.
  const setColor = ({ r, g, b }: RgbColor) =>
    edit({ kind: 'properties', place: target }, () => layout.setBackgroundColor(r, g, b));
  return {
    id: 'background-color',
    name: t('Background color'),
    // Like a header, it can be neither selected nor dragged.
    isRoot: true,
    rightComponent: <ColorPicker disableAlpha color={color} onChangeComplete={({ rgb }) => setColor(rgb)} />,
    menu: [],
  };
}
