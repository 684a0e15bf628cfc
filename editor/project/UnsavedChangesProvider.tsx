/*
 * Counts the changes since the last save in a closure and tells subscribers when the answer to
 * `hasUnsavedChanges` may have changed.
 */
import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { Signal } from '@foundation/Signal';
import type { ReactNode } from 'react';
import { type UnsavedChanges, UnsavedChangesContext } from './UnsavedChangesContext';

function makeUnsavedChanges(): UnsavedChanges {
  const changed = new Signal();
  let [count, firstTime]: [number, number | null] = [0, null];
  return {
    subscribe: changed.subscribe,
    // A getter, as the object stays the same while the count changes.
    get hasUnsavedChanges() {
      return count > 0;
    },
    triggerUnsavedChanges() {
      count++;
      // Later changes keep the time of the first.
      firstTime ??= Date.now();
      // Changes after the first leave `hasUnsavedChanges` true, so nobody needs to hear of them.
      if (count === 1) changed.emit();
    },
    sealUnsavedChanges() {
      [count, firstTime] = [0, null];
      changed.emit();
    },
    getChangesCount: () => count,
    getTimeOfFirstChangeSinceLastSave: () => firstTime,
  };
}

/** Always provides the same object: the first change after a save would else render the whole frame again. */
export function UnsavedChangesProvider({ children }: { children: ReactNode }) {
  return <UnsavedChangesContext value={useLazyValue(makeUnsavedChanges)}>{children}</UnsavedChangesContext>;
}
