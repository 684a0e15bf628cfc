/** For tools that take lists of changes, of which one that is refused doesn't stop the others. */
import { hasUnappliedChanges, isDrafted } from '@editor/project/edits/edit';
import { getErrorMessage, refuse } from './results';

/** What a tool reports: a line for each thing done, and one for each item skipped. */
export interface ChangeLines {
  changes: string[];
  warnings: string[];
}

export function warnIfRefused({ warnings }: Pick<ChangeLines, 'warnings'>, change: () => void): void {
  try {
    change();
  } catch (error) {
    warnings.push(getErrorMessage(error));
  }
}

/**
 * For work that waits for a service or a disk. What the call has done before is still reported, unless the user has
 * stopped it.
 */
export async function warnIfRejected(
  { warnings }: Pick<ChangeLines, 'warnings'>,
  signal: AbortSignal | undefined,
  work: Promise<void>,
  summary?: string,
): Promise<void> {
  try {
    await work;
  } catch (error) {
    signal?.throwIfAborted();
    warnings.push([summary, getErrorMessage(error)].filter(Boolean).join(' '));
  }
}

/** Cancel in the dialog would take the tool's change back. */
export function checkIsNotInDialog(subject: object, label: string): void {
  if (isDrafted(subject))
    refuse(`Could not change ${label}: it is open in a dialog. Ask the user to close it, then retry.`);
}

/** For what closes tabs or starts them anew, with their dialogs: what the user has changed there would be lost. */
export function checkNoDialogIsLost(label: string, action = 'delete'): void {
  if (hasUnappliedChanges())
    refuse(
      `Could not ${action} ${label}: a dialog is open with changes that aren't applied yet. Ask the user to apply or cancel them, then retry.`,
    );
}
