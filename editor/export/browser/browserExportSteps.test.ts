/*
 * Checks that nothing slow comes between updating the code of the extensions and writing the game.
 * The project changes its name at each stage, and the fake exportWholeGame records the name that
 * it sees.
 */
import type { Project } from '@core/library';
import { delay } from '@foundation/async/delay';
import { i18n } from '@foundation/i18n';
import { expect, it, vi } from 'vitest';
import { runExportSteps } from '../ExportPipeline';
import { makeBrowserExportSteps } from './browserExportSteps';

/**
 * vi.mock calls are moved above the imports, so the array that a fake writes to has to be hoisted
 * with them.
 */
const exported = vi.hoisted((): string[] => []);
vi.mock('@editor/preview/prepareGame', () => ({
  prepareGame: (_: Project, updateCode: () => Promise<void>) => updateCode(),
}));
vi.mock('@editor/preview/findBrowserVNRT', () => ({
  findBrowserVNRT: async () => ({ vnrtRoot: '', filesContent: [] }),
}));
// These 10 ms make the order visible: spent after ensureLoadSucceeded, they would let its timer
// fire, and the recorded name would be "Edited again".
vi.mock('@editor/resources/linkEmbeddedResources', () => ({ linkEmbeddedResources: () => delay(10) }));
vi.mock(import('../internal/exportWholeGame'), async (importOriginal) => ({
  ...(await importOriginal()),
  exportWholeGame: ({ project }) => void exported.push(project.getName()),
}));

it('exports the game as soon as the code of its extensions is up to date', async () => {
  let name = 'Opened';
  const project = {
    getName: () => name,
    getResourcesManager: () => ({ resources: [] }),
  } as unknown as Project;
  const context = { project, i18n, exportState: null, updateStepProgress() {} };
  await runExportSteps(makeBrowserExportSteps('web'), context, {
    async ensureLoadSucceeded() {
      name = 'Up to date';
      setTimeout(() => {
        name = 'Edited again';
      });
    },
  });
  expect(exported).toEqual(['Up to date']);
});
