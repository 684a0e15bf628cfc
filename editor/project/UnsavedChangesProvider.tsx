import { type ReactNode, useMemo, useRef, useState } from 'react';
import { UnsavedChangesContext } from './UnsavedChangesContext';

/** Counts changes outside of the state: only the first one after a save renders anything. */
export function UnsavedChangesProvider({ children }: { children: ReactNode }) {
  const [hasUnsavedChanges, setHasUnsavedChanges] = useState(false);
  const changes = useRef<{ count: number; firstTime: number | null }>({ count: 0, firstTime: null });

  const operations = useMemo(
    () => ({
      triggerUnsavedChanges() {
        const { count, firstTime } = changes.current;
        changes.current = { count: count + 1, firstTime: firstTime ?? Date.now() };
        setHasUnsavedChanges(true);
      },
      sealUnsavedChanges() {
        changes.current = { count: 0, firstTime: null };
        setHasUnsavedChanges(false);
      },
      getChangesCount: () => changes.current.count,
      getTimeOfFirstChangeSinceLastSave: () => changes.current.firstTime,
    }),
    [],
  );
  const value = useMemo(() => ({ hasUnsavedChanges, ...operations }), [hasUnsavedChanges, operations]);
  return <UnsavedChangesContext value={value}>{children}</UnsavedChangesContext>;
}
