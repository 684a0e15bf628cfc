/*
 * Draws the save command as a button whose dot reflects the level of unsaved changes: hidden for
 * "none", neutral for "small", and in the error color for "significant" and "risky".
 */
import { ActionButton } from '@editor/commands/ActionButton';
import { UnsavedChangesContext, useHasUnsavedChanges } from '@editor/project/UnsavedChangesContext';
import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import { useInterval } from '@foundation/hooks/useInterval';
import { DotBadge } from '@ui/status/DotBadge';
import { useContext } from 'react';
import { getUnsavedChangesLevel } from './getUnsavedChangesLevel';
import { sharedCommands } from './sharedCommands';

const { SAVE_PROJECT } = sharedCommands;

interface SaveButtonProps {
  id: string;
  onSave: () => void;
  /**
   * When false, the button is disabled and the timer gets null in place of its 5000 ms.
   */
  canSave: boolean;
}

/** Has a dot while there is something to save, which warns after a while. */
export function SaveButton({ id, onSave, canSave }: SaveButtonProps) {
  // The result isn't needed: the level comes from the getters of the context, and reading those
  // causes no render.
  useHasUnsavedChanges();
  const level = getUnsavedChangesLevel(useContext(UnsavedChangesContext));
  // The level grows with time, too.
  useInterval(useForceUpdate(), canSave ? 5000 : null);
  return (
    <ActionButton id={id} action={SAVE_PROJECT} color="inherit" disabled={!canSave} onClick={() => onSave()}>
      <DotBadge overlap="circle" invisible={level === 'none'} color={level === 'small' ? 'neutral' : 'error'}>
        {SAVE_PROJECT.Icon && <SAVE_PROJECT.Icon style={{ fontSize: 20 }} />}
      </DotBadge>
    </ActionButton>
  );
}
