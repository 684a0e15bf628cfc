/*
 * Adds, removes, copies and pastes behaviors for one object or several at once, and provides the
 * dialog for choosing a new one. Changes to the objects go through `editEach`, which wraps the
 * change to each object in an edit and then renders the caller, as React can't see changes inside
 * project objects. Copying reads from the first object, while adding, removing and pasting reach
 * all of them. The clipboard lives outside the hook, so what is copied in one place can be pasted
 * in another. The name of the latest added or pasted behavior is kept until the caller resets it.
 */
import type { Project, vnObject } from '@core/library';
import { AuthenticatedUserContext } from '@editor/account/AuthenticatedUserContext';
import { firstBehaviorAchievementId, giveBadge } from '@editor/account/badges';
import type { EditPlace } from '@editor/project/edits/EditTarget';
import {
  type CopiedItem,
  NamedItemsClipboard,
  pasteNamedItems,
  toBulletList,
} from '@editor/project/lists/pasteNamedItems';
import {
  addBehaviorToObject,
  listBehaviorNamesCommonToObjects,
  listBehaviorTypes,
  listBehaviorTypesCommonToObjects,
} from '@editor/project/objects/behaviors';
import { editObjectBehaviors } from '@editor/project/objects/objectEdits';
import { serializeToJSObject, unserializeFromJSObject } from '@editor/project/serialization/serialization';
import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import { msg, t } from '@foundation/i18n';
import { usageAnalytics } from '@foundation/services/usageAnalytics';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { useContext, useState } from 'react';
import { getBehaviorMetadata } from './enumerateBehaviorsMetadata';
import { NewBehaviorDialog } from './NewBehaviorDialog';

const behaviorsClipboardKind = 'Behaviors';
/**
 * The last argument is a function so that the global `vn` is needed only when a behavior is to be
 * created, not when the module loads.
 */
const clipboard = new NamedItemsClipboard(
  behaviorsClipboardKind,
  'serializedBehavior',
  () => new vn.Behavior(),
);

export interface ManageObjectBehaviorsOptions {
  place: EditPlace;
  /** One object, or the members of a group. Every change is reported as an edit of each. */
  objects: readonly vnObject[];
  /**
   * Optional; without it the dialog receives no such callback either.
   */
  onCreateNewExtensionWithBehavior?(project: Project, object: vnObject): void;
}

export type BehaviorsManager = ReturnType<typeof useManageObjectBehaviors>;

