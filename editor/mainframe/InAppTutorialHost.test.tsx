// @vitest-environment happy-dom

import type { Project } from '@core/library';
import type { SignedInIdentity } from '@editor/account/Authentication';
import { makeUser } from '@editor/account/testing/makeUser';
import {
  endTutorial,
  inAppTutorials,
  inAppTutorialsStore,
  startTutorial,
} from '@editor/tutorials/inAppTutorials';
import type { InAppTutorial } from '@editor/tutorials/model/InAppTutorial';
import { getTutorialProgress, saveTutorialProgress } from '@editor/tutorials/preferences';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { InAppTutorialHost } from './InAppTutorialHost';
import { makeTestFrame } from './project/testing/makeTestFrame';
import { MainFrameContext } from './state/MainFrameContext';

// The tutorial store outlives a test, so a lesson left running would leak into the next one.
// Unmounting comes first, so that ending the lesson has no mounted host to update.
afterEach(() => {
  cleanup();
  endTutorial();
  vi.restoreAllMocks();
});

/**
 * The saved progress and the frame's current file share this identifier. Without the match,
 * closing the lesson would not update the progress.
 */
const file = { fileMetadata: { fileIdentifier: 'fling.json' }, storageProviderName: 'Disk' };
/**
 * Each call gives a new object, so two games made with the same id stand for one game that was
 * closed and opened again.
 */
const makeGame = (id: string) => ({ getProjectUuid: () => id }) as Project;

/**
 * Mounts the host with a lesson already running at step 7, while the stored progress is still at
 * step 3.
 */
async function play(endDialog: InAppTutorial['endDialog'], isMiniTutorial = false) {
  const { frame } = makeTestFrame([]);
  frame.store.update({ currentProject: makeGame('fling'), currentFileMetadata: file.fileMetadata });
  const { preferences } = frame.getServices();
  // The profile is still loading.
  const authenticatedUser = makeUser({ session: { userId: 'ada' } as SignedInIdentity });
  Object.assign(frame.getServices(), { authenticatedUser });
  const owner = { tutorialId: 'flingGame', userId: 'ada' };
  saveTutorialProgress(preferences, {
    ...owner,
    step: 3,
    progress: [40],
    projectData: {},
    fileMetadataAndStorageProviderName: file,
  });
  // The template URL is what marks the lesson as having a game of its own. Without it, opening
  // another game would not end the lesson.
  inAppTutorials.store.update({
    content: [{ id: 'flingGame', initialTemplateUrl: 'https://templates.example/' } as never],
  });
  const tutorial = { id: 'flingGame', flow: [], editorSwitches: {}, endDialog, isMiniTutorial };
  startTutorial(tutorial, { stepIndex: 7 });
  await act(async () =>
    render(
      <MainFrameContext value={{ frame }}>
        <InAppTutorialHost />
      </MainFrameContext>,
    ),
  );
  // Reads the progress again at each call, so a test sees what was written after the setup.
  return {
    open: (game: Project | null) => act(async () => frame.store.update({ currentProject: game })),
    getProgress: () => getTutorialProgress(preferences, owner),
  };
}

it.each([false, true])('ends a lesson when another game is opened (short: %s)', async (isMiniTutorial) => {
  const { open } = await play({ content: [] }, isMiniTutorial);
  await open(null);
  // A different object with the same id: the lesson goes on, also after the moment without a
  // project.
  await open(makeGame('fling'));
  expect(inAppTutorialsStore.getState().running).not.toBeNull();
  // Now both the object and the id differ, which ends the lesson.
  await open(makeGame('mine'));
  expect(inAppTutorialsStore.getState().running).toBeNull();
});

it('remembers the steps that were done after the last save', async () => {
  const { getProgress } = await play({ content: [] });
  // Waits for the parts that load later, then takes the last of the buttons with this name.
  fireEvent.click((await screen.findAllByRole('button', { name: 'Close' })).at(-1)!);
  expect(inAppTutorialsStore.getState().running).toBeNull();
  // Step 7 and 100 replace the stored 3 and 40, while the file stays the same.
  expect(getProgress()).toMatchObject({
    step: 7,
    progress: [100],
    fileMetadataAndStorageProviderName: file,
  });
});

it('confines a broken lesson, which can be closed', async () => {
  // React logs errors that a boundary catches, which would clutter the test's output.
  vi.spyOn(console, 'error').mockReturnValue();
  // The end dialog has no `content`, so the lesson fails while it renders.
  await play({} as never);
  await screen.findByText(/An error occurred in the/);
  fireEvent.click(screen.getByRole('button', { name: 'Close' }));
  expect(inAppTutorialsStore.getState().running).toBeNull();
});
