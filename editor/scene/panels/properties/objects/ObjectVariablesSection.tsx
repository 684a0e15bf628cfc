/*
 * Shows the variables of an object in a foldable section and carries their changes over to what
 * uses them. The list edits the live container, while a serialized snapshot keeps the state from
 * before the edit. When the list reports an update, the two are compared and the resulting
 * changeset is applied through a project edit. That edit is of the kind that renews the snapshot,
 * so the next change is measured from the new state.
 */
import type { SerializerElement, vnObject } from '@core/library';
import { edit } from '@editor/project/edits/edit';
import { useProjectEdits } from '@editor/project/edits/useProjectEdits';
import { findUsedObjectVariables } from '@editor/variables/dialogs/variablesTabs';
import { VariablesList, type VariablesListHandle } from '@editor/variables/VariablesList';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { t } from '@foundation/i18n';
import { useCallback, useLayoutEffect, useRef } from 'react';
import { areListsLocked, type SceneTarget } from '../../../model/SceneTarget';
import { useSceneEditor } from '../../../model/useSceneEditor';
import { FoldableSection, type Folding } from '../sections/FoldableSection';
import { TextWithHelpLink } from '../sections/PanelParts';

/** Returns the function that makes events and instances follow a change of the object's variables. */
function useVariablesRefactoring(place: SceneTarget, object: vnObject): () => void {
  const snapshot = useRef<SerializerElement | null>(null);
  const takeSnapshot = useStableCallback(() => {
    // An edit can be reported once the object is gone. Its variables must not be read then, so the
    // previous snapshot stays as it was.
    if (!object.isAlive) return;
    // The identifiers must exist before serializing, so that the snapshot and the live container
    // share them. A variable renamed from Speed to Pace can then be matched as the same one,
    // instead of looking like one removal and one addition.
    object.getVariables().ensurePersistentUuids();
    snapshot.current = new vn.SerializerElement();
    object.getVariables().serializeTo(snapshot.current);
  });
  // A layout effect runs before the user can act on the section, so the first change already has a
  // state to be compared with.
  useLayoutEffect(takeSnapshot, [takeSnapshot]);
  // Dialogs and tools refactor by themselves: their changes must not be applied a second time.
  useProjectEdits(({ target, origin }) => {
    // Edits of kind 'objects' include the one reported by the function below, whatever its origin.
    // Edits by tools count for every kind of target.
    if (target.kind === 'objects' || origin === 'tool') takeSnapshot();
  });

  return () => {
    const before = snapshot.current;
    // Without a snapshot there is nothing to compare with, so neither a refactoring nor an edit is
    // reported.
    if (!before) return;
    const variables = object.getVariables();
    const refactorer = vn.WholeProjectRefactorer;
    const changeset = refactorer.computeChangesetForVariablesContainer(before, variables);
    const refactor = () => {
      refactorer.applyRefactoringForObjectVariablesContainer(
        place.project,
        variables,
        place.initialInstances,
        object.getName(),
        changeset,
        before,
      );
      // Variants follow only when the place is an events-based object whose lists aren't locked.
      // They get the same changeset, matched by the object's name.
      if (place.eventsBasedObject && !areListsLocked(place))
        vn.ObjectRefactorer.applyChangesToVariants(place.eventsBasedObject, object.getName(), changeset);
    };
    edit({ kind: 'objects', place, object }, refactor, { refactors: true });
  };
}

export function ObjectVariablesSection({
  object,
  ...section
}: Folding & { object: vnObject; onOpenFullEditor(): void }) {
  const { target, projectScopedContainersAccessor: accessor } = useSceneEditor();
  const list = useRef<VariablesListHandle>(null);
  const onVariablesUpdated = useVariablesRefactoring(target, object);
  const name = object.getName();
  // The function changes with the accessor or the object's name, so a renamed object is searched
  // for under its new name.
  const findUsedVariables = useCallback(
    () => findUsedObjectVariables(accessor.getScope(), name),
    [accessor, name],
  );
  const isLocked = areListsLocked(target);
  const add = () => {
    list.current?.addVariable();
    if (section.isFolded) section.toggleFolded();
  };
  return (
    <FoldableSection
      title={t('Object Variables')}
      {...section}
      renderContentAsHiddenWhenFolded
      onAdd={isLocked ? undefined : add}
    >
      <VariablesList
        ref={list}
        size="compact"
        areObjectVariables
        isListLocked={isLocked}
        projectScopedContainersAccessor={accessor}
        variablesContainer={object.getVariables()}
        editTarget={{ kind: 'objects', place: target, object }}
        onVariablesUpdated={onVariablesUpdated}
        onComputeAllVariableNames={findUsedVariables}
        compactEmptyPlaceholderText={
          <TextWithHelpLink
            id="There are no <0>variables</0> on this object."
            helpPagePath="/all-features/variables/object-variables"
          />
        }
      />
    </FoldableSection>
  );
}
