/*
 * Resumes a lesson while another project has unsaved changes, and checks that the user's refusal
 * to close that project ends the attempt quietly.
 */
import { inAppTutorials, inAppTutorialsStore } from '@editor/tutorials/inAppTutorials';
import { saveTutorialProgress } from '@editor/tutorials/preferences';
import { expect, it, vi } from 'vitest';
import { startInAppTutorial } from './startInAppTutorial';
import { makeProvider, makeTestFrame } from './testing/makeTestFrame';

vi.mock('@editor/services/loadStoreFile', () => ({
  loadStoreFile: async () => ({
    id: 'flingGame',
    // From a newer version of the service.
    flow: [{ confetti: true }],
    editorSwitches: {},
    endDialog: { content: [] },
  }),
}));

it('does not offer to start over when the user keeps the open project', async () => {
  inAppTutorials.store.update({ content: [{ id: 'flingGame', contentUrl: '' } as never] });
  const onOpen = vi.fn();
  const { frame, edit, answers, asked } = makeTestFrame([makeProvider('Disk', { onOpen })]);
  frame.store.update({ currentProject: { getName: () => 'Mine' } as never });
  edit();
  // Only saved progress with a file makes `resume` try to reopen something; the lesson has no
  // template to fall back on.
  saveTutorialProgress(frame.getServices().preferences, {
    tutorialId: 'flingGame',
    step: 3,
    progress: [40],
    projectData: {},
    fileMetadataAndStorageProviderName: {
      fileMetadata: { fileIdentifier: 'fling.json' },
      storageProviderName: 'Disk',
    },
  });
  // Answers the one expected question so that the open project stays. A second question, about
  // starting over, would add its title to `asked`.
  answers.push(2);
  await startInAppTutorial(frame, 'flingGame', 'resume');
  expect(asked).toEqual(['Save the changes before closing?']);
  expect(onOpen).not.toHaveBeenCalled();
  expect(inAppTutorialsStore.getState().running).toBeNull();
});
