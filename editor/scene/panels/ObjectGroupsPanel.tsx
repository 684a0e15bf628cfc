/*
 * Connects the list of object groups to the current scene editor. The selected group comes from
 * the editor's state, and a pick goes back through selectObjectGroup. Creating and editing open
 * the same dialog, where a null group stands for a new one.
 */
import { ObjectGroupsList } from '@editor/objects/groups/ObjectGroupsList';
import { areListsLocked } from '../model/SceneTarget';
import { useSceneEditor, useSceneEditorState } from '../model/useSceneEditor';
import { selectObjectGroup } from '../operations/selection';

export function ObjectGroupsPanel() {
  const editor = useSceneEditor();
  const selectedObjectGroup = useSceneEditorState((state) => state.selectedObjectGroup);
  return (
    <ObjectGroupsList
      place={editor.target}
      projectScopedContainersAccessor={editor.projectScopedContainersAccessor}
      selectedObjectGroup={selectedObjectGroup}
      onSelectObjectGroup={(group) => selectObjectGroup(editor, group)}
      onCreateGroup={() => editor.openDialog('groupEditor', { group: null })}
      onEditGroup={(group) => editor.openDialog('groupEditor', { group })}
      isListLocked={areListsLocked(editor.target)}
    />
  );
}
