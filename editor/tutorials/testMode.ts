/** Programs that play lessons to test them read from the page where a lesson is, and what it waits for. */
import { getTutorialElementSelector } from './model/elementReferences';
import type { TutorialPlayer } from './TutorialPlayer';

declare global {
  var inAppTutorialTestModeState: ReturnType<typeof describeState> | undefined;
}

function describeState(player: TutorialPlayer) {
  const { step, tutorial } = player;
  const { stepIndex, projectData, leftEditor, isFinished } = player.store.getState();
  const reference = step?.elementToHighlightId;
  const { editor, sceneName: scene } = player.getExpectedEditor();
  return {
    tutorialId: tutorial.id,
    stepIndex,
    stepCount: tutorial.flow.length,
    elementToHighlightId: reference ? getTutorialElementSelector(reference, projectData) : null,
    nextStepTrigger: step?.nextStepTrigger ?? null,
    isOnClosableDialog: !!step?.isOnClosableDialog,
    projectData,
    expectedEditor: { editor, scene },
    wrongEditorInfoOpen: leftEditor !== null,
    displayEndDialog: isFinished,
  };
}

/** Only does so when the address of the page asks for it. */
export function publishStateForTests(player: TutorialPlayer): void {
  if (new URLSearchParams(window.location.search).has('in-app-tutorial-test-mode'))
    globalThis.inAppTutorialTestModeState = describeState(player);
}
