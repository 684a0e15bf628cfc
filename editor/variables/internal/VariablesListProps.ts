import type { SerializerElement, VariablesContainer } from '@core/library';
import type { EditTarget } from '@editor/project/edits/EditTarget';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import type { ReactNode, Ref } from 'react';
import type { VariableNodeId } from '../tree/nodeIds';

export interface VariablesListHandle {
  addVariable(): void;
}

/** What a list shows, as a dialog also takes it for each of its tabs. */
export interface VariablesListContent {
  variablesContainer: VariablesContainer;
  /** An object's variables, in the list of one of its instances: they are shown, and can be overridden. */
  inheritedVariablesContainer?: VariablesContainer | null;
  /** The names that events use. Called once for each function, and again after refactorings. */
  onComputeAllVariableNames?(signal: AbortSignal): string[] | Promise<string[]>;
  /** The local variable that counts the rounds of a loop. */
  loopIndexVariableName?: string;
  onRenameLoopIndexVariable?(name: string): void;
  onRemoveLoopIndexVariable?(): void;
  emptyPlaceholderTitle?: ReactNode;
  emptyPlaceholderDescription?: ReactNode;
}

export interface VariablesListProps extends VariablesListContent {
  projectScopedContainersAccessor: ProjectScopedContainersAccessor;
  /** What the variables are part of. Edits of instances or events are steps of that history instead of the list's own. */
  editTarget?: EditTarget;
  /** The `changed` option for the edits of `editTarget`. */
  changed?: readonly object[];
  /** Their names may be those of objects. */
  areObjectVariables?: boolean;
  /** Top-level variables can't be added, renamed, retyped, moved or deleted. */
  isListLocked?: boolean;
  /** The lists being edited as events know them, where these only follow the changes later. */
  formerVariables?: ReadonlyMap<VariablesContainer, SerializerElement>;
  /** Called after every change, as part of the edit of `editTarget`, with the variables as they were. */
  onVariablesUpdated?(snapshot: SerializerElement): void;
  onSelectedVariableChange?(nodeIds: readonly VariableNodeId[]): void;
  /** As written in expressions. */
  initiallySelectedVariableName?: string | null;
  helpPagePath?: string | null;
  compactEmptyPlaceholderText?: ReactNode;
  /** For panels: the list is as high as its rows, and the panel scrolls. */
  size?: 'compact';
  /** Fields report every key instead of waiting for Enter or blur. */
  directlyStoreValueChangesWhileEditing?: boolean;
  ref?: Ref<VariablesListHandle>;
}
