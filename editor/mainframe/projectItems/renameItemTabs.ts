/*
 * Keeps open tabs pointing at the right thing after a rename, by computing a new tabs state from
 * the old one. Each function hands renameEditorTabs a callback that gives the new name for a
 * matching tab and null for the others. Custom object tabs are named by a combined string, so
 * theirs is parsed, changed in part and put together again.
 */
import {
  makeObjectTypeWithVariant,
  type ObjectTypeWithVariant,
  parseObjectTypeWithVariant,
} from '@editor/project/objects/objectTypeWithVariant';
import type { EditorKind } from '@editor/workbench/EditorKind';
import type { EditorTabsState } from '../EditorTabsState';
import { renameEditorTabs } from '../tabs/moveEditorTabs';

/** Follows the new name of an item that has tabs of its own, of any of these kinds. */
export const renameItemTabs = (
  state: EditorTabsState,
  kinds: readonly EditorKind[],
  oldName: string,
  newName: string,
): EditorTabsState =>
  renameEditorTabs(state, ({ kind, projectItemName }) =>
    kinds.includes(kind) && projectItemName === oldName ? newName : null,
  );

/** Variants keep their names. */
const renameCustomObjectTabs = (
  state: EditorTabsState,
  rename: (object: ObjectTypeWithVariant) => Partial<ObjectTypeWithVariant> | null,
): EditorTabsState =>
  renameEditorTabs(state, ({ kind, projectItemName }) => {
    if (kind !== 'custom object') return null;
    const object = parseObjectTypeWithVariant(projectItemName);
    const renamed = rename(object);
    // The changed part is spread last, so it replaces only its own field. Renaming an extension
    // changes extensionName and leaves the object's own name as it was. A null from the callback
    // passes straight through.
    return renamed && makeObjectTypeWithVariant({ ...object, ...renamed });
  });

/** Renames the extension's tabs, with those of its custom objects. */
export const renameExtensionTabs = (
  state: EditorTabsState,
  oldName: string,
  newName: string,
): EditorTabsState =>
  renameCustomObjectTabs(
    renameItemTabs(state, ['events functions extension'], oldName, newName),
    ({ extensionName }) => (extensionName === oldName ? { extensionName: newName } : null),
  );

/**
 * Compares the extension as well as the object, because two extensions can each have an object of
 * the same name.
 */
export const renameCustomObjectTab = (
  state: EditorTabsState,
  extensionName: string,
  oldName: string,
  newName: string,
): EditorTabsState =>
  renameCustomObjectTabs(state, (object) =>
    object.extensionName === extensionName && object.objectName === oldName ? { objectName: newName } : null,
  );
