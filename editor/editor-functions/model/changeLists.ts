/** For tools that take lists of changes, of which one that is refused doesn't stop the others. */
import { isDrafted } from '@editor/project/edits/edit';
import * as z from 'zod';
import { getErrorMessage, refuse } from './results';

export interface ChangeReport {
  changes: string[];
  warnings: string[];
}

export const propertyChange = z.strictObject({
  property_name: z.string(),
  new_value: z.string().describe('Always a string: "12", "true".'),
});

export function warnIfRefused({ warnings }: ChangeReport, change: () => void): void {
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
