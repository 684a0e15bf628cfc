/*
 * Turns one notification into a call of the same name on the editors of all open tabs, one after
 * the other in the order of the tabs.
 */
import type { ChangeNotifications } from '@editor/project/ChangeNotifications';
import { getAllEditorTabs } from '../EditorTabsState';
import type { Frame } from './Frame';

/** Forwards changes to every editor, including those in pop-out windows. Each decides whether it is affected. */
export function makeChangeNotifications({ store }: Frame): ChangeNotifications {
  const relay =
    <Name extends keyof ChangeNotifications>(name: Name) =>
    (...args: Parameters<ChangeNotifications[Name]>): void => {
      // The tabs are read at each call, so editors opened after this object was made are reached,
      // too.
      for (const { editorRef } of getAllEditorTabs(store.getState().editorTabs)) {
        // Null while no editor is mounted in the tab. An editor without this method is passed
        // over.
        const notify = editorRef.current?.[name];
        // Keeps the editor as "this", which a detached method would lose.
        if (notify) Reflect.apply(notify, editorRef.current, args);
      }
    };
  return {
    onSceneObjectEdited: relay('onSceneObjectEdited'),
    onSceneObjectsDeleted: relay('onSceneObjectsDeleted'),
    onEventsBasedObjectChildrenEdited: relay('onEventsBasedObjectChildrenEdited'),
    onSceneEventsModifiedOutsideEditor: relay('onSceneEventsModifiedOutsideEditor'),
    onInstancesModifiedOutsideEditor: relay('onInstancesModifiedOutsideEditor'),
    onObjectsModifiedOutsideEditor: relay('onObjectsModifiedOutsideEditor'),
    onObjectGroupsModifiedOutsideEditor: relay('onObjectGroupsModifiedOutsideEditor'),
    onWillDeleteObject: relay('onWillDeleteObject'),
    onExtensionsModifiedOutsideEditor: relay('onExtensionsModifiedOutsideEditor'),
  };
}
