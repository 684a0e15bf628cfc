import { afterFrame } from '@foundation/afterFrame';
import { useLatestRef } from '@foundation/hooks/useLatestRef';
import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { useRevision } from '@foundation/hooks/useRevision';
import { startTransition, useLayoutEffect } from 'react';
import type { EditKind } from './EditTarget';
import { getEditsCount, type ProjectEdit, subscribeToEdits } from './edit';

/** Calls the listener synchronously after every edit, undo and redo, whoever made it. */
export function useProjectEdits(listener: (edit: ProjectEdit) => void): void {
  const latest = useLatestRef(listener);
  useLayoutEffect(() => subscribeToEdits((edit) => latest.current(edit)), [latest]);
}

/**
 * Calls the function if the project was edited between the first render of the component and its effects. React renders
 * what it had to wait for in slices: agents, for example, go on between them.
 */
export function useMissedEdits(catchUp: () => void): void {
  const firstCount = useLazyValue(getEditsCount);
  const latest = useLatestRef(catchUp);
  useLayoutEffect(() => {
    if (getEditsCount() !== firstCount) latest.current();
  }, [firstCount, latest]);
}

/**
 * Renders the component again after the edits that concern it: those of some kinds (and refactorings, which can change
 * anything), or those that a predicate accepts. Returns a number that changes with them, as a dependency for memos.
 * With `canWait`, the frame that shows the edit goes first, and so do more urgent renders.
 */
export function useEditRevision(
  concerns: readonly EditKind[] | ((edit: ProjectEdit) => boolean),
  { canWait = false } = {},
): number {
  const [revision, update] = useRevision();
  useMissedEdits(update);
  useProjectEdits((edit) => {
    const isConcerned =
      typeof concerns === 'function' ? concerns(edit) : edit.refactors || concerns.includes(edit.target.kind);
    if (isConcerned && canWait) afterFrame(() => startTransition(update));
    else if (isConcerned) update();
  });
  return revision;
}
