/*
 * Offers to save the project before it is published, and shows nothing as long as there are no
 * unsaved changes.
 */
import { useHasUnsavedChanges } from '@editor/project/UnsavedChangesContext';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { useState } from 'react';

/** Publishing saves nothing: players would have changes that the maker finds nowhere on the next computer. */
export function UnsavedChangesNotice({ onSaveProject }: { onSaveProject(): Promise<unknown> }) {
  // Keeps the button disabled while a save runs, so that a second click can't start another.
  const [isSaving, setIsSaving] = useState(false);
  // Stays below useState, since React needs the same hooks in the same order on every render.
  if (!useHasUnsavedChanges()) return null;
  const save = async () => {
    setIsSaving(true);
    await onSaveProject();
    setIsSaving(false);
  };
  return (
    <NoticeMessage
      kind="warning"
      renderRightButton={() => (
        <FlatButton primary label={t('Save now')} disabled={isSaving} onClick={() => save()} />
      )}
    >
      {t(
        'Your latest changes are not saved yet. Players will get them, but your project does not have them.',
      )}
    </NoticeMessage>
  );
}
