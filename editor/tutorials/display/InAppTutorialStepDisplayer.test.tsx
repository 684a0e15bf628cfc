// @vitest-environment happy-dom
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, it } from 'vitest';
import type { InAppTutorialFlowStep } from '../model/InAppTutorial';
import { TutorialPlayer } from '../TutorialPlayer';
import { InAppTutorialStepDisplayer } from './InAppTutorialStepDisplayer';

const tooltip = { description: { messageByLocale: { en: 'Run the game.' } } };

// The first step goes on by the tooltip's button, which stays in reach under the layer. The second
// waits for a preview, which is started elsewhere in the window, so blocking would leave the user
// stuck.
it.each<[InAppTutorialFlowStep, boolean]>([
  [{ tooltip, nextStepTrigger: { clickOnTooltipButton: { messageByLocale: { en: 'Go on' } } } }, true],
  [{ tooltip, nextStepTrigger: { previewLaunched: true } }, false],
])(
  'a step that shows no element only blocks the window while its button is the way on',
  (step, isBlocked) => {
    // Without shouldRestrictUI no holes are worked out, and the first case could not be blocked.
    const tutorial = {
      id: 'lesson',
      flow: [step],
      editorSwitches: {},
      endDialog: { content: [] },
      shouldRestrictUI: true,
    };
    const player = new TutorialPlayer(
      tutorial,
      { stepIndex: 0, projectData: {} },
      { getProject: () => null, getShownEditors: () => [], findTarget: () => null, readValue: () => '' },
    );
    renderWidget(<InAppTutorialStepDisplayer player={player} project={null} onLeave={() => {}} />);
    // Proves that the tooltip's mascot is there, so that a missing layer below doesn't merely mean
    // that nothing was rendered.
    expect(document.querySelector('#in-app-tutorial-avatar')).not.toBeNull();
    expect(document.querySelector('#BlockingLayerWithHoles') !== null).toBe(isBlocked);
  },
);
