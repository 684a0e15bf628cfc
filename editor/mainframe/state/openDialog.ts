import { hasOpenDrafts } from '@editor/project/edits/edit';
import { msg } from '@foundation/i18n';
import type { Frame } from './Frame';
import type { OpenedDialog } from './MainFrameState';

/**
 * Shows a dialog of the frame in place of the open one, or none. Refuses while a dialog edits the project in place: only
 * Apply and Cancel may end that, or half of a change would stay.
 */
export function openDialog({ store }: Frame, openedDialog: OpenedDialog | null): void {
  if (hasOpenDrafts())
    store.update({ snackMessage: { message: msg('Apply or cancel the changes in the open dialog first.') } });
  else store.update({ openedDialog });
}
