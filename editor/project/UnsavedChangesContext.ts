import { createContext } from 'react';

export interface UnsavedChanges {
  hasUnsavedChanges: boolean;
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
  triggerUnsavedChanges() {},
  sealUnsavedChanges() {},
  getChangesCount: () => 0,
  getTimeOfFirstChangeSinceLastSave: () => null,
});
