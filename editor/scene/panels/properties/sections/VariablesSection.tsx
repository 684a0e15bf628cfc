import type { SerializerElement, VariablesContainer } from '@core/library';
import type { EditTarget } from '@editor/project/edits/EditTarget';
import {
  VariablesList,
  type VariablesListContent,
  type VariablesListHandle,
} from '@editor/variables/VariablesList';
import { type ReactNode, useRef } from 'react';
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
  onComputeAllVariableNames?: VariablesListContent['onComputeAllVariableNames'];
  onOpenFullEditor(): void;
}

export function VariablesSection(props: VariablesSectionProps) {
  const { projectScopedContainersAccessor } = useSceneEditor();
  const list = useRef<VariablesListHandle>(null);
  function onVariablesUpdated(snapshot: SerializerElement): void {
    try {
      props.refactor(snapshot);
    } catch (error) {
      console.error('Error applying variable refactoring:', error);
    }
  }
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
