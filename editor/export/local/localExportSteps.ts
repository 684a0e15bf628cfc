import type { ExportObstacles } from '@app/channels';
import { findVNRT } from '@editor/preview/findVNRT';
import { getProjectFolder, isPathInProjectFolder } from '@editor/resources/localResourceFiles';
import { confirmOutsideFiles } from '@editor/resources/outsideFiles';
import { archiveLocalFolder } from '@foundation/files/archiveLocalFolder';
import { downloadUrlsToLocalFiles } from '@foundation/files/downloadUrlsToLocalFiles';
import { resolveChosenPath } from '@foundation/files/resolveChosenPath';
import { msg } from '@foundation/i18n';
import { optionalRequire } from '@foundation/optionalRequire';
import { escapeMarkdown } from '@foundation/text/escapeMarkdown';
import type { ExportPipelineContext, ExportSteps, FallbackAuthor } from '../ExportPipeline';
import {
  type ExportTarget,
  exportWholeGame,
  getExportFailureText,
  listFiles,
  type PreparedExporter,
  refuseFiles,
  refuseMissingFiles,
} from '../internal/exportWholeGame';
import { LocalFileSystem, removeTemporaryFiles } from './LocalFileSystem';

type Prepared = PreparedExporter<LocalFileSystem>;
/** The result is the absolute path of the folder or the archive. */
type LocalExportSteps<State> = ExportSteps<State, Prepared, Prepared, string, string>;

/** A relative path starts in the project's folder. */
const resolveOutput = ({ project }: ExportPipelineContext, path: string): string =>
  resolveChosenPath(getProjectFolder(project), path);

/** Sees through links and letter case: packages would replace the project's own `package.json`. */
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
  const files = new LocalFileSystem({ shouldDownload: () => true, holdChanges: true });
  await files.prepare({ folders: [`${vnrtRoot}/Runtime`], texts: [] });
  await files.prepareResources(project);
  return { files, vnrtRoot };
}

/** Decides what the export writes. Nothing is written yet. */
async function planExport(
  context: ExportPipelineContext,
  prepared: Prepared,
  target: ExportTarget,
  fallbackAuthor: FallbackAuthor | null,
): Promise<void> {
  const { files } = prepared;
  const { i18n } = context;
  exportWholeGame(context, prepared, target, fallbackAuthor);
  // At once: the user may be asked before anything is written.
  await files.holdExtensionsCode();
  refuseFiles(
    files.skipped.unconfirmed,
    i18n._("The game uses files outside of the project's folder, which were not confirmed in the editor:"),
  );
  refuseFiles(
    files.skipped.ofProject,
    i18n._('The export would replace files of the project. Choose another folder:'),
  );
  refuseMissingFiles(context, await files.findMissingSources());
}

/** GitHub Pages leaves out files whose names start with "_", as those of 3D models may, unless it finds this one. */
async function keepFilesOnPages({ files, outputDir }: Prepared): Promise<void> {
  const path = optionalRequire('path')!.join(outputDir, '.nojekyll');
  // The user may have made it before.
  if (!(await optionalRequire('fs')!.promises.exists(path))) files.write(path, '');
}

/** Makes sure that the export follows no link, and only replaces what exports have written or the user gives up. */
async function claimFiles(context: ExportPipelineContext, { files, outputDir }: Prepared): Promise<void> {
  const { project, i18n, showConfirmation } = context;
  const claim = (mayReplaceOthers: boolean) =>
    optionalRequire('fs')!
      .promises.claimForExport({
        folder: outputDir,
        files: files.getDestinations(),
        usedFiles: files.getResourceFiles(),
        // A project can bring links along. Those on the way to any other folder are the user's own.
        trustedFolder:
          project.getProjectFile() && isPathInProjectFolder(project, outputDir)
            ? getProjectFolder(project)
            : outputDir,
        mayReplaceOthers,
      })
      .catch((cause) => explainFailure(context, cause));

  const refuseLinks = ({ links }: ExportObstacles) =>
    refuseFiles(
      links,
      i18n._('The export would write through links, which can lead anywhere. Choose another folder:'),
    );
  const obstacles = await claim(false);
  refuseLinks(obstacles);
  const { others } = obstacles;
  if (others.length === 0) return;
  const mayReplace = await showConfirmation?.({
    level: 'warning',
    title: msg('Replace files that no export has written?'),
    message: msg('The exported game has files of the same names:\n\n{files}', {
      files: listFiles(others.map(escapeMarkdown)),
    }),
    confirmButtonLabel: msg('Replace them'),
    makeDismissButtonPrimary: true,
  });
  if (!mayReplace)
    refuseFiles(
      others,
      i18n._('The export would replace files that no export has written. Choose another folder:'),
    );
  // Links may have appeared while the user was thinking.
  refuseLinks(await claim(true));
}

