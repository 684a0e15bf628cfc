import { createCoreLibrary } from '@core/initialize';
import { expect, it, vi } from 'vitest';
import { makeProvider, makeTestFrame } from '../project/testing/makeTestFrame';
import { makeEditorHost } from './makeEditorHost';

vi.stubGlobal('vn', createCoreLibrary());

it.each([
  ['LocalFile', true, true],
  ['Cloud', true, true],
  ['BrowserIndexedDB', true, false],
  ['LocalFile', false, false],
])('files of new resources in %s, saved %s, are stored at once: %s', async (provider, isSaved, isStored) => {
  const { frame } = makeTestFrame([makeProvider(provider, {})]);
  frame.store.update({
    currentProject: new vn.Project(),
    currentFileMetadata: isSaved ? { fileIdentifier: 'game' } : null,
  });
  expect(await makeEditorHost(frame).storeNewResources()).toBe(isStored);
});
