/*
 * Runs the browser's web export and resolves with the zip, after a check of the unzipped sizes
 * that is put in front of the compression step. The other steps stay as makeBrowserExportSteps
 * returns them.
 */
import { makeBrowserExportSteps } from '../browser/browserExportSteps';
import { type ExportPipelineContext, type RunOptions, runExportSteps } from '../ExportPipeline';

const mebibyte = 1024 * 1024;
/** In bytes, before the game is zipped. */
const mostPublished = { file: 24 * mebibyte, all: 64 * mebibyte };

/** Zips a web game for the games platform. */
export function buildBrowserArchive(
  context: ExportPipelineContext<null>,
  options: RunOptions,
): Promise<Blob> {
  const steps = makeBrowserExportSteps('web');
  return runExportSteps(
    {
      ...steps,
      launchCompression(context, files) {
        // Texts are measured through a Blob because length counts UTF-16 units, not bytes: "é" has
        // length 1 but takes 2 bytes.
        const sizes = [
          ...files.blobFiles.map(({ blob }) => blob.size),
          ...files.textFiles.map(({ text }) => new Blob([text]).size),
        ];
        const all = sizes.reduce((sum, size) => sum + size, 0);
        // Both limits are inclusive. Three files of 22 MiB each pass singly, but their 66 MiB
        // together throw.
        if (all > mostPublished.all || sizes.some((size) => size > mostPublished.file))
          throw new Error(context.i18n._('Reduce the web build to 64 MiB with at most 24 MiB per asset.'));
        return steps.launchCompression(context, files);
      },
    },
    context,
    options,
  );
}
