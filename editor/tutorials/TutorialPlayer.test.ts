/*
 * Plays short lessons against a fake page, a fake project and a fake clock. The player sees these
 * through the callbacks passed in `play`, so a test changes the world by setting entries of `page`
 * or reassigning `shownEditors` and `project`, and then calls `wait` to let the player notice. The
 * results are read from the player's store.
 */
import type { Layout } from '@core/library';
import { beforeEach, expect, it, vi } from 'vitest';
import type { ShownEditor } from './model/elementReferences';
import type { InAppTutorial, InAppTutorialFlowStep } from './model/InAppTutorial';
import { checkIntervalMs, TutorialPlayer } from './TutorialPlayer';
import { publishStateForTests } from './testMode';

/** The elements of the page by their reference, with their values. */
const page = new Map<string, string | boolean>();
/**
 * Both variables are read through functions at each call, so reassigning them reaches a player
 * that already exists.
 */
let shownEditors: ShownEditor[];
let project: { layouts: object[] };

/**
 * `stepIndex` is where the lesson starts, and `more` overrides parts of the tutorial, such as the
 * editors that its steps expect.
 */
function play(flow: InAppTutorialFlowStep[], stepIndex = 0, more: Partial<InAppTutorial> = {}) {
  const tutorial = { id: 'lesson', flow, editorSwitches: {}, endDialog: { content: [] }, ...more };
  const player = new TutorialPlayer(
    tutorial,
    { stepIndex, projectData: { level: 'Level' } },
    {
      getProject: () => project as never,
      getShownEditors: () => shownEditors,
      findTarget(reference) {
        // Behaves like a page query that is given a malformed selector.
        if (reference === '#(') throw new Error('Not a selector');
        // The reference itself serves as the element, which lets `readValue` look up its value in
        // the same map.
        return page.has(reference) ? { element: reference as never } : null;
      },
      readValue: (element) => page.get(element as never)!,
    },
  );
  return player;
}

/**
 * Moves the clock and checks once per interval, as the interval in the orchestrator would. A time
 * that isn't a multiple of the interval is rounded up.
 */
function wait(player: TutorialPlayer, ms: number): void {
  for (let time = 0; time < ms; time += checkIntervalMs) {
    vi.advanceTimersByTime(checkIntervalMs);
    player.check();
  }
}
const getStep = (player: TutorialPlayer) => player.store.getState().stepIndex;
/**
 * Has just the methods needed to read a scene's name and list its objects.
 */
const makeScene = (name: string, ...objects: string[]) => ({
  getName: () => name,
  getObjects: () => ({
    getObjectsCount: () => objects.length,
    getObjectAt: (index: number) => ({ getName: () => objects[index] }),
  }),
});

beforeEach(() => {
  vi.useFakeTimers();
  page.clear();
  shownEditors = [{ editor: 'Home' }, { editor: 'Scene', sceneName: 'Level' }];
  project = { layouts: [makeScene('Level', 'Hero')] };
});

it('follows a user who is ahead, and passes over what is done', () => {
  const presence = (id: string, more: InAppTutorialFlowStep = {}) => ({
    nextStepTrigger: { presenceOfElement: id },
    ...more,
  });
  const player = play([
    presence('#a', { skippable: true }),
    presence('#b', { skippable: true }),
    presence('#c'),
    { deprecated: true },
    presence('#d', { skippable: true }),
    {},
  ]);
  page.set('#b', '');
  wait(player, 250);
  // "#a" never appeared, but its step is skippable, so the presence of "#b" carries the player
  // past both, to step 2.
  expect(getStep(player)).toBe(2);
  page.set('#c', '').set('#d', '');
  wait(player, 250);
  // "#c" completes step 2, the deprecated step is passed over, and "#d" is already there, which
  // leads to step 5. That step has no trigger, so the player stays on it.
  expect(getStep(player)).toBe(5);

  // Starts at step 1 and is moved on by hand. The elements of the last two steps are already
  // present, so the lesson runs to its end with a progress of 100.
  const ending = play([{}, {}, presence('#c', { skippable: true }), presence('#d', { skippable: true })], 1);
  ending.goToNextStep({ gathers: false });
  wait(ending, 250);
  expect([ending.store.getState().isFinished, ending.getProgress().progress]).toEqual([true, [100]]);
});

it('compares a field with the first value that it had', () => {
  const elementToHighlightId = '#name';
  const player = play([
    { elementToHighlightId, nextStepTrigger: { valueHasChanged: true } },
    { elementToHighlightId, nextStepTrigger: { valueEquals: 'My game' } },
    {},
  ]);
  // The field doesn't exist yet, so there is no first value to compare with.
  wait(player, 500);
  // "Player" is what the field holds when it appears. It becomes the first value and doesn't count
  // as a change, however long it stays.
  page.set('#name', 'Player');
  wait(player, 3000);
  expect(getStep(player)).toBe(0);
  page.set('#name', 'Hero');
  wait(player, 1000);
  expect(getStep(player)).toBe(1);
  // Leading and repeated spaces don't keep the value from matching "My game".
  page.set('#name', ' My  game');
  wait(player, 1250);
  expect(getStep(player)).toBe(2);
});

