/*
 * Checks what withTemporaryArchive returns and cleans up when no file can be removed. The pipeline
 * is cut down to preparing and compressing, and the removal fails each time, so a cleanup error
 * that got out would hide the result or the first error.
 */
import { expect, it, vi } from 'vitest';
import type { ExportPipelineContext, RunOptions } from '../ExportPipeline';
import { withTemporaryArchive } from './withTemporaryArchive';

/**
 * Vitest moves vi.mock above the imports, so a function that a factory uses must be hoisted as
 * well.
 */
const remove = vi.hoisted(() => vi.fn(() => Promise.reject(new Error('EBUSY'))));
vi.mock('@foundation/optionalRequire', () => ({ optionalRequire: () => ({ promises: { remove } }) }));
vi.mock('@foundation/files/archiveLocalFolder', () => ({ archiveLocalFolder: async () => 'game.zip' }));
vi.mock('./localExportSteps', () => ({
  makeTemporaryExportSteps: () => ({ prepareExporter: async () => ({ outputDir: 'game' }) }),
}));
vi.mock('../ExportPipeline', () => ({
  async runExportSteps(steps: Record<string, (...values: unknown[]) => Promise<unknown>>) {
    await steps.prepareExporter!();
    return steps.launchCompression!(null, 'game');
  },
}));

it('keeps the result, or why there is none, when its files are in use', async () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  const run = (use: () => Promise<string>) =>
    withTemporaryArchive({} as ExportPipelineContext<null>, { name: 'Test' }, {} as RunOptions, use);
  await expect(run(async () => 'uploaded')).resolves.toBe('uploaded');
  await expect(run(() => Promise.reject(new Error('refused')))).rejects.toThrow('refused');
  // Two runs, each with the folder and then the archive: the failure on the folder doesn't keep
  // the archive from being tried.
  expect(remove.mock.calls).toEqual([['game'], ['game.zip'], ['game'], ['game.zip']]);
  warn.mockRestore();
});
