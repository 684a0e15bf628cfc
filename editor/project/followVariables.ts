import type { Project, SerializerElement, VariablesContainer } from '@core/library';
import { refactorWithSteps } from './edits/edit';

type Changeset = ReturnType<typeof vn.WholeProjectRefactorer.computeChangesetForVariablesContainer>;

/** The names by which events and instances know the variables that were renamed or deleted, or have another type now. */
export const getChangedNames = (changeset: Changeset): string[] => [
  ...changeset.findRenamed(),
  ...changeset.findRemoved(),
  ...changeset.findRetyped(),
];

/** Carries the changes of the variables over to events, also to those of the undo steps. */
export const followVariables = (
  project: Project,
  variables: VariablesContainer,
  changeset: Changeset,
  oldVariables: SerializerElement,
): void =>
  refactorWithSteps(getChangedNames(changeset), () =>
    vn.WholeProjectRefactorer.applyRefactoringForVariablesContainer(
      project,
      variables,
      changeset,
      oldVariables,
    ),
  );