it('goes back when its element is gone, but says what to do when there is nowhere to go back to', () => {
  const open = { elementToHighlightId: '#button', nextStepTrigger: { presenceOfElement: '#field' } };
  const player = play([open, { elementToHighlightId: '#field', isOnClosableDialog: true }]);
  page.set('#button', '').set('#field', '');
  wait(player, 250);
  expect(getStep(player)).toBe(1);
  // Step 1 loses its element while that of step 0 is still there, so the player returns to step 0.
  page.delete('#field');
  wait(player, 1500);
  expect(getStep(player)).toBe(0);
  // No step comes before the first one, so the missing target is reported and the step stays.
  page.delete('#button');
  wait(player, 1500);
  expect(player.store.getState()).toMatchObject({ stepIndex: 0, isTargetMissing: true });
});

it('notices that the user has left, and records names for later steps', () => {
  const flow = [
    {
      id: 'create',
      nextStepTrigger: { objectAddedInLayout: true as const },
      mapProjectData: { coin: 'sceneLastObjectName:level', scene: 'projectLastSceneName' },
    },
    {},
  ];
  // "level" is a key of the project data, not a scene name: it resolves to "Level" now and to
  // "Cave" after the rename below.
  const player = play(flow, 0, { editorSwitches: { create: { editor: 'Scene', scene: 'level' } } });
  shownEditors = [{ editor: 'EventsSheet', sceneName: 'Level' }];
  wait(player, 500);
  // Half a second in another editor isn't reported yet, so a brief switch doesn't disturb the
  // user.
  expect(player.store.getState().leftEditor).toBeNull();
  wait(player, 1000);
  expect(player.store.getState().leftEditor).toEqual({ editor: 'Scene', sceneName: 'Level' });

  // Without this, the lesson would go on expecting a scene called "Level", which no longer exists.
  player.changeData('Level', 'Cave');
  project.layouts = [makeScene('Cave', 'Hero'), makeScene('Menu')];
  shownEditors = [{ editor: 'Scene', sceneName: 'Cave' }];
  wait(player, 250);
  // Being back in the expected editor clears the notice. "Hero" was there from the start, so it
  // doesn't count as an added object.
  expect(player.store.getState()).toMatchObject({ leftEditor: null, stepIndex: 0 });
  // The second object fires the trigger. "Coin" is then the last object of the scene behind
  // "level", and "Menu" the last scene, and both are recorded under the names in `mapProjectData`.
  project.layouts = [makeScene('Cave', 'Hero', 'Coin'), makeScene('Menu')];
  wait(player, 250);
  expect(player.store.getState()).toMatchObject({
    stepIndex: 1,
    projectData: { level: 'Cave', coin: 'Coin', scene: 'Menu' },
  });

  const [cave, menu] = project.layouts as Layout[];
  // The recorded "Coin" belongs to "Cave", so an object of the same name in "Menu" must not change
  // it.
  player.followObject(menu, { oldName: 'Coin', newName: 'Button', global: false });
  player.followObject(cave, { oldName: 'Coin', newName: 'Gem', global: false });
  // "Menu" is recorded as the name of a scene, so renaming an object that happens to share it has
  // no effect.
  player.followObject(cave, { oldName: 'Menu', newName: 'Frame', global: false });
  expect(player.store.getState().projectData).toEqual({ level: 'Cave', coin: 'Gem', scene: 'Menu' });
});

// The second case has one step but starts at index 4, as saved progress can after steps were
// removed. Both are finished on creation, before any check.
it.each([
  ['an empty lesson', [], 0],
  ['a lesson that got shorter', [{}], 4],
])('ends %s', (_, flow, stepIndex) => {
  expect(play(flow, stepIndex).store.getState().isFinished).toBe(true);
});

it('shows a step whose element can not even be looked for', () => {
  // Keeps the expected error out of the test output and counts it.
  const log = vi.spyOn(console, 'error').mockReturnValue();
  const player = play([{ elementToHighlightId: '#(' }]);
  wait(player, 2000);
  expect(player.store.getState().isTargetMissing).toBe(true);
  // The lookup fails again at later checks, but the error is logged a single time.
  expect(log).toHaveBeenCalledTimes(1);
  log.mockRestore();
});

it('tells in the page where a lesson is, if the address asks for it', () => {
  const nextStepTrigger = { presenceOfElement: '#scene-editor' };
  const player = play([{ id: 'tab', elementToHighlightId: 'editorTab:level:Scene', nextStepTrigger }], 0, {
    editorSwitches: { tab: { editor: 'Scene', scene: 'level' } },
  });
  vi.stubGlobal('window', { location: { search: '' } });
  publishStateForTests(player);
  // Without the parameter in the address, nothing is put on the global object.
  expect(globalThis.inAppTutorialTestModeState).toBeUndefined();
  vi.stubGlobal('window', { location: { search: '?in-app-tutorial-test-mode' } });
  publishStateForTests(player);
  // The stub goes before the assertion, so a failure there doesn't leave it behind.
  vi.unstubAllGlobals();
  // References are published resolved: "level" has become "Level", and the tab reference is a
  // selector that a test can use directly.
  expect(globalThis.inAppTutorialTestModeState).toEqual({
    tutorialId: 'lesson',
    stepIndex: 0,
    stepCount: 1,
    elementToHighlightId: 'button[id^="tab"][data-type="layout"][data-scene="Level"]',
    nextStepTrigger,
    isOnClosableDialog: false,
    projectData: { level: 'Level' },
    expectedEditor: { editor: 'Scene', scene: 'Level' },
    wrongEditorInfoOpen: false,
    displayEndDialog: false,
  });
});
