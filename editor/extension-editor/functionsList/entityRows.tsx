/** The rows of custom behaviors and custom objects. */

import type { EventsBasedObject } from '@core/library';
import { type ExtensionScope, editExtension } from '@editor/extensions/edits/ExtensionScope';
import {
  addBehavior,
  addObject,
  type EntityKind,
  getEntities,
  makeEntityScope,
  moveEntityToExtension,
  pasteEntity,
  removeEntity,
  renameEntity,
} from '@editor/extensions/edits/entityEdits';
import { edit } from '@editor/project/edits/edit';
import { serializeToJSObject } from '@editor/project/serialization/serialization';
import { i18n, msg, t } from '@foundation/i18n';
import { VisibilityOffIcon } from '@ui/icons/icons';
import { deselectIfSelected, select } from '../model/selection';
import {
  type FunctionsListContext,
  type FunctionsListItem,
  getIndexAfterDrop,
  getScopeId,
} from './FunctionsListItem';
import { addFolder, addNewEventsFunction, makeExpandEntry, makeFunctionRows } from './functionRows';
import { getObjectIconSrc } from './getEventsFunctionIconSrc';
import {
  ItemClipboard,
  Marker,
  makeAddButton,
  makeClipboardEntries,
  makeDeleteEntry,
  makeRenameEntry,
  orPlaceholder,
  separator,
} from './rowParts';
import { warnAboutBreakage } from './warnAboutBreakage';

/**
 * Everything that differs between the two kinds apart from their edits. The clipboards live at
 * module level, so all rows of a kind share one. The satisfies clause reports a kind that is
 * missing here and still keeps the exact types of the entries.
 */
const kinds = {
  behavior: {
    clipboard: new ItemClipboard('Events Based Behavior', 'eventsBasedBehavior'),
    privateTooltip: msg("This behavior won't be visible in the scene and events editors."),
    removalQuestion: {
      title: msg('Remove behavior'),
      message: msg("Are you sure you want to remove this behavior? This can't be undone."),
    },
  },
  object: {
    clipboard: new ItemClipboard('Events Based Object', 'eventsBasedObject'),
    privateTooltip: msg("This object won't be visible in the scene and events editors."),
    removalQuestion: {
      title: msg('Remove object'),
      message: msg("Are you sure you want to remove this object? This can't be undone."),
    },
  },
} satisfies Record<EntityKind, object>;

/**
 * Does nothing for null, which stands for an entity that wasn't added. The id can't be null after
 * that, because the scope names a behavior or an object. Previews are told about objects only.
 */
function showNewEntity(list: FunctionsListContext, added: ExtensionScope | null): void {
  if (!added) return;
  select(list.editor, added);
  list.editName(getScopeId(added)!);
  if (added.eventsBasedObject) list.editor.workbench.previews.onEventBasedObjectTypeChanged();
}

export const addNewBehavior = (list: FunctionsListContext): void =>
  showNewEntity(list, addBehavior(list.editor.scope));

export const addNewObject = (list: FunctionsListContext): void =>
  list.editor.openDialog({
    name: 'newObject',
    // Unlike a behavior, an object is added only once the dialog has been answered, since its kind
    // of rendering must be known first.
    onChoose: ({ isRenderedIn3D }) => showNewEntity(list, addObject(list.editor.scope, isRenderedIn3D)),
  });

/**
 * The name, the privacy and the index are read once, when the row is made. The handlers below rely
 * on them, so a row must be replaced after an edit; the list does that with each new revision.
 */
