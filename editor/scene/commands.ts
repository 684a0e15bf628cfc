/** What users can do in a scene editor: its toolbar, menus and keys, and the command palette, read these records. */
import { type CommandOption, defineCommands, type EditorAction } from '@editor/commands/Command';
import { mapFor } from '@editor/project/mapFor';
import { ObjectsRenderingService } from '@editor/rendering/ObjectsRenderingService';
import { sharedCommands } from '@editor/workbench/sharedCommands';
import { msg, t } from '@foundation/i18n';
import { DeleteIcon, RedoIcon, SettingsIcon, UndoIcon } from '@ui/icons/icons';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { Boxes, Layers, List, Shapes, SlidersHorizontal } from 'lucide-react';
import type { SceneEditor } from './model/SceneEditor';
import type { ObjectEditorTab, SceneEditorPanelId } from './model/SceneEditorState';
import {
  copySelection,
  cutSelection,
  deleteSelection,
  duplicateSelection,
  hasInstancesInClipboard,
  paste,
} from './operations/editSelection';
import { openSceneProperties, openSceneVariables } from './operations/sceneSettings';
import { selectAllInstances } from './operations/selection';
import {
  focusOnSelection,
  zoomIn,
  zoomOut,
  zoomToFitContent,
  zoomToFitSelection,
  zoomToInitialPosition,
} from './operations/view';

/**
 * The panel is fixed when the record is built, the editor is passed when the command runs. The
 * same handler opens and closes the panel, so no command has to know which state it is in.
 */
const togglePanel = (id: SceneEditorPanelId) => (editor: SceneEditor) => editor.toggleEditorView(id);

/**
 * Called in two steps: the tab is bound once in the records below, and the inner function lists
 * the objects each time options are asked for, so added or renamed objects show up without any
 * update here. With two objects, `getObjectOptions('effects')` yields two options that both open
 * the object editor on its effects tab.
 */
const getObjectOptions =
  (initialTab: ObjectEditorTab) =>
  (editor: SceneEditor): CommandOption[] => {
    const { project, objectsContainer } = editor.target;
    return objectsContainer.objects.map((object) => ({
      text: object.getName(),
      iconSrc: ObjectsRenderingService.getThumbnail(project, object.getConfiguration()),
      // `global: false` holds because the list above comes from `objectsContainer` alone. Options
      // for objects of `globalObjectsContainer` would need their own flag.
      handler: () => editor.openDialog('objectEditor', { object, global: false, initialTab }),
    }));
  };

/**
 * Flattens twice: first from the two containers to their group lists, then from each list to its
 * groups. A missing container gives an empty array, which `flatMap` drops. With two groups in the
 * first container and one in the global one, the result is three options, the global one last. The
 * groups are reached by index through `count` and `getAt`, since the list is no array.
 */
const getGroupOptions = (editor: SceneEditor): CommandOption[] =>
  [editor.target.objectsContainer, editor.target.globalObjectsContainer]
    .flatMap((container) => container?.getObjectGroups() ?? [])
    .flatMap((groups) => mapFor(0, groups.count(), (index) => groups.getAt(index)))
    .map((group) => ({ text: group.getName(), handler: () => editor.openDialog('groupEditor', { group }) }));

/** The layer on top comes first. */
const getLayerOptions =
  (initialTab: 'properties' | 'effects') =>
  (editor: SceneEditor): CommandOption[] =>
    editor.target.layersContainer.layers.toReversed().map((layer) => ({
      text: layer.getName() || t('Base layer'),
      // The layer object itself is passed on, not its text, so a layer with an empty name opens as
      // well although it is listed as "Base layer". `toReversed` makes a copy; an in-place
      // `reverse` would change the order of the layers in the target.
      handler: () => editor.openDialog('layerEditor', { layer, initialTab }),
    }));

/**
 * Shared by deleting here and by the two selection views in `sceneActions`, so that they are
 * enabled under the same condition.
 */
