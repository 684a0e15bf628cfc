/** Exports a game and uploads it for the build service. Each variant of the app has its own way. */
import { createBuildArchiveUploadUrl } from '@editor/services/build';
import { localFileUpload, uploadBlobToSignedUrl } from '@foundation/files/uploads';
import { makeBrowserExportSteps } from '../browser/browserExportSteps';
import { type ExportPipelineContext, type RunOptions, runExportSteps } from '../ExportPipeline';
import type { ExportTarget } from '../internal/exportWholeGame';
import { withTemporaryArchive } from '../local/withTemporaryArchive';

/** Returns the key by which a build names the archive. */
export type UploadGame = (
  context: ExportPipelineContext<null>,
  target: Exclude<ExportTarget, 'facebookInstantGames'>,
  options: RunOptions,
) => Promise<string>;

/** In bytes, for web games. */
const mostWebBytes = 250_000_000;

/**
 * Without a target the game is a web game, and only then does the archive get a size limit. The
 * upload is awaited inside the callback, because the archive is temporary and may be gone once
 * that has ended.
 */
export const uploadLocalGame: UploadGame = (context, target, options) =>
  withTemporaryArchive(
    context,
    { name: 'OnlineBuild', target, ...(!target && { sizeLimit: mostWebBytes }) },
    options,
    async (archive) => {
      options.onStep?.('upload');
      // Asked for only when the archive is ready, so a failed export requests no upload.
      const upload = await createBuildArchiveUploadUrl();
      await localFileUpload(archive, upload, context.updateStepProgress);
      return upload.key;
    },
  );

/**
 * The archive is a blob in memory, so its size is known only after the export. A web game of
 * 300,000,000 bytes is then refused as 300 MB against 250, before anything is sent. Packages
 * aren't limited here.
 */
export const uploadBrowserGame: UploadGame = async (context, target, options) => {
  const archive = await runExportSteps(makeBrowserExportSteps(target ?? 'web', target), context, options);
  if (!target && archive.size > mostWebBytes)
    throw new Error(
      context.i18n._('The game has {size} MB. The build service takes at most {most} MB.', {
        size: Math.round(archive.size / 1e6),
        most: mostWebBytes / 1e6,
      }),
    );
  options.onStep?.('upload');
  const upload = await createBuildArchiveUploadUrl();
  await uploadBlobToSignedUrl(archive, upload, context.updateStepProgress);
  // An order needs this key, so it is returned only after the upload has succeeded.
  return upload.key;
};
