import { createContext, useContext, useSyncExternalStore } from 'react';

export interface UnsavedChanges {
  readonly hasUnsavedChanges: boolean;
  /** To `hasUnsavedChanges`. Components call `useHasUnsavedChanges`. */
  subscribe(listener: () => void): () => void;
  /** Called by the main frame after every `edit`. Editors never call it themselves. */
  triggerUnsavedChanges(): void;
  /** Forgets all changes: the project was saved, opened or closed. */
  sealUnsavedChanges(): void;
  /** Since the project was saved. */
  getChangesCount(): number;
  /** In milliseconds since the epoch. */
  getTimeOfFirstChangeSinceLastSave(): number | null;
}

export const UnsavedChangesContext = createContext<UnsavedChanges>({
  hasUnsavedChanges: false,
  subscribe: () => () => {},
  triggerUnsavedChanges() {},
  sealUnsavedChanges() {},
  getChangesCount: () => 0,
  getTimeOfFirstChangeSinceLastSave: () => null,
});

export function useHasUnsavedChanges(): boolean {
  const changes = useContext(UnsavedChangesContext);
  return useSyncExternalStore(changes.subscribe, () => changes.hasUnsavedChanges);
}
