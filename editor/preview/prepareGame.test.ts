import { createCoreLibrary } from '@core/initialize';
import { buildRichProject } from '@core/testing/richProject';
import { edit } from '@editor/project/edits/edit';
import { expect, test, vi } from 'vitest';
import { prepareGame } from './prepareGame';

globalThis.vn = createCoreLibrary();

const project = buildRichProject();

test.each([
  ['the user edits the project', () => edit({ kind: 'properties', place: { project } })],
  [
    'an extension is declared again, which outdates its code',
    () => vn.JsPlatform.get().addNewExtension(new vn.PlatformExtension()),
  ],
])('an export is prepared anew, with the code of extensions, when %s', async (_, change) => {
  const updateCode = vi.fn(async () => {});
  const preparing = prepareGame(project, updateCode);
  // In the middle of its steps.
  for (let step = 0; step < 10; step++) await null;
  change();
  await preparing;
  expect(updateCode).toHaveBeenCalledTimes(2);
});
