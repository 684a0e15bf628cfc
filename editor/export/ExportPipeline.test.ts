/*
 * Checks the queue of `runExportSteps` with fake exports. Each logs its start, stops in its
 * download until the test settles it, and logs its end when it compresses.
 */
import type { Project } from '@core/library';
import { i18n } from '@foundation/i18n';
import { expect, it, vi } from 'vitest';
import { type ExportPipelineContext, runExportSteps } from './ExportPipeline';

// Only the wait for the extension code remains, so an empty object can pass for a project.
vi.mock('@editor/preview/prepareGame', () => ({
  prepareGame: (_: Project, updateCode: () => Promise<void>) => updateCode(),
}));

it('lets exports into the same folder take turns, also after one that failed', async () => {
  const log: string[] = [];
  // A name appears here once its export has reached the download, which shows that its turn has
  // come.
  const downloads = new Map<string, (error?: Error) => void>();
  const start = (name: string, folder: string) =>
    runExportSteps(
      {
        getOutputPath: ({ exportState }: ExportPipelineContext<string>) => exportState,
        prepareExporter: async () => void log.push(`${name} starts`),
        async launchExport() {},
        launchResourcesDownload: () =>
          new Promise<void>((resolve, reject) =>
            downloads.set(name, (error) => (error ? reject(error) : resolve())),
          ),
        launchCompression: async () => log.push(`${name} ends`),
      },
      { project: {} as Project, i18n, exportState: folder, updateStepProgress() {} },
      { async ensureLoadSucceeded() {} },
    );
  const first = start('first', '/build');
  const second = start('second', '/build');
  const third = start('third', '/build');
  const other = start('other', '/elsewhere');
  // `second` and `third` are missing because they wait for `first`; `other` has another path.
  await expect.poll(() => [...downloads.keys()]).toEqual(['first', 'other']);
  downloads.get('first')!(new Error('offline'));
  await expect(first).rejects.toThrow('offline');
  for (const [name, running] of Object.entries({ second, third, other })) {
    await expect.poll(() => downloads.get(name)).toBeTruthy();
    downloads.get(name)!();
    await running;
  }
  // `first` has no end, as its failed download skips the compression.
  const ofBuild = log.filter((line) => !line.startsWith('other'));
  expect(ofBuild).toEqual(['first starts', 'second starts', 'second ends', 'third starts', 'third ends']);
});
