import { findVNRT } from '@editor/preview/findVNRT';
import { getProjectFolder } from '@editor/resources/localResourceFiles';
import { confirmOutsideFiles } from '@editor/resources/outsideFiles';
import { archiveLocalFolder } from '@foundation/files/archiveLocalFolder';
import { downloadUrlsToLocalFiles } from '@foundation/files/downloadUrlsToLocalFiles';
import { optionalRequire } from '@foundation/optionalRequire';
import type { ExportPipelineContext, ExportSteps, FallbackAuthor } from '../ExportPipeline';
import {
  type ExportTarget,
  exportWholeGame,
  getExportFailureText,
  type PreparedExporter,
  refuseFiles,
  refuseMissingFiles,
} from '../internal/exportWholeGame';
import { LocalFileSystem } from './LocalFileSystem';

type Prepared = PreparedExporter<LocalFileSystem>;
/** The result is the absolute path of the folder or the archive. */
type LocalExportSteps<State> = ExportSteps<State, Prepared, Prepared, string, string>;

/** A relative path starts in the project's folder. */
const resolveOutput = ({ project }: ExportPipelineContext, path: string): string =>
  optionalRequire('path')!.resolve(getProjectFolder(project), path);

/** Also through a link, or in other letter case: packages would replace the project's own `package.json`. */
async function isProjectFolder(context: ExportPipelineContext, folder: string): Promise<boolean> {
  const projectFile = context.project.getProjectFile();
  if (!projectFile) return false;
  const { basename, join } = optionalRequire('path')!;
  if (folder === resolveOutput(context, '.')) return true;
  // Without a folder, this returns the real path of every file that exists.
  const [realFile, realFileInFolder] = await optionalRequire('fs')!.promises.findFilesOutside(null, [
    projectFile,
    join(folder, basename(projectFile)),
  ]);
  return !!realFile && realFile === realFileInFolder;
}

async function prepareFiles({ project, showConfirmation }: ExportPipelineContext) {
  const { vnrtRoot } = await findVNRT();
  console.info(`VNRT found in ${vnrtRoot}`);
  if (showConfirmation) await confirmOutsideFiles(project, showConfirmation);
  const files = new LocalFileSystem({ downloadUrlsToLocalFiles: true, holdChanges: true });
  await files.prepare({ folders: [`${vnrtRoot}/Runtime`], texts: [] });
  await files.prepareResources(project);
  return { files, vnrtRoot };
}

async function writeGame(
  context: ExportPipelineContext,
  prepared: Prepared,
  target: ExportTarget,
  fallbackAuthor: FallbackAuthor | null,
): Promise<Prepared> {
  const { files } = prepared;
  const { i18n } = context;
  exportWholeGame(context, prepared, target, fallbackAuthor);
  refuseFiles(
    files.skipped.unconfirmed,
    i18n._("The game uses files outside of the project's folder, which were not confirmed in the editor:"),
  );
  refuseFiles(
    files.skipped.ofProject,
    i18n._('The export would replace files of the project. Choose another folder:'),
  );
  refuseMissingFiles(context, await files.findMissingSources());
  await files.applyChanges().catch((cause: NodeJS.ErrnoException) => {
    const explanation =
      cause.code === 'ENOSPC' ? i18n._('Export failed: the disk is full.') : getExportFailureText(context);
    throw new Error(`${explanation}\n${cause.message}`, { cause });
  });
  // A file can still disappear during the export.
  refuseMissingFiles(context, files.skipped.missing);
  return prepared;
}

async function downloadResources(context: ExportPipelineContext, { files, outputDir }: Prepared) {
  await downloadUrlsToLocalFiles({
    urlContainers: files.getAllUrlFilesIn(outputDir),
    onProgress: context.updateStepProgress,
    throwIfAnyError: true,
  });
  return outputDir;
}

/** Writes into a folder that the user chose. It is never emptied: it may hold other files. */
export const makeFolderExportSteps = (target?: ExportTarget): LocalExportSteps<{ outputDir: string }> => ({
  async prepareExporter(context) {
    const outputDir = resolveOutput(context, context.exportState.outputDir);
    if (await isProjectFolder(context, outputDir))
      throw new Error(
        context.i18n._("The game can't be exported into the folder of its project. Choose another folder."),
      );
    return { ...(await prepareFiles(context)), outputDir };
  },
  launchExport: (context, prepared, fallbackAuthor) => writeGame(context, prepared, target, fallbackAuthor),
  launchResourcesDownload: downloadResources,
  launchCompression: async (_context, outputDir) => outputDir,
});

/** Writes into a temporary folder of this window, and zips that. */
export const makeArchiveExportSteps = (
  target: ExportTarget,
  temporaryFolderName: string,
): LocalExportSteps<{ archiveOutputFilename: string }> => ({
  async prepareExporter(context) {
    const prepared = await prepareFiles(context);
    return { ...prepared, outputDir: prepared.files.makeEmptyTemporaryFolder(temporaryFolderName) };
  },
  launchExport: (context, prepared, fallbackAuthor) => writeGame(context, prepared, target, fallbackAuthor),
  launchResourcesDownload: downloadResources,
  launchCompression: (context, path) =>
    archiveLocalFolder({
      path,
      outputFilename: resolveOutput(context, context.exportState.archiveOutputFilename),
    }),
});
