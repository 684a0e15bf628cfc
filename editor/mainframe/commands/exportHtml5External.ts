import { whileUsingProject } from '@editor/project/projectUses';
import { msg, t } from '@foundation/i18n';
import { showErrorBox } from '@foundation/messageBoxes';
import { escapeMarkdown } from '@foundation/text/escapeMarkdown';
import { prepareExport } from '../previews/prepareToRunGame';
import type { Frame } from '../state/Frame';

/** Exports the web game into its usual folder without the Share dialog, and says how that went. */
export async function exportHtml5External(frame: Frame): Promise<void> {
  const { variant, extensions, dialogs } = frame.getServices();
  const project = prepareExport(frame);
  if (!project || !variant.onExportHtml5External) return;
  try {
    const exporting = variant.onExportHtml5External({
      project,
      i18n: variant.i18n,
      showConfirmation: dialogs.showConfirmation,
      ensureLoadSucceeded: extensions.ensureLoadSucceeded,
    });
    const { outputDir } = await whileUsingProject(project, exporting);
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
