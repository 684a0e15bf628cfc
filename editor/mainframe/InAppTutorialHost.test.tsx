// @vitest-environment happy-dom

import type { Project } from '@core/library';
import { endTutorial, inAppTutorialsStore, startTutorial } from '@editor/tutorials/inAppTutorials';
import type { InAppTutorial } from '@editor/tutorials/model/InAppTutorial';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { InAppTutorialHost } from './InAppTutorialHost';
import { makeTestFrame } from './project/testing/makeTestFrame';
import { MainFrameContext } from './state/MainFrameContext';

afterEach(() => {
  cleanup();
  endTutorial();
  vi.restoreAllMocks();
});

const makeGame = (id: string) => ({ getProjectUuid: () => id }) as Project;

async function play(endDialog: InAppTutorial['endDialog']) {
  const { frame } = makeTestFrame([]);
  frame.store.update({ currentProject: makeGame('fling') });
  inAppTutorialsStore.update({
    inAppTutorialShortHeaders: [
      { id: 'flingGame', initialTemplateUrl: 'https://templates.example/' } as never,
    ],
  });
  startTutorial({ id: 'flingGame', flow: [], editorSwitches: {}, endDialog });
  await act(async () =>
    render(
      <MainFrameContext value={{ frame }}>
        <InAppTutorialHost />
      </MainFrameContext>,
    ),
  );
  return (game: Project | null) => act(async () => frame.store.update({ currentProject: game }));
}

it('ends a lesson with chapters when another game is opened', async () => {
  const open = await play({ content: [] });
  await open(null);
  await open(makeGame('fling'));
  expect(inAppTutorialsStore.getState().running).not.toBeNull();
  await open(makeGame('mine'));
  expect(inAppTutorialsStore.getState().running).toBeNull();
});

it('confines a broken lesson, which can be closed', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  await play({} as never);
  await screen.findByText(/An error occurred in the/);
  fireEvent.click(screen.getByRole('button', { name: 'Close' }));
  expect(inAppTutorialsStore.getState().running).toBeNull();
});
