import type { CommandOption } from '@editor/commands/CommandManager';
import { useCommand, useCommandWithOptions } from '@editor/commands/useCommand';
import { mapFor } from '@editor/project/mapFor';
import { ObjectsRenderingService } from '@editor/rendering/ObjectsRenderingService';
import { t } from '@foundation/i18n';
import { sceneEditorPanelIds, sceneEditorPanels } from '../display/panels';
import type { SceneEditor } from '../model/SceneEditor';
import type { ObjectEditorTab, SceneEditorPanelId } from '../model/SceneEditorState';
import { useSceneEditor } from '../model/useSceneEditor';
import { openSceneProperties, openSceneVariables } from '../operations/sceneSettings';
import { useAction } from './useAction';

function getObjectCommandOptions(editor: SceneEditor, initialTab: ObjectEditorTab): CommandOption[] {
  const { project, objectsContainer } = editor.target;
  return objectsContainer.objects.map((object) => ({
    text: object.getName(),
    iconSrc: ObjectsRenderingService.getThumbnail(project, object.getConfiguration()),
    handler: () => editor.openDialog('objectEditor', { object, global: false, initialTab }),
  }));
}

const getGroupCommandOptions = (editor: SceneEditor): CommandOption[] =>
  [editor.target.objectsContainer, editor.target.globalObjectsContainer]
    .flatMap((container) => container?.getObjectGroups() ?? [])
    .flatMap((groups) => mapFor(0, groups.count(), (index) => groups.getAt(index)))
    .map((group) => ({ text: group.getName(), handler: () => editor.openDialog('groupEditor', { group }) }));

/** The layer on top comes first. */
const getLayerCommandOptions = (editor: SceneEditor, initialTab: 'properties' | 'effects'): CommandOption[] =>
  editor.target.layersContainer.layers.toReversed().map((layer) => ({
    text: layer.getName() || t('Base layer'),
    handler: () => editor.openDialog('layerEditor', { layer, initialTab }),
  }));

function PanelCommand({ id }: { id: SceneEditorPanelId }) {
  const editor = useSceneEditor();
  useCommand(sceneEditorPanels[id].command, true, { handler: () => editor.toggleEditorView(id) });
  return null;
}

/** Offers the editor's actions to the command palette and the shortcuts, while its tab is shown. */
export function SceneEditorCommands() {
  const editor = useSceneEditor();
  const [undo, redo, deleteSelection] = [useAction('undo'), useAction('redo'), useAction('deleteSelection')];
  useCommand('SCENE_EDITOR_UNDO', undo.isEnabled, undo);
  useCommand('SCENE_EDITOR_REDO', redo.isEnabled, redo);
  useCommand('DELETE_INSTANCES', deleteSelection.isEnabled, deleteSelection);
  useCommand('TOGGLE_WINDOW_MASK', true, { handler: editor.toggleWindowMask });
  useCommand('TOGGLE_GRID', true, { handler: editor.toggleGrid });
  useCommand('OPEN_SETUP_GRID', true, { handler: () => editor.openDialog('setupGrid', {}) });
  useCommand('OPEN_SCENE_PROPERTIES', true, { handler: () => openSceneProperties(editor) });
  useCommand('OPEN_SCENE_VARIABLES', !!editor.target.layout, {
    handler: () => openSceneVariables(editor),
  });

  const ofObjects = (tab: ObjectEditorTab) => ({
    generateOptions: () => getObjectCommandOptions(editor, tab),
  });
  useCommandWithOptions('EDIT_OBJECT', true, ofObjects('properties'));
  useCommandWithOptions('EDIT_OBJECT_BEHAVIORS', true, ofObjects('behaviors'));
  useCommandWithOptions('EDIT_OBJECT_EFFECTS', true, ofObjects('effects'));
  useCommandWithOptions('EDIT_OBJECT_VARIABLES', true, ofObjects('variables'));
  useCommandWithOptions('EDIT_OBJECT_GROUP', true, { generateOptions: () => getGroupCommandOptions(editor) });
  useCommandWithOptions('EDIT_LAYER', true, {
    generateOptions: () => getLayerCommandOptions(editor, 'properties'),
  });
  useCommandWithOptions('EDIT_LAYER_EFFECTS', true, {
    generateOptions: () => getLayerCommandOptions(editor, 'effects'),
  });

  return sceneEditorPanelIds.map((id) => <PanelCommand key={id} id={id} />);
}