function makeEntityRow(list: FunctionsListContext, kind: EntityKind, index: number): FunctionsListItem {
  const { editor } = list;
  const { project, extension, workbench } = editor;
  // Reports the default variant's objects as edited. Used after a rename and after a paste, where
  // the object changes as a whole.
  const reportChildrenEdited = (eventsBasedObject: EventsBasedObject) =>
    edit({
      kind: 'objects',
      place: { project, eventsBasedObject, eventsBasedObjectVariant: eventsBasedObject.getDefaultVariant() },
    });
  const { clipboard, privateTooltip, removalQuestion } = kinds[kind];
  const entities = getEntities(extension, kind);
  const entity = entities.getAt(index);
  const scope = makeEntityScope(editor.scope, kind, entity);
  const object = scope.eventsBasedObject;
  const [name, isPrivate] = [entity.getName(), entity.isPrivate()];
  const rootFolder = entity.getEventsFunctions().getRootFolder();

  const addFunction = () => addNewEventsFunction(list, scope, rootFolder);
  const copy = () => clipboard.write(list, name, serializeToJSObject(entity));
  // The entity may have disappeared while the question was open, hence the check. It is deselected
  // first, so that the editor doesn't go on showing something that is being removed.
  const remove = () => {
    if (!entity.isAlive) return;
    deselectIfSelected(editor, scope);
    warnAboutBreakage(list, () => removeEntity(scope));
  };
  const moveToExtension = (destinationName: string) => {
    if (!entity.isAlive) return;
    deselectIfSelected(editor, scope);
    const destination = project.getEventsFunctionsExtension(destinationName);
    // The move returns the name that the entity has in the destination. The navigation below must
    // use that one, not the name this row was made with.
    const newName = warnAboutBreakage(list, () => moveEntityToExtension(scope, destination), destination);
    if (object) workbench.navigation.openObjectEvents(destinationName, newName);
    else workbench.navigation.openBehaviorEvents(destinationName, newName);
  };

  // The id is built from the pointer and not from the name, so a renamed entity keeps its row
  // selected and open. Sharing the list as container lets rows be dropped only among entities of
  // the same kind. The menu refers to this constant itself, which is fine because it is built
  // after the assignment.
  const item: FunctionsListItem = {
    id: getScopeId(scope)!,
    name,
    index,
    container: entities,
    children: orPlaceholder(
      makeFunctionRows(list, scope, rootFolder),
      `events-${kind}-functions-placeholder.${name}`,
      t('Start by adding a new function.'),
    ),
    ...(object
      ? { thumbnail: getObjectIconSrc(object.isRenderedIn3D()), dataset: { objectName: name } }
      : { thumbnail: 'res/functions/behavior_black.svg', getHtmlId: (row) => `behavior-item-${row}` }),
    rightButton: makeAddButton(msg('Add a function'), addFunction),
    rightComponent: isPrivate && <Marker Icon={VisibilityOffIcon} tooltip={i18n._(privateTooltip)} />,
    onClick: () => select(editor, scope),
    // Edits are committed before the name changes. The result can differ from the wanted name, so
    // it is compared with the old one: if they are equal, nothing was renamed and neither the
    // objects nor the previews need to hear of it.
    rename(wantedName) {
      editor.reloader.commitEdits();
      const newName = renameEntity(scope, wantedName);
      if (!object || newName === name) return;
      reportChildrenEdited(object);
      workbench.previews.onEventBasedObjectTypeChanged();
    },
    async delete() {
      if (await list.dialogs.showDeleteConfirmation(removalQuestion)) remove();
    },
    copy,
    // The copy must come first, while the entity can still be serialized. No question is asked,
    // unlike for a deletion, as the content stays on the clipboard.
    cut() {
      copy();
      remove();
    },
    // Inserts right below this row: pasting on the row with index 1 gives the new entity index 2.
    // The result may be null when nothing was pasted, which both following steps accept.
    paste() {
      const pasted = clipboard.paste(list, (copied) => pasteEntity(editor.scope, kind, copied, index + 1));
      if (pasted?.eventsBasedObject) reportChildrenEdited(pasted.eventsBasedObject);
      showNewEntity(list, pasted);
    },
    // Taking the row out shifts those behind it, which the helper allows for. Dropping row 0 after
    // row 2 first gives 3, then 2 because 3 is greater than 0. Dropping row 3 before row 1 simply
    // gives 1.
    moveAt: (target, where) =>
      editExtension(editor.scope, () => entities.move(index, getIndexAfterDrop(index, target, where))),
    buildMenuTemplate: () => [
      {
        label: t('Open visual editor'),
        visible: !!object,
        // The entry is hidden for behaviors; the check also tells the type system that there is an
        // object.
        click: () => object && workbench.navigation.onOpenCustomObjectEditor(extension, object, ''),
      },
      { label: t('Add a function'), click: addFunction },
      { label: t('Add a new folder'), click: () => addFolder(list, scope, rootFolder) },
      separator,
      makeRenameEntry(list, item),
      makeDeleteEntry(item),
      {
        label: isPrivate ? t('Make public') : t('Make private'),
        click: () => editExtension(scope, () => entity.setPrivate(!isPrivate)),
      },
      {
        label: t('Move to...'),
        click: () => editor.openDialog({ name: 'move', kind, onChoose: moveToExtension }),
      },
      separator,
      ...makeClipboardEntries(item, clipboard),
      separator,
      makeExpandEntry(list, item.id, rootFolder),
    ],
  };
  return item;
}

/**
 * Only the position is handed on, because the row needs it for pasting and moving and gets the
 * entity from it.
 */
export const makeEntityRows = (list: FunctionsListContext, kind: EntityKind): FunctionsListItem[] =>
  getEntities(list.editor.extension, kind).entities.map((_entity, index) => makeEntityRow(list, kind, index));
