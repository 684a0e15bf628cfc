/*
 * Checks the lesson helpers with small literal inputs: the format check, chapter progress,
 * selectors for references, step triggers and text placeholders. It also covers two display
 * helpers, the clip path with holes and the direction in which an element is hidden. The tests
 * share no state, and the page and the editors are replaced by plain objects, so no DOM is
 * queried.
 */
import { expect, it } from 'vitest';
import { getClipPath } from '../display/BlockingLayerWithHoles';
import { getHiddenDirection } from '../display/visibility';
import { getChaptersProgress, getCurrentChapterProgress } from './chapters';
import { getTutorialElementSelector, isTutorialTriggerFulfilled } from './elementReferences';
import { checkInAppTutorialFormat, type InAppTutorialFlowStep } from './InAppTutorial';
import { interpolateTutorialText } from './tutorialTexts';

it('says what is wrong with a file', () => {
  // Each case below spreads this smallest accepted lesson and spoils some of its keys.
  const valid = { id: 'a', flow: [], editorSwitches: {}, endDialog: { content: [] }, availableLocales: [] };
  expect(checkInAppTutorialFormat(valid)).toEqual([]);
  // An empty id counts as missing, just like an undefined list.
  expect(checkInAppTutorialFormat({ ...valid, id: '', availableLocales: undefined })).toEqual([
    'Top level key id missing in file.',
    'Top level key availableLocales missing in file.',
  ]);
  // A switch without an editor is reported twice, while the two empty steps pass and only set the
  // index 2 in the message.
  expect(
    checkInAppTutorialFormat({
      ...valid,
      editorSwitches: { intro: { editor: 'Scenes' }, end: {} },
      flow: [{}, {}, { tooltip: {}, foo: 1, bar: 2 }],
    }),
  ).toEqual([
    'Editor switch intro with identifier Scenes unknown.',
    "Editor switch end doesn't have editor key.",
    'Editor switch end with identifier undefined unknown.',
    'Flow step with id unknown at index 2 has unknown key(s) foo,bar)',
  ]);
  expect(checkInAppTutorialFormat('no lesson')).toHaveLength(5);
});

it('measures each chapter', () => {
  // Checkpoints at 2 and 5 split nine steps into the chapters 0–2, 3–5 and 6–8.
  const flow = Array.from(
    { length: 9 },
    (_, index): InAppTutorialFlowStep => ({ isCheckpoint: [2, 5].includes(index) }),
  );
  // Step 4 is past the first chapter, halfway from 3 to 5, and before 6.
  expect(getChaptersProgress(flow, 4)).toEqual([100, 50, 0]);
  expect(getCurrentChapterProgress(flow, 4)).toBe(50);
  // With a checkpoint as the last step, the ends are 2, 5 and 5, so the third chapter runs from 6
  // to 5. It jumps from 0 to 100 at step 5, because the end is compared before the start.
  const endsWithCheckpoint = flow.slice(0, 6);
  expect(getChaptersProgress(endsWithCheckpoint, 4)).toEqual([100, 50, 0]);
  expect(getChaptersProgress(endsWithCheckpoint, 5)).toEqual([100, 100, 100]);
});

// An unknown scene key widens a tab selector to any scene, but an unknown object gives a selector
// that matches nothing.
it.each([
  ['#toolbar-preview-button', '#toolbar-preview-button'],
  ['editorTab:level:Scene', 'button[id^="tab"][data-type="layout"][data-scene="Level \\"1\\""]'],
  ['editorTab:unknown:EventsSheet', 'button[id^="tab"][data-type="layout-events"]'],
  ['editorTab::Home', 'button#tab-start-page-button'],
  ['objectInObjectsList:unknown', '#scene-editor[data-active] #objects-list :not(*)'],
])('finds %s', (reference, selector) => {
  expect(getTutorialElementSelector(reference, { level: 'Level "1"' })).toBe(selector);
});

it('knows when a step is done', () => {
  const editor = {
    hasElement: (reference: string) => reference === '#there',
    shownEditors: [{ editor: 'EventsSheet' as const, sceneName: 'Level' }],
  };
  const isDone = (trigger: Parameters<typeof isTutorialTriggerFulfilled>[0]) =>
    isTutorialTriggerFulfilled(trigger, { level: 'Level', menu: 'Menu' }, editor);
  expect(isDone({ presenceOfElement: '#there' })).toBe(true);
  expect(isDone({ presenceOfElement: '#gone', absenceOfElement: '#gone' })).toBe(true);
  expect(isDone({ absenceOfElement: '#there' })).toBe(false);
  expect(isDone({ editorIsActive: 'level:EventsSheet' })).toBe(true);
  expect(isDone({ editorIsActive: ':EventsSheet' })).toBe(true);
  expect(isDone({ editorIsActive: 'menu:EventsSheet' })).toBe(false);
  // Unlike the empty key above, an unknown one looks up undefined, which differs from the shown
  // scene's name.
  expect(isDone({ editorIsActive: 'unknown:EventsSheet' })).toBe(false);
  expect(() => isDone({ editorIsActive: 'level' })).toThrow('missing a ":"');
});

it('puts the names of the project into texts', () => {
  // Without a project there is nothing to count, so that placeholder stays as it is, like the
  // unknown key.
  const text = { messageByLocale: { en: 'Put $(hero) into $(unknown): $(instancesCount:hero).' } };
  expect(interpolateTutorialText(text, { hero: 'Anna' }, null)).toBe(
    'Put Anna into $(unknown): $(instancesCount:hero).',
  );
  expect(interpolateTutorialText({ messageDescriptor: 'Open {scene}' }, { scene: 'Level' }, null)).toBe(
    'Open Level',
  );
});

it('cuts holes into the layer that blocks the window', () => {
  const holes = [
    { left: 10, top: 20, width: 100, height: 50 },
    { left: 300, top: 40, width: 80, height: 30 },
  ];
  // After the four corners, each hole is a detour from the left edge: 10 + 100 gives the right
  // side 110px, 20 + 50 the bottom 70px.
  expect(getClipPath(holes)).toBe(
    'polygon(0% 0%, 100% 0%, 100% 100%, 0% 100%, 0% 20px, 10px 20px, 10px 70px, 110px 70px, 110px 20px, 0% 20px, 0% 40px, 300px 40px, 300px 70px, 380px 70px, 380px 40px, 0% 40px)',
  );
});

it.each([
  [[110, 120], null],
  [[95, 130], null],
  [[40, 60], 'top'],
  [[190, 230], 'bottom'],
  // Larger than its container.
  [[0, 900], null],
] as const)('an element from %j is hidden to the %s', ([top, bottom], direction) => {
  const container = { top: 100, bottom: 200, left: 0, right: 300 };
  // Horizontally inside the container, so that only top and bottom decide.
  const width = { left: 0, right: 100 };
  expect(getHiddenDirection({ top, bottom, ...width }, container)).toBe(direction);
});
