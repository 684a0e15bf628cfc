import { UnsavedChangesContext, useHasUnsavedChanges } from '@editor/project/UnsavedChangesContext';
import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import { useInterval } from '@foundation/hooks/useInterval';
import { msg } from '@foundation/i18n';
import { getNativeMenuAccelerator } from '@foundation/preferences/shortcuts';
import { useShortcutMap } from '@foundation/preferences/useShortcutMap';
import { IconButton } from '@ui/buttons/IconButton';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { DotBadge } from '@ui/status/DotBadge';
import { Save } from 'lucide-react';
import { useContext } from 'react';
import { getUnsavedChangesLevel } from './getUnsavedChangesLevel';

const SaveIcon = outlineIcon(Save);

interface SaveButtonProps {
  id: string;
  onSave: () => void;
  canSave: boolean;
}

/** Has a dot while there is something to save, which warns after a while. */
export function SaveButton({ id, onSave, canSave }: SaveButtonProps) {
  useHasUnsavedChanges();
  const level = getUnsavedChangesLevel(useContext(UnsavedChangesContext));
  // The level grows with time, too.
  useInterval(useForceUpdate(), canSave ? 5000 : null);
  const shortcut = useShortcutMap().SAVE_PROJECT ?? '';
  return (
    <IconButton
      id={id}
      size="small"
      color="inherit"
      tooltip={msg('Save project')}
      acceleratorString={getNativeMenuAccelerator(shortcut)}
      disabled={!canSave}
      onClick={() => onSave()}
    >
      <DotBadge overlap="circle" invisible={level === 'none'} color={level === 'small' ? 'neutral' : 'error'}>
        <SaveIcon style={{ fontSize: 20 }} />
      </DotBadge>
    </IconButton>
  );
}
