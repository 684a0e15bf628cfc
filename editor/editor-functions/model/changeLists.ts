/** For tools that take lists of changes, of which one that is refused doesn't stop the others. */
import { isDrafted } from '@editor/project/edits/edit';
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

/** Cancel in the dialog would take the tool's change back. */
export function checkIsNotInDialog(subject: object, label: string): void {
  if (isDrafted(subject))
    refuse(`Could not change ${label}: it is open in a dialog. Ask the user to close it, then retry.`);
}