function explainFailure(context: ExportPipelineContext, cause: NodeJS.ErrnoException): never {
  const explanation =
    cause.code === 'ENOSPC'
      ? context.i18n._('Export failed: the disk is full.')
      : getExportFailureText(context);
  throw new Error(`${explanation}\n${cause.message}`, { cause });
}

async function writeGame(context: ExportPipelineContext, prepared: Prepared): Promise<Prepared> {
  const { files } = prepared;
  await files.applyChanges().catch((cause) => explainFailure(context, cause));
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
  getOutputPath: (context) => resolveOutput(context, context.exportState.outputDir),
  async prepareExporter(context) {
    const outputDir = resolveOutput(context, context.exportState.outputDir);
    if (await isProjectFolder(context, outputDir))
      throw new Error(
        context.i18n._("The game can't be exported into the folder of its project. Choose another folder."),
      );
    return { ...(await prepareFiles(context)), outputDir };
  },
  async launchExport(context, prepared, fallbackAuthor) {
    await planExport(context, prepared, target, fallbackAuthor);
    if (!target) await keepFilesOnPages(prepared);
    await claimFiles(context, prepared);
    return writeGame(context, prepared);
  },
  launchResourcesDownload: downloadResources,
  launchCompression: async (_context, outputDir) => outputDir,
});

export interface ArchiveExportState {
  archiveOutputFilename: string;
  /** The user has already agreed to replace the file, if it exists. */
  mayReplaceFile: boolean;
}

async function confirmArchive(context: ExportPipelineContext<ArchiveExportState>): Promise<void> {
  const { i18n, exportState, showConfirmation } = context;
  const file = resolveOutput(context, exportState.archiveOutputFilename);
  if (exportState.mayReplaceFile || !(await optionalRequire('fs')!.promises.exists(file))) return;
  const mayReplace = await showConfirmation?.({
    level: 'warning',
    title: msg('Replace the file?'),
    message: msg('There is already a file of this name:\n\n{files}', {
      files: listFiles([escapeMarkdown(file)]),
    }),
    confirmButtonLabel: msg('Replace it'),
    makeDismissButtonPrimary: true,
  });
  if (!mayReplace) refuseFiles([file], i18n._('The export would replace a file. Choose another name:'));
}

/** Writes into a temporary folder of this window. */
export const makeTemporaryExportSteps = (folderName: string, target?: ExportTarget) => ({
  async prepareExporter(context: ExportPipelineContext): Promise<Prepared> {
    const prepared = await prepareFiles(context);
    return { ...prepared, outputDir: prepared.files.makeEmptyTemporaryFolder(folderName) };
  },
  async launchExport(
    context: ExportPipelineContext,
    prepared: Prepared,
    fallbackAuthor: FallbackAuthor | null,
  ): Promise<Prepared> {
    await planExport(context, prepared, target, fallbackAuthor);
    return writeGame(context, prepared);
  },
  launchResourcesDownload: downloadResources,
});

/** Zips the game into a file that the user chose. */
export const makeArchiveExportSteps = (
  target: ExportTarget,
  temporaryFolderName: string,
): LocalExportSteps<ArchiveExportState> => ({
  ...makeTemporaryExportSteps(temporaryFolderName, target),
  getOutputPath: (context) => resolveOutput(context, context.exportState.archiveOutputFilename),
  async prepareExporter(context) {
    await confirmArchive(context);
    return makeTemporaryExportSteps(temporaryFolderName, target).prepareExporter(context);
  },
  async launchCompression(context, path) {
    const archive = await archiveLocalFolder({
      path,
      outputFilename: resolveOutput(context, context.exportState.archiveOutputFilename),
    });
    await removeTemporaryFiles([path]);
    return archive;
  },
});
