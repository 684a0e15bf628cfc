import { rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { createCoreLibrary } from '@core/initialize';
import { signedOutUser } from '@editor/account/AuthenticatedUserContext';
import { readPageFiles } from '@editor/project/pageFiles';
import { expect, it, vi } from 'vitest';
import { makeFolder } from '../testing/localModules';
import { uploadLocalProjectResourcesToCloud } from './uploadLocalProjectResourcesToCloud';

vi.mock('@foundation/optionalRequire', async () => {
  const { localModules } = await import('../testing/localModules');
  return {
    isDesktop: true,
    optionalRequire: (name: keyof typeof localModules) => localModules[name] ?? null,
  };
});
vi.mock('@editor/storage/cloud/openCloudProject', () => ({ getSession: async () => ({}) }));
// With a limit of 5, the 5 bytes of "small" just fit, while the 9 of "too large" don't.
vi.mock('@editor/storage/cloud/cloudFiles', () => ({
  cloudProjectResourceMaxSize: 5,
  uploadProjectResourceFiles: async (_session: object, _projectId: string, files: File[]) =>
    files.map(({ name }) => ({
      url: name === 'lost.png' ? null : `https://cloud.example/${name}`,
      error: null,
    })),
}));
vi.stubGlobal('vn', createCoreLibrary());

it('keeps what did not get into the cloud with the files that each save stores on this computer', async () => {
  const folder = makeFolder();
  writeFileSync(join(folder, 'hero.png'), 'small');
  writeFileSync(join(folder, 'song.mp3'), 'too large');
  writeFileSync(join(folder, 'lost.png'), 'lost');
  const project = vn.ProjectHelper.createNewVNRTProject();
  const resources = ['hero.png', 'song.mp3', 'lost.png'].map((file) => ({ kind: 'audio', name: file, file }));
  project.load({ resources: { resources } });
  project.setProjectFile(join(folder, 'game.json'));
  await uploadLocalProjectResourcesToCloud({
    project,
    authenticatedUser: signedOutUser,
    newFileMetadata: { fileIdentifier: 'moon' },
    onProgress() {},
  });
  // With the folder gone, the contents checked below can't come from the original files.
  rmSync(folder, { recursive: true });

  const [hero, ...others] = project.getResourcesManager().resources.map((resource) => resource.getFile());
  expect(hero).toBe('https://cloud.example/hero.png');
  const files = await readPageFiles(project);
  // The files are looked up by the address that each resource has now, so this also checks that
  // resources and stored files agree.
  expect(await Promise.all(others.map((url) => files[url]?.text()))).toEqual(['too large', 'lost']);
});