const hasSelection = ({ instancesSelection }: SceneEditor) => instancesSelection.hasSelectedInstances();

/**
 * An entry has either a `handler`, which runs at once, or `generateOptions`, which returns a list
 * to choose from, each option with a handler of its own. Shortcuts have to stay distinct within
 * the record. The letter G alone is used four times and told apart by its modifiers: plain for the
 * groups panel, Shift to edit a group, Alt for the grid, and CmdOrCtrl with Shift for the grid's
 * setup.
 */
export const sceneCommands = defineCommands<SceneEditor>('SCENE')({
  OPEN_SCENE_PROPERTIES: {
    displayText: msg('Open scene properties'),
    tooltip: msg('Open settings'),
    Icon: SettingsIcon,
    handler: openSceneProperties,
  },
  OPEN_SCENE_VARIABLES: {
    ...sharedCommands.OPEN_SCENE_VARIABLES,
    // This and the handler must come after the spread, so that they win over entries of the same
    // name in the shared command. The double negation turns the layout object into a plain
    // boolean; a target without a layout leaves the command disabled.
    isEnabled: ({ target }) => !!target.layout,
    handler: openSceneVariables,
  },
  OPEN_OBJECTS_PANEL: {
    displayText: msg('Toggle Objects Panel'),
    Icon: outlineIcon(Shapes),
    shortcut: 'KeyO',
    handler: togglePanel('objects-list'),
  },
  OPEN_OBJECT_GROUPS_PANEL: {
    displayText: msg('Toggle Object Groups Panel'),
    Icon: outlineIcon(Boxes),
    shortcut: 'KeyG',
    handler: togglePanel('object-groups-list'),
  },
  OPEN_PROPERTIES_PANEL: {
    displayText: msg('Toggle Properties Panel'),
    menuLabel: msg('Show/Hide instance properties'),
    Icon: outlineIcon(SlidersHorizontal),
    shortcut: 'KeyP',
    handler: togglePanel('properties'),
  },
  TOGGLE_INSTANCES_PANEL: {
    displayText: msg('Toggle Instances List Panel'),
    Icon: outlineIcon(List),
    shortcut: 'KeyI',
    handler: togglePanel('instances-list'),
  },
  TOGGLE_LAYERS_PANEL: {
    displayText: msg('Toggle Layers Panel'),
    Icon: outlineIcon(Layers),
    shortcut: 'KeyL',
    handler: togglePanel('layers-list'),
  },
  SCENE_EDITOR_UNDO: {
    displayText: msg('Undo the last changes'),
    Icon: UndoIcon,
    editorKey: 'onUndo',
    // Asked of the editor on each call, because the answer changes with every edit. The arrow
    // function also keeps `canUndo` a method call on the editor; passing the bare method would
    // lose its `this`.
    isEnabled: (editor) => editor.canUndo(),
    handler: (editor) => editor.undo(),
  },
  SCENE_EDITOR_REDO: {
    displayText: msg('Redo the last changes'),
    Icon: RedoIcon,
    editorKey: 'onRedo',
    isEnabled: (editor) => editor.canRedo(),
    handler: (editor) => editor.redo(),
  },
  DELETE_INSTANCES: {
    displayText: msg('Delete the selected instances from the scene'),
    menuLabel: msg('Delete'),
    Icon: DeleteIcon,
    editorKey: 'onDelete',
    isEnabled: hasSelection,
    handler: deleteSelection,
  },
  TOGGLE_WINDOW_MASK: {
    displayText: msg('Toggle mask'),
    menuLabel: msg('Show Mask'),
    shortcut: 'KeyM',
    // Reads the same settings that the toggle works on instead of keeping a copy, so the state
    // shown stays right when the mask is switched from somewhere else.
    isOn: ({ state }) => state.instancesEditorSettings.windowMask,
    handler: (editor) => editor.toggleWindowMask(),
  },
  TOGGLE_GRID: {
    displayText: msg('Toggle grid'),
    menuLabel: msg('Show grid'),
    shortcut: 'Alt+KeyG',
    isOn: ({ state }) => state.instancesEditorSettings.grid,
    handler: (editor) => editor.toggleGrid(),
  },
  OPEN_SETUP_GRID: {
    displayText: msg('Setup grid'),
    shortcut: 'CmdOrCtrl+Shift+KeyG',
    // The empty object is the dialog's own parameters: unlike the layer, object and group editors,
    // this dialog is given no item to work on.
    handler: (editor) => editor.openDialog('setupGrid', {}),
  },
  EDIT_LAYER_EFFECTS: {
    displayText: msg('Edit layer effects...'),
    shortcut: 'KeyE',
    generateOptions: getLayerOptions('effects'),
  },
  EDIT_LAYER: {
    displayText: msg('Edit layer...'),
    shortcut: 'KeyT',
    generateOptions: getLayerOptions('properties'),
  },
  EDIT_OBJECT: { displayText: msg('Edit object...'), generateOptions: getObjectOptions('properties') },
  EDIT_OBJECT_BEHAVIORS: {
    displayText: msg('Edit object behaviors...'),
    generateOptions: getObjectOptions('behaviors'),
  },
  EDIT_OBJECT_EFFECTS: {
    displayText: msg('Edit object effects...'),
    generateOptions: getObjectOptions('effects'),
  },
  EDIT_OBJECT_VARIABLES: {
    displayText: msg('Edit object variables...'),
    shortcut: 'Shift+KeyV',
    generateOptions: getObjectOptions('variables'),
  },
  EDIT_OBJECT_GROUP: {
    displayText: msg('Edit object group...'),
    shortcut: 'Shift+KeyG',
    generateOptions: getGroupOptions,
  },
});

