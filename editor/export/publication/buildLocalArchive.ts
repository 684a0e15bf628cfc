import { archiveLocalFolder } from '@foundation/files/archiveLocalFolder';
import { optionalRequire } from '@foundation/optionalRequire';
import { type ExportPipelineContext, type RunOptions, runExportSteps } from '../ExportPipeline';
import { makeTemporaryExportSteps } from '../local/localExportSteps';
import { mostArchiveBytes } from './uploadPublication';

/** Zips a web game into memory. Nothing of it stays on the disk. */
export async function buildLocalArchive(
  context: ExportPipelineContext<null>,
  options: RunOptions,
): Promise<Blob> {
  const fs = optionalRequire('fs')!.promises;
  const path = optionalRequire('path')!;
  const written: string[] = [];
  const steps = makeTemporaryExportSteps('Publication');
  try {
    return await runExportSteps(
      {
        ...steps,
        async prepareExporter(context) {
          const prepared = await steps.prepareExporter(context);
          written.push(prepared.outputDir);
          return prepared;
        },
        async launchCompression(_context, folder) {
          const archive = path.join(path.dirname(folder), 'kelvaro.zip');
          written.push(archive);
          await archiveLocalFolder({ path: folder, outputFilename: archive, sizeLimit: mostArchiveBytes });
          return new Blob([new Uint8Array(await fs.readBytes(archive))], { type: 'application/zip' });
        },
      },
      context,
      options,
    );
  } finally {
    for (const place of written) await fs.remove(place);
  }
}
