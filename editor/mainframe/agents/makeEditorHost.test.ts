/*
 * Checks two rules of the host for agents. Files of new resources count as stored at once
 * depending on the storage provider and on whether the project has been saved, and a series of
 * calls ends when the project it works on is replaced.
 */
import { createCoreLibrary } from '@core/initialize';
import { editorFunctions } from '@editor/editor-functions/editorFunctions';
import { runEditorFunctionCalls } from '@editor/editor-functions/runEditorFunctionCalls';
import { expect, it, vi } from 'vitest';
import { makeProvider, makeTestFrame } from '../project/testing/makeTestFrame';
import { makeEditorHost } from './makeEditorHost';

// Has to run before the tests, which create their projects through the global vn.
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

it('calls of agents end with the project that they work on', async () => {
  const { frame } = makeTestFrame([]);
  frame.store.update({ currentProject: new vn.Project() });
  const launch = vi.spyOn(editorFunctions.inspect_variables!, 'launchFunction');
  launch.mockImplementation(async ({ signal }) => {
    expect(signal?.aborted).toBe(false);
    // The project is replaced in the middle of the first call. The signal must be aborted by the
    // next line already, with no await in between.
    frame.store.update({ currentProject: new vn.Project() });
    expect(signal?.aborted).toBe(true);
    return { success: true };
  });
  // Two calls, so that the last assertion can show that the second was never launched.
  const calls = Array(2).fill({ name: 'inspect_variables', arguments: {} });
  await expect(
    runEditorFunctionCalls(makeEditorHost(frame), calls, { runScriptReadOnly: false }),
  ).rejects.toThrow('The project was closed');
  expect(launch).toHaveBeenCalledOnce();
});
