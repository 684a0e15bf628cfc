/*
 * Runs the temporary export steps with two of them wrapped, so that the paths they create are
 * noted, then lends the archive to a callback. The noted paths are removed at the end, whether the
 * export, the callback or neither failed.
 */
import { archiveLocalFolder } from '@foundation/files/archiveLocalFolder';
import { type ExportPipelineContext, type RunOptions, runExportSteps } from '../ExportPipeline';
import type { ExportTarget } from '../internal/exportWholeGame';
import { removeTemporaryFiles } from './LocalFileSystem';
import { makeTemporaryExportSteps } from './localExportSteps';

interface ArchiveSettings {
  /** What the temporary folder is called. */
  name: string;
  target?: ExportTarget;
  /** In bytes. */
  sizeLimit?: number;
}

/** Zips a game into a temporary file, and passes its path on. Nothing stays on the disk. */
export async function withTemporaryArchive<Result>(
  context: ExportPipelineContext<null>,
  { name, target, sizeLimit }: ArchiveSettings,
  options: RunOptions,
  use: (archive: string) => Promise<Result>,
): Promise<Result> {
  const written: string[] = [];
  const steps = makeTemporaryExportSteps(name, target);
  try {
    const archive = await runExportSteps(
      {
        ...steps,
        async prepareExporter(context) {
          const prepared = await steps.prepareExporter(context);
          written.push(prepared.outputDir);
          return prepared;
        },
        async launchCompression(_context, folder) {
          const outputFilename = `${folder}.zip`;
          // Noted before zipping starts, so an archive left half-written by a failure or the size
          // limit is removed too.
          written.push(outputFilename);
          return archiveLocalFolder({ path: folder, outputFilename, sizeLimit });
        },
      },
      context,
      options,
    );
    // The await matters: without it, the cleanup would start while the callback is still reading
    // the archive.
    return await use(archive);
  } finally {
    await removeTemporaryFiles(written);
  }
}
