import type { AbstractFileSystemJS, ExportOptions } from '@core/library';
import { isProjectUnloaded } from '@editor/extensions/EventsFunctionsExtensionsLoader';
import { hasUnappliedChanges } from '@editor/project/edits/edit';
import { getExtensions } from '@editor/project/extensions';
import { ProductConfig } from '@foundation/ProductConfig';
import { getServiceUrl } from '@foundation/services/serviceUrls';
import type { ExportPipelineContext, FallbackAuthor } from '../ExportPipeline';

/** Undefined for a web game. */
export type ExportTarget = ExportOptions['target'];

export interface PreparedExporter<Files> {
  files: Files;
  vnrtRoot: string;
  outputDir: string;
}

type Context = Pick<ExportPipelineContext, 'project' | 'i18n' | 'game'>;

export const getExportFailureText = ({ i18n }: Context): string =>
  i18n._(
    'Export failed. Check that the output folder is accessible and that you have the necessary permissions.',
  );

/** Runs the core library's exporter on a file system. Throws when it fails. */
export function exportWholeGame(
  context: Context,
  { files, vnrtRoot, outputDir }: PreparedExporter<{ makeAbstractFileSystem(): AbstractFileSystemJS }>,
  target: ExportTarget,
  fallbackAuthor: FallbackAuthor | null,
): void {
  // The game would lack their code, and all events that use them.
  if (isProjectUnloaded(context.project) && getExtensions(context.project).length > 0)
    throw new Error(
      context.i18n._('The project was closed before its game was complete. Open it again, and try again.'),
    );
  // A dialog edits the project in place: a rename, for one, only reaches the events on Apply.
  if (hasUnappliedChanges())
    throw new Error(context.i18n._('Apply or cancel the changes in the open dialog first.'));
  const fileSystem = files.makeAbstractFileSystem();
  const exporter = new vn.Exporter(fileSystem, vnrtRoot, context.game);
  const options = new vn.ExportOptions(context.project, outputDir);
  try {
    if (target) options.setTarget(target);
    if (fallbackAuthor) options.setFallbackAuthor(fallbackAuthor.id, fallbackAuthor.username);
    options.setPlayServiceUrl(getServiceUrl('play'));
    options.setPlatformUrl(ProductConfig.platformApiUrl);
    if (!exporter.exportWholeProject(options)) throw new Error(getExportFailureText(context));
  } finally {
    options.delete();
    exporter.delete();
    fileSystem.delete();
  }
}

const maxListedFiles = 10;

/** The files one below the other. Of many, only the first are listed. */
export function listFiles(paths: Iterable<string>): string {
  const lines = [...new Set(paths)].map((path) => `- ${path}`);
  if (lines.length > maxListedFiles) lines.splice(maxListedFiles, lines.length, '…');
  return lines.join('\n');
}

/** Throws if there are any files, with their list below the explanation. */
export function refuseFiles(paths: Iterable<string>, explanation: string): void {
  const list = listFiles(paths);
  if (list) throw new Error(`${explanation}\n${list}`);
}

export const refuseMissingFiles = ({ i18n }: Context, paths: Iterable<string>): void =>
  refuseFiles(
    paths,
    i18n._('The game uses files that are missing. Restore them, or choose others in the Resources tab:'),
  );
