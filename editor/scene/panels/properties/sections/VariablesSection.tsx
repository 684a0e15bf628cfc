import type { SerializerElement, VariablesContainer } from '@core/library';
import type { EditTarget } from '@editor/project/edits/EditTarget';
import { useProjectEdits } from '@editor/project/edits/useProjectEdits';
import { VariablesList, type VariablesListHandle } from '@editor/variables/VariablesList';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { flushSync } from 'react-dom';
import { useSceneEditor } from '../../../model/useSceneEditor';
import { FoldableSection, type Folding } from './FoldableSection';

interface VariablesSectionProps extends Folding {
  title: string;
  variablesContainer: VariablesContainer;
  /** Given for the variables of objects. */
  editTarget?: EditTarget<'objects'>;
  isListLocked?: boolean;
  emptyText: ReactNode;
  /** Makes events and instances follow a change. The snapshot holds the variables as they were. */
  refactor(snapshot: SerializerElement): void;
  onComputeAllVariableNames?(): string[];
  onOpenFullEditor(): void;
}

/** Returns the function to call after each change of the variables. */
function useVariablesRefactoring({ variablesContainer, refactor }: VariablesSectionProps): () => void {
  const snapshot = useRef<SerializerElement | null>(null);
  const takeSnapshot = useStableCallback(() => {
    if (!variablesContainer.isAlive) return;
    variablesContainer.ensurePersistentUuids();
    snapshot.current = new vn.SerializerElement();
    variablesContainer.serializeTo(snapshot.current);
  });
  useLayoutEffect(() => takeSnapshot(), [variablesContainer]);
  // Dialogs and tools refactor by themselves: their changes must not be applied a second time.
  useProjectEdits(({ target, origin, isDraft, refactors }) => {
    if (origin === 'tool' || refactors || (target.kind === 'objects' && !isDraft)) takeSnapshot();
    // A variable that a dialog added must be known before it is renamed here. The list reports its own changes like
    // this too, just before it has them refactored.
    else if (target.kind === 'variables' && target.variables === variablesContainer && !isDraft)
      queueMicrotask(takeSnapshot);
  });
  return () => {
    try {
      if (snapshot.current) refactor(snapshot.current);
    } catch (error) {
      console.error('Error applying variable refactoring:', error);
    }
    takeSnapshot();
  };
}

export function VariablesSection(props: VariablesSectionProps) {
  const { projectScopedContainersAccessor } = useSceneEditor();
  const list = useRef<VariablesListHandle>(null);
  const onVariablesUpdated = useVariablesRefactoring(props);
  const add = () => {
    // The list is only mounted while it is unfolded: it searches the events for variable names.
    if (props.isFolded) flushSync(props.toggleFolded);
    list.current?.addVariable();
  };
  return (
    <FoldableSection {...props} onAdd={props.isListLocked ? undefined : add}>
      <VariablesList
        ref={list}
        size="compact"
        areObjectVariables={!!props.editTarget}
        isListLocked={props.isListLocked}
        projectScopedContainersAccessor={projectScopedContainersAccessor}
        variablesContainer={props.variablesContainer}
        editTarget={props.editTarget}
        onVariablesUpdated={onVariablesUpdated}
        onComputeAllVariableNames={props.onComputeAllVariableNames}
        compactEmptyPlaceholderText={props.emptyText}
      />
    </FoldableSection>
  );
}
