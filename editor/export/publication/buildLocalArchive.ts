/*
 * Exports the game into a temporary archive on disk, held to the same size limit as the upload,
 * and returns its bytes as a zip Blob.
 */
import { optionalRequire } from '@foundation/optionalRequire';
import type { ExportPipelineContext, RunOptions } from '../ExportPipeline';
import { withTemporaryArchive } from '../local/withTemporaryArchive';
import { mostArchiveBytes } from './uploadPublication';

/** Zips a web game into memory. */
export const buildLocalArchive = (context: ExportPipelineContext<null>, options: RunOptions): Promise<Blob> =>
  withTemporaryArchive(
    context,
    { name: 'Publication', sizeLimit: mostArchiveBytes },
    options,
    async (archive) => {
      const content = await optionalRequire('fs')!.promises.readBytes(archive);
      // The bytes are copied, so the Blob doesn't depend on the archive file.
      return new Blob([new Uint8Array(content)], { type: 'application/zip' });
    },
  );
