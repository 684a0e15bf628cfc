/*
 * Builds the steps of an export that never touches a disk. prepareExporter loads the runtime into
 * a BrowserFileSystem, and launchExport fills that with the game and returns what lies under the
 * output folder. The texts then pass through the download step untouched while the URLs become
 * blobs, and both go into one zip archive.
 */
import { findBrowserVNRT, type RuntimeTarget } from '@editor/preview/findBrowserVNRT';
import { readStoredPreviewFile } from '@editor/preview/storedPreviewFiles';
import { downloadUrlFilesToBlobs } from '@foundation/files/downloadUrlsToBlobs';
import { isFileOfPreview } from '@foundation/files/editorSite';
import type { UrlFile } from '@foundation/files/urlPaths';
import { archiveFilesToZipBlob, type BlobFile, type TextFile } from '@foundation/files/zipArchives';
import type { ExportSteps } from '../ExportPipeline';
import {
  type ExportTarget,
  exportWholeGame,
  type PreparedExporter,
  refuseMissingFiles,
} from '../internal/exportWholeGame';
import { BrowserFileSystem } from './BrowserFileSystem';

/**
 * The slash at the end matters, since files are chosen by this prefix: it keeps out the runtime's
 * own files and a sibling such as "/export-old/a.js".
 */
const outputDir = '/export/';

/** Exports in memory. The result is a zip archive. */
export const makeBrowserExportSteps = (
  runtimeTarget: RuntimeTarget,
  target?: ExportTarget,
): ExportSteps<
  null,
  PreparedExporter<BrowserFileSystem>,
  { textFiles: TextFile[]; urlFiles: UrlFile[] },
  { textFiles: TextFile[]; blobFiles: BlobFile[] },
  Blob
> => ({
  async prepareExporter({ project }) {
    const { vnrtRoot, filesContent } = await findBrowserVNRT(runtimeTarget);
    console.info(`VNRT found in ${vnrtRoot}`);
    const files = new BrowserFileSystem({ textFiles: filesContent });
    // The slow lookups on the web belong in this step, so that launchExport can run without
    // waiting once the code of the extensions is up to date.
    await files.prepareResources(project);
    return { files, vnrtRoot, outputDir };
  },
  async launchExport(context, prepared, fallbackAuthor) {
    const { files } = prepared;
    exportWholeGame(context, prepared, target, fallbackAuthor);
    // missingFiles is filled while the game is written, so it can only be judged after
    // exportWholeGame.
    refuseMissingFiles(context, files.missingFiles);
    return { textFiles: files.getAllTextFilesIn(outputDir), urlFiles: files.getAllUrlFilesIn(outputDir) };
  },
  launchResourcesDownload: async ({ updateStepProgress }, { textFiles, urlFiles }) => ({
    textFiles,
    blobFiles: await downloadUrlFilesToBlobs({
      // The code of extensions first: the next project that opens can have some of the same names.
      urlFiles: [
        ...urlFiles.filter(({ url }) => isFileOfPreview(url)),
        ...urlFiles.filter(({ url }) => !isFileOfPreview(url)),
      ],
      // It is where previews are.
      readStoredFile: readStoredPreviewFile,
      onProgress: updateStepProgress,
    }),
  }),
  // The paths still begin with the output folder, which is passed as the base path of the archive.
  launchCompression: ({ updateStepProgress }, files) =>
    archiveFilesToZipBlob({ ...files, basePath: outputDir, onProgress: updateStepProgress }),
});