/** The actions that the palette doesn't list. */
export const sceneActions = {
  copy: {
    displayText: msg('Copy'),
    editorKey: 'onCopy',
    // Wrapped so that the editor is the sole argument that reaches `copySelection`; anything else
    // a caller hands to the handler is dropped.
    handler: (editor: SceneEditor) => copySelection(editor),
  },
  cut: { displayText: msg('Cut'), editorKey: 'onCut', handler: cutSelection },
  paste: {
    displayText: msg('Paste'),
    editorKey: 'onPaste',
    isEnabled: hasInstancesInClipboard,
    // The handler receives just the editor and no position, so the option tells `paste` to use the
    // cursor position that was last known.
    handler: (editor: SceneEditor) => paste(editor, { useLastCursorPosition: true }),
  },
  duplicate: { displayText: msg('Duplicate'), editorKey: 'onDuplicate', handler: duplicateSelection },
  selectAll: { displayText: msg('Select All'), editorKey: 'onSelectAll', handler: selectAllInstances },
  zoomIn: {
    displayText: msg('Zoom in'),
    editorKey: 'onZoomIn',
    accelerator: 'CmdOrCtrl+numadd',
    handler: zoomIn,
  },
  zoomOut: {
    displayText: msg('Zoom out'),
    editorKey: 'onZoomOut',
    accelerator: 'CmdOrCtrl+numsub',
    handler: zoomOut,
  },
  focusOnSelection: {
    displayText: msg('Focus on selection'),
    editorKey: 'onFocusOnSelection',
    isEnabled: hasSelection,
    handler: focusOnSelection,
  },
  zoomToFitSelection: {
    displayText: msg('Zoom to fit selection'),
    editorKey: 'onShift1',
    isEnabled: hasSelection,
    handler: zoomToFitSelection,
  },
  zoomToInitialPosition: {
    displayText: msg('Zoom to initial position'),
    editorKey: 'onShift2',
    handler: zoomToInitialPosition,
  },
  zoomToFitContent: {
    displayText: msg('Zoom to fit content'),
    editorKey: 'onShift3',
    handler: zoomToFitContent,
  },
} satisfies Record<string, EditorAction<SceneEditor>>;
