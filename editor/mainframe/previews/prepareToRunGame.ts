import type { ShareDialogTab } from '@editor/export/preferences';
/** What previews and exports have in common before they start. */

import type { Project } from '@core/library';
import { previewPreferences } from '@editor/preview/preferences';
import { hasOpenDrafts } from '@editor/project/edits/edit';
import { type MessageDescriptor, msg } from '@foundation/i18n';
import { scanProject } from '../diagnostics/scanProject';
import { getAllEditorTabs } from '../EditorTabsState';
import type { Frame } from '../state/Frame';
import { openDialog } from '../state/openDialog';

/** Unless another dialog is open: it may have unapplied edits, and a preview button. */
export function openDiagnosticReport(frame: Frame): void {
  if (!frame.store.getState().openedDialog && !hasOpenDrafts())
    openDialog(frame, { name: 'diagnostic report' });
}

/** Whether the user's preference blocks the game because of errors in its events. If so, shows them. */
export function isBlockedByDiagnosticErrors(
  frame: Frame,
  project: Project,
  message: MessageDescriptor,
): boolean {
  const { blockPreviewAndExportOnDiagnosticErrors } = previewPreferences;
  const isBlocking = frame.getServices().preferences.get(blockPreviewAndExportOnDiagnosticErrors);
  if (!isBlocking || scanProject(project).length === 0) return false;
  openDiagnosticReport(frame);
  frame.store.update({ snackMessage: { message } });
  return true;
}

/** Extension editors then complete what was edited in them. */
export function notifyPreviewOrExportWillStart({ store }: Frame): void {
  for (const { editorRef } of getAllEditorTabs(store.getState().editorTabs))
    editorRef.current?.previewOrExportWillStart?.();
}

/** Returns the project, or null when there is none that may be exported. */
export function prepareExport(frame: Frame): Project | null {
  const project = frame.store.getState().currentProject;
  const message = msg('The export is blocked until the errors in the events are fixed.');
  if (!project || isBlockedByDiagnosticErrors(frame, project, message)) return null;
  notifyPreviewOrExportWillStart(frame);
  return project;
}

export function openShareDialog(frame: Frame, initialTab: ShareDialogTab | null): void {
  if (prepareExport(frame)) openDialog(frame, { name: 'share', initialTab });
}
