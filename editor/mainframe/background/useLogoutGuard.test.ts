// @vitest-environment happy-dom

import { createCoreLibrary } from '@core/initialize';
import { buildRichProject } from '@core/testing/richProject';
import { signedOutState } from '@editor/account/AuthenticatedUserContext';
import { cloudAutosaves } from '@editor/storage/cloud/CloudProjectAutosaveCache';
import { cloudStorageProviderName } from '@editor/storage/storageProviderNames';
import { Store } from '@foundation/Store';
import { renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { makeProvider, makeTestFrame, openFile } from '../project/testing/makeTestFrame';
import type { Frame } from '../state/Frame';
import { useLogoutGuard } from './useLogoutGuard';

vi.mock('@foundation/services/serviceUrls', async (load) => ({
  ...(await load<typeof import('@foundation/services/serviceUrls')>()),
  hasService: (name: string) => name === 'project',
}));

function signIn(frame: Frame): void {
  const session = { userId: 'ada' } as NonNullable<typeof signedOutState.session>;
  Object.assign(frame.getServices().authenticatedUser, { store: new Store({ ...signedOutState, session }) });
}

it('names the projects whose changes would be lost, before the user logs out', async () => {
  const { frame, answers, messages } = makeTestFrame([makeProvider('Disk', {})]);
  const { authenticatedUser } = frame.getServices();
  signIn(frame);
  renderHook(() => useLogoutGuard(frame));

  const getNames = vi.spyOn(cloudAutosaves, 'getOtherProjectNames').mockResolvedValue(['Moon', 'Raft']);
  answers.push(false, true);
  expect(await authenticatedUser.mayLogOut!()).toBe(false);
  expect(await authenticatedUser.mayLogOut!()).toBe(true);
  expect(messages[0]).toContain('Moon, Raft');
  getNames.mockResolvedValue([]);
  expect(await authenticatedUser.mayLogOut!()).toBe(true);
  expect(messages).toHaveLength(2);
});

it('closes a project of the cloud, unless the user stays to save it', async () => {
  globalThis.vn = createCoreLibrary();
  const content = buildRichProject().save() as object;
  const cloud = makeProvider(cloudStorageProviderName, { onOpen: async () => ({ content }) });
  const { frame, answers, edit } = makeTestFrame([cloud]);
  await openFile(frame, { fileIdentifier: 'moon' });
  renderHook(() => useLogoutGuard(frame));
  const { authenticatedUser } = frame.getServices();
  edit();
  const [dontSave, cancel] = [1, 2];
  answers.push(cancel, dontSave);
  expect(await authenticatedUser.mayLogOut!()).toBe(false);
  expect(frame.store.getState().currentProject).not.toBeNull();
  expect(await authenticatedUser.mayLogOut!()).toBe(true);
  expect(frame.store.getState().currentProject).toBeNull();
});

it('warns of what the save before the logout could not upload, but not of changes that nobody wants', async () => {
  globalThis.vn = createCoreLibrary();
  const content = buildRichProject().save() as object;
  const cloud = makeProvider(cloudStorageProviderName, {
    onOpen: async () => ({ content }),
    onSaveProject: async (_project, fileMetadata) => ({ wasSaved: true, fileMetadata: { ...fileMetadata } }),
  });
  const { frame, answers, asked, edit } = makeTestFrame([cloud]);
  await openFile(frame, { fileIdentifier: 'moon' });
  signIn(frame);
  renderHook(() => useLogoutGuard(frame));
  const { authenticatedUser } = frame.getServices();
  vi.spyOn(cloudAutosaves, 'getOtherProjectNames').mockImplementation(async ({ cloudProjectId }) =>
    cloudProjectId === 'moon' ? [] : ['Moon'],
  );
  const [save, dontSave] = [0, 1];
  edit();
  answers.push(save, false);
  expect(await authenticatedUser.mayLogOut!()).toBe(false);
  expect(frame.store.getState().currentProject).not.toBeNull();
  edit();
  answers.push(dontSave);
  expect(await authenticatedUser.mayLogOut!()).toBe(true);
  const question = 'Save the changes before closing?';
  expect(asked).toEqual([question, 'Some changes are only on this computer', question]);
});
