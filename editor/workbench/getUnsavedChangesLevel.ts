/*
 * Grades unsaved work by the number of changes and the age of the first.
 */
import type { UnsavedChanges } from '@editor/project/UnsavedChangesContext';

export type UnsavedChangesLevel = 'none' | 'small' | 'significant' | 'risky';

const minute = 60_000;

/** How much would be lost now. */
export function getUnsavedChangesLevel({
  getChangesCount,
  getTimeOfFirstChangeSinceLastSave,
}: Pick<UnsavedChanges, 'getChangesCount' | 'getTimeOfFirstChangeSinceLastSave'>): UnsavedChangesLevel {
  const count = getChangesCount();
  const firstChange = getTimeOfFirstChangeSinceLastSave();
  if (count === 0 || firstChange === null) return 'none';
  const age = Date.now() - firstChange;
  if (count > 200 || age > 20 * minute) return 'risky';
  // Few changes stay small for longer: 12 after 19 minutes are "small", while 13 after 6 minutes
  // are "significant".
  return age < 5 * minute || count <= 12 ? 'small' : 'significant';
}