/** The operations on the behaviors of objects. Each renders the caller again, who must also render `newBehaviorDialog`. */
export function useManageObjectBehaviors({
  place,
  objects,
  onCreateNewExtensionWithBehavior,
}: ManageObjectBehaviorsOptions) {
  const { project } = place;
  // Undefined for an empty list, which is why copying, pasting and the dialog check it.
  const [first] = objects;
  const { showConfirmation } = useAlertDialogs();
  const user = useContext(AuthenticatedUserContext);
  const forceUpdate = useForceUpdate();
  const [isAdding, setIsAdding] = useState(false);
  const [justAddedBehaviorName, setJustAddedBehaviorName] = useState<string | null>(null);

  // Makes one edit per object but renders once, after the last.
  function editEach(
    edited: readonly vnObject[],
    /** Whether behaviors come or go. */
    isNewTypeUsed: boolean,
    change: (object: vnObject) => void,
  ): void {
    for (const object of edited)
      if (object.isAlive)
        editObjectBehaviors({ kind: 'objects', place, object, isNewTypeUsed }, () => change(object));
    forceUpdate();
  }

  function addBehavior(type: string, defaultName: string): void {
    // Objects that already have the type are left alone. If one of three has it, two are edited.
    const lacking = objects.filter((object) => !listBehaviorTypes(object).includes(type));
    editEach(lacking, true, (object) => addBehaviorToObject(project, object, type, defaultName));
    setIsAdding(false);
    setJustAddedBehaviorName(defaultName);
    giveBadge(user, firstBehaviorAchievementId);
    usageAnalytics.reportUsage('behavior-added', { type, parentEditor: 'behaviors-editor' });
  }

  function removeBehavior(name: string): void {
    // Dependents are looked up per object, as members of a group can have different behaviors.
    const findDependents = (object: vnObject) =>
      vn.WholeProjectRefactorer.findDependentBehaviorNames(project, object, name).toJSArray();
    // The set keeps a name that several objects share from being listed twice in the question.
    const dependents = [...new Set(objects.flatMap(findDependents))];
    const question = [t("Are you sure you want to remove this behavior? This can't be undone.")];
    if (dependents.length > 0)
      question.push(t('Dependent behaviors will be removed too: ') + dependents.join(', '));
    // This dialog blocks and answers at once, so a refusal returns before anything has changed.
    if (!EditorWindow.showConfirmDialog(question.join('\n'))) return;
    editEach(objects, true, (object) => {
      // The list is complete before the loop removes anything; once the behavior is gone, its
      // dependents could no longer be found through it.
      for (const each of [name, ...findDependents(object)]) object.removeBehavior(each);
    });
  }

  function copy(names: readonly string[]): void {
    if (!first) return;
    clipboard.write(
      names.map((name) => {
        // The name must exist on the first object. Copying all passes only names common to the
        // objects, which ensures that.
        const behavior = first.getBehavior(name);
        return { name, type: behavior.getTypeName(), content: serializeToJSObject(behavior) as object };
      }),
    );
    // Nothing in the objects has changed, but `canPasteBehaviors` has to be read again.
    forceUpdate();
  }

  // Decides what fits and how to insert or replace, and leaves the sorting of the items to
  // `pasteNamedItems`.
  async function pasteBehaviors(): Promise<void> {
    // A behavior with the same name is accepted only if it has the same type, since its content is
    // about to be loaded into the existing one. One object that doesn't fit rules the item out for
    // all.
    const fitsObject = ({ name, type }: CopiedItem, object: vnObject) =>
      vn.ObjectTools.isBehaviorCompatibleWithObject(project.getCurrentPlatform(), object.getType(), type) &&
      (!object.hasBehaviorNamed(name) || object.getBehavior(name).getTypeName() === type);
    const load = (object: vnObject, { name, content }: CopiedItem) =>
      unserializeFromJSObject(object.getBehavior(name), content);

    // An item counts as present only if every object has it. If one of two objects lacks it, it is
    // inserted: added to that one, and its values loaded into both.
    const shownName = await pasteNamedItems(clipboard.readLoadable(), {
      fits: (item) => !!first && !!item.type && objects.every((object) => fitsObject(item, object)),
      has: ({ name }) => objects.every((object) => object.hasBehaviorNamed(name)),
      insert: (items) =>
        editEach(objects, true, (object) => {
          // Adding comes before loading, because `load` looks the behavior up by name.
          for (const item of items) {
            if (!object.hasBehaviorNamed(item.name)) object.addNewBehavior(project, item.type, item.name);
            load(object, item);
          }
          // Only now: what one requires may be among the others.
          for (const { name } of items)
            vn.WholeProjectRefactorer.addRequiredBehaviorsFor(project, object, name);
        }),
      confirmReplacement: (items) =>
        showConfirmation({
          title: msg('Existing behaviors'),
          message: msg(
            'These behaviors are already attached to the object:{0}Do you want to replace their property values?',
            { 0: toBulletList(items.map(({ type }) => getBehaviorMetadata(type).getFullName())) },
          ),
          confirmButtonLabel: msg('Replace'),
          dismissButtonLabel: msg('Omit'),
        }),
      // Only values change here, so the edit is reported with `isNewTypeUsed` false.
      replace: (items) =>
        editEach(objects, false, (object) => {
          // Checks the name again, so an object without the behavior is passed over.
          for (const item of items) if (object.hasBehaviorNamed(item.name)) load(object, item);
        }),
    });
    setJustAddedBehaviorName(shownName);
  }

  // Mixed object types are passed as an empty type, and the behaviors listed as present are those
  // common to the objects, so one that only some have can still be chosen.
  const newBehaviorDialog = isAdding && first && (
    <NewBehaviorDialog
      project={project}
      eventsFunctionsExtension={place.eventsFunctionsExtension}
      objectType={objects.every((object) => object.getType() === first.getType()) ? first.getType() : ''}
      objectBehaviorsTypes={listBehaviorTypesCommonToObjects(objects)}
      isChildObject={!!place.eventsBasedObject}
      onClose={() => setIsAdding(false)}
      onChoose={addBehavior}
      onCreateNewExtensionWithBehavior={
        onCreateNewExtensionWithBehavior &&
        (() => {
          // Closes the dialog before handing over, so it doesn't stay open during what the
          // callback does.
          setIsAdding(false);
          onCreateNewExtensionWithBehavior(project, first);
        })
      }
    />
  );

  return {
    newBehaviorDialog,
    openNewBehaviorDialog: () => setIsAdding(true),
    removeBehavior,
    copyBehavior: (name: string) => copy([name]),
    copyAllBehaviors: () => copy(listBehaviorNamesCommonToObjects(objects)),
    canPasteBehaviors: clipboard.hasContent,
    pasteBehaviors,
    justAddedBehaviorName,
    resetJustAddedBehaviorName: () => setJustAddedBehaviorName(null),
  };
}
