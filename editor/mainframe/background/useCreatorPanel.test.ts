// @vitest-environment happy-dom
import type { ProjectSnapshot } from '@app/channels';
import { createCoreLibrary } from '@core/initialize';
import { makeSmallPlatformer } from '@core/testing/smallPlatformer';
import { newChatKey, useAiChats } from '@editor/ai/AiChats';
import { edit } from '@editor/project/edits/edit';
import { serializeToJSObject } from '@editor/project/serialization/serialization';
import { localFileStorageProviderName } from '@editor/storage/storageProviderNames';
import { renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { makeProvider, makeTestFrame, openFile } from '../project/testing/makeTestFrame';
import { useCreatorPanel } from './useCreatorPanel';

/**
 * Hoisted together with the mock below, because `useCreatorPanel` asks for the channels as soon as
 * it is imported, before ordinary constants of this module exist.
 */
const page = vi.hoisted(() => ({
  listeners: new Map<string, (...args: unknown[]) => void>(),
  answers: new Map<unknown, unknown>(),
}));
vi.mock('@foundation/optionalRequire', async (original) => ({
  ...(await original<object>()),
  optionalRequire: (name: string) =>
    name === 'channels'
      ? {
          on(channel: string, listener: () => void) {
            // Keeps one listener per channel, the latest. The hook listens to the panel's width
            // twice, so only the second of these could be called from here.
            page.listeners.set(channel, listener);
            // Unsubscribing does nothing, so listeners outlive an unmount until the next render of
            // the hook replaces them.
            return () => {};
          },
          send() {},
          async invoke(_channel: string, id: unknown, answer: ProjectSnapshot) {
            // The project arrives as encoded JSON and is parsed for the assertions. Null, for a
            // project that the panel already has, stays null.
            const project = answer.project && JSON.parse(new TextDecoder().decode(answer.project));
            page.answers.set(id, { ...answer, project });
          },
        }
      : null,
}));

it('sends the creator panel the project as it is now, and only when that has changed', async () => {
  globalThis.vn = createCoreLibrary();
  const content = serializeToJSObject(makeSmallPlatformer()) as object;
  const test = makeTestFrame([
    makeProvider(localFileStorageProviderName, { onOpen: async () => ({ content }) }),
  ]);
  const { frame } = test;
  // The hook holds back its answers until the start-up is done.
  frame.store.update({ hasStartedUp: true });
  const project = (await openFile(frame, { fileIdentifier: '/game.json' }))!;
  const { unmount } = renderHook(() => useCreatorPanel(frame));
  // `knownId` names the request whose answer the panel still has, or is null if it has none.
  const ask = async (id: string, knownId: string | null) => {
    page.listeners.get('kelvaro-chat-request')!(id, knownId);
    await expect.poll(() => page.answers.has(id)).toBe(true);
    return page.answers.get(id);
  };
  const whole = { file: '/game.json', project: { layouts: expect.anything() } };
  expect(await ask('first', null)).toMatchObject(whole);
  // Nothing was edited since `first`, so the answer leaves the project out.
  expect(await ask('second', 'first')).toMatchObject({ project: null, isKnown: true });
  const rename = (name: string) => {
    // The hook subscribes to edits, and on each one forgets which answer was up to date.
    edit({ kind: 'properties', place: { project } }, () => project.setName(name));
    test.edit();
  };
  rename('Frog');
  expect(await ask('third', 'second')).toMatchObject({ project: { properties: { name: 'Frog' } } });
  // Another panel has none, and one that has given up has an older one.
  expect(await ask('fourth', null)).toMatchObject(whole);
  // The up-to-date answer is now that of `fourth`, so having `third` is not enough, although
  // nothing was edited in between.
  expect(await ask('fifth', 'third')).toMatchObject(whole);
  // The user goes on while the project is serialized.
  const answer = ask('sixth', 'fifth');
  for (let count = 1; count <= 1000; count++) {
    // Lets pending promises go on between two renames, but no timers.
    await null;
    rename(`Frog ${count}`);
  }
  // The hook repeats its snapshot as long as the work has changed since, so the answer has the
  // last name and none from the middle.
  expect(await answer).toMatchObject({ project: { properties: { name: 'Frog 1000' } } });
  unmount();
});

it('puts a wish that the panel leaves to the assistant into the field of the next chat', () => {
  const { frame } = makeTestFrame([]);
  // Both hooks run in one component, so the test reads the chats that the panel's hook writes to.
  const { result, unmount } = renderHook(() => {
    useCreatorPanel(frame);
    return useAiChats();
  });
  // Without an open project, the text goes to the new chat whichever request is selected.
  page.listeners.get('kelvaro-chat-wish')!('A quiz about frogs');
  expect(result.current.store.getState().drafts.get(newChatKey)).toBe('A quiz about frogs');
  unmount();
});
