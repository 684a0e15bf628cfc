import type { Project } from '@core/library';
import { whileUsingProject } from '@editor/project/projectUses';
import { msg, t } from '@foundation/i18n';
import { showErrorBox } from '@foundation/messageBoxes';
import { escapeMarkdown } from '@foundation/text/escapeMarkdown';
import { prepareExport } from '../previews/prepareToRunGame';
import type { Frame, FrameServices } from '../state/Frame';

/** Exports the web game into its usual folder. Without `showConfirmation`, whatever it would ask makes it fail. */
export function exportHtml5(
  frame: Frame,
  project: Project,
  showConfirmation?: FrameServices['dialogs']['showConfirmation'],
): Promise<{ outputDir: string }> {
  const { variant, extensions } = frame.getServices();
  const { ensureLoadSucceeded } = extensions;
  const exporting = variant.onExportHtml5External!({
    project,
    i18n: variant.i18n,
    showConfirmation,
    ensureLoadSucceeded,
  });
  return whileUsingProject(project, exporting);
}

/** The same for the user, without the Share dialog: asks, and says how it went. */
export async function exportHtml5External(frame: Frame): Promise<void> {
  const { dialogs } = frame.getServices();
  const project = prepareExport(frame);
  if (!project) return;
  try {
    const { outputDir } = await exportHtml5(frame, project, dialogs.showConfirmation);
    await dialogs.showAlert({
      title: msg('Done!'),
      message: msg('The game is in {path}', { path: escapeMarkdown(outputDir) }),
    });
  } catch (rawError) {
    showErrorBox({
      message: t('The game could not be exported.'),
      rawError,
      errorId: 'export-error',
    });
  }
}
