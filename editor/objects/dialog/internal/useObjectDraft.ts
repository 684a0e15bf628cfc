import type { SerializerElement, vnObject } from '@core/library';
import type { EditPlace, EditTarget } from '@editor/project/edits/EditTarget';
import { useSerializableObjectCancelableEditor } from '@editor/project/edits/useCancelableEditor';
import { useProjectEdits } from '@editor/project/edits/useProjectEdits';
import { followObjectVariables } from '@editor/project/objects/followObjectVariables';
import {
  followObjectBehaviors,
  getValidatedObjectOrGroupName,
  isGlobalObject,
  renameObjectOrGroup,
} from '@editor/project/objects/objectEdits';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { useState } from 'react';

export interface ObjectDraftOptions {
  object: vnObject;
  /** The scene or the custom object in which it is edited. */
  place: EditPlace;
  projectScopedContainersAccessor: ProjectScopedContainersAccessor;
  /** Called after the changes were applied or taken back. */
  onClose(): void;
  /** Called before `onClose` when the changes were applied. */
  onApply?(): void;
  /** Called after `onClose` when the changes were taken back. */
  onCancel?(): void;
}

export type ObjectDraft = ReturnType<typeof useObjectDraft>;

function serialize(object: vnObject): SerializerElement {
  const element = new vn.SerializerElement();
  object.serializeTo(element);
  return element;
}

/** The variables and behaviors of an object, which events and instances can mention. They have values of their own. */
function describeMembers(object: SerializerElement): string {
  const { variables, behaviors = [] } = vn.Serializer.toJSObject(object) as {
    variables?: unknown;
    behaviors?: { name: string; type: string }[];
  };
  return JSON.stringify(
    [variables, behaviors.map(({ name, type }) => [name, type])],
    (key, value: unknown) => (key === 'value' || key === 'folded' ? undefined : value),
  );
}

/** The object is edited in place. Its name, and everything in the project that has to follow it, waits for `apply`. */
export function useObjectDraft(options: ObjectDraftOptions) {
  const { object, place, projectScopedContainersAccessor: accessor, onClose } = options;
  const editTarget: EditTarget<'objects'> = { kind: 'objects', place, object };
  const editor = useSerializableObjectCancelableEditor({
    serializableObject: object,
    targets: [editTarget],
    useProjectToUnserialize: place.project,
    ensurePersistentUuids: true,
    onCancel() {
      onClose();
      if (!pending.isKept) options.onCancel?.();
    },
  });
  const [chosenName, setName] = useState<string>();
  const name = chosenName ?? object.getName();
  const pending = useLazyValue(() => ({
    hasResourceChanged: false,
    /** Running games may lack the code of a behavior or effect that the object has now. */
    isNewTypeUsed: false,
    isKept: false,
    refactorings: [] as (() => void)[],
  }));
  useProjectEdits(({ target }) => {
    if (target.kind !== 'objects' || target.object !== object) return;
    pending.isNewTypeUsed ||= !!target.isNewTypeUsed;
    pending.hasResourceChanged ||= !!target.hasResourceChanged;
  });

  return {
    ...editor,
    editTarget,
    name,
    setName(wantedName: string): void {
      if (wantedName === name || !wantedName.trim()) return;
      const global = isGlobalObject(place.project, object);
      setName(getValidatedObjectOrGroupName(accessor, wantedName, { global, currentName: object.getName() }));
      editor.notifyOfChange();
    },
    onResourceUsageChanged(): void {
      pending.hasResourceChanged = true;
    },
    refactorOnApply: (refactor: () => void): void => void pending.refactorings.push(refactor),
    /** Closes without the changes. Unlike Cancel, it leaves a new object in the project. */
    async leave(): Promise<void> {
      pending.isKept = true;
      await editor.discardChanges();
    },
    apply(): void {
      const { refactorings, hasResourceChanged, isNewTypeUsed } = pending;
      const former = editor.getOriginalContentSerializedElement();
      const follow = () => {
        for (const refactor of refactorings.splice(0)) refactor();
        followObjectVariables(place, object, former.getChild('variables'));
        // After those, which look for the object under its old name.
        if (chosenName !== undefined) renameObjectOrGroup(place, accessor, object, chosenName);
        followObjectBehaviors(place, object);
      };
      // To search all events of a large project takes long, and makes the next preview generate their code again.
      const refactors =
        refactorings.length > 0 ||
        chosenName !== undefined ||
        !!place.eventsBasedObject ||
        describeMembers(former) !== describeMembers(serialize(object));
      editor.applyChanges(
        { ...editTarget, hasResourceChanged, isNewTypeUsed },
        refactors ? follow : undefined,
        { refactors },
      );
      options.onApply?.();
      onClose();
    },
  };
}
