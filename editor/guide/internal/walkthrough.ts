/** The seven stages in which a space shooter is built from the blank 2D template. */
import { t } from '@foundation/i18n';
import type { GuideDialogState } from './dialogState';
import { type GuideStep, sceneEventsTab } from './GuideStep';
import {
  type GuideInstructionSpec,
  getHitSpec,
  getShootSpec,
  getSpawnSpec,
  getStartSpec,
} from './instructionSpecs';
import type { WalkthroughProgress } from './walkthroughProgress';

/**
 * The part of a step that changes with progress and dialog; the stage adds its id and title.
 */
type Highlight = Omit<GuideStep, 'id' | 'title'>;

/**
 * Exact, so that an object whose name merely contains the text isn't picked. If the row can't be
 * shown, the whole list is highlighted.
 */
const inObjectsList = (text: string) => [{ within: '#objects-list', text, exact: true }, '#objects-list'];
const previewAction = () => ({ id: 'preview', label: t('Preview') }) as const;
const openEvents = (calloutText: string): Highlight => ({
  calloutText,
  targetQueries: [sceneEventsTab],
  action: { id: 'events', label: t('Open Events') },
});

/**
 * Asks for one object at a time, the background first. With both placed, the stage counts as done
 * and its step turns into an invitation to a first preview, under another title.
 */
function getSetupStage({ hasStarfield, hasPlayerShip }: WalkthroughProgress): Omit<GuideStep, 'id'> {
  const title = t('Place Starfield & PlayerShip');
  if (!hasStarfield)
    return {
      title,
      calloutText: t('Drag Starfield onto the dark 1280x720 frame and stretch it to fill the sky.'),
      targetQueries: inObjectsList('Starfield'),
    };
  if (!hasPlayerShip)
    return {
      title,
      calloutText: t('Drag PlayerShip near the bottom-center of the frame (it flies automatically!).'),
      targetQueries: inObjectsList('PlayerShip'),
    };
  return {
    title: t('Test your starfighter'),
    calloutText: t('Click Preview to fly with Arrow keys — or drag ScoreText onto the canvas next.'),
    targetQueries: ['#toolbar-preview-button'],
    action: previewAction(),
  };
}

function getHudStage(progress: WalkthroughProgress): Omit<GuideStep, 'id'> {
  if (!progress.hasScoreText)
    return {
      title: t('Add Score & Shield HUD'),
      calloutText: t('Drag ScoreText and ShieldText onto the top-left corner of the frame.'),
      targetQueries: inObjectsList('ScoreText'),
    };
  // The step keeps asking until both layers are set, but progress counts the stage as done with
  // scoreOnHud alone. The Background layer is thus advice and doesn't hold anyone back.
  if (!progress.scoreOnHud || !progress.starfieldOnBackground)
    return {
      title: t('Set HUD & Background Layers'),
      calloutText: t('Select ScoreText/ShieldText and set Layer to HUD; set Starfield Layer to Background.'),
      targetQueries: [
        '#instance-properties-editor #Layer',
        '#scene-properties-editor',
        '#instances-editor-canvas',
      ],
    };
  return {
    title: t('Switch to Events'),
    ...openEvents(t('Open Level 1 (Events) to wire shooting, enemy waves & scoring.')),
  };
}

/**
 * Either text may contain the other: "coll" matches "Collision", and so does "collision laser".
 * Fewer than three characters match nothing, so the guide doesn't send the user to the results
 * after one keystroke.
 */
function fuzzyTextMatch(query: string, keyword: string): boolean {
  const [typed, wanted] = [query.toLowerCase(), keyword.toLowerCase()];
  return typed.length >= 3 && (wanted.includes(typed) || typed.includes(wanted));
}

/**
 * The wanted row comes first in both cases, since it may be in view without any filter. The offer
 * to fill the field goes away once the typed text fits.
 */
function guideToObjectInstruction(keyword: string, searchQuery: string): Highlight {
  const list = '#object-instruction-selector';
  const row = { within: list, text: keyword };
  return fuzzyTextMatch(searchQuery, keyword)
    ? { calloutText: t('Click "{keyword}" in the middle list.', { keyword }), targetQueries: [row, list] }
    : {
        calloutText: t('Pick "{keyword}" in the middle list (or click below to filter).', { keyword }),
        targetQueries: [row, `${list} input`, list],
        searchFillValue: keyword,
      };
}

/**
 * The order of the checks matters: a dialog of the wrong kind comes first, because no search in it
 * can help; then the word "spawn"; then whether the typed text fits the keyword.
 */
function guideToInstruction(
  { kind, searchKeyword }: GuideInstructionSpec,
  { dialogKind, searchQuery }: GuideDialogState,
): Highlight {
  const list = '#instruction-or-object-selector';
  // Highlights the search field and offers to fill it, by default with the keyword of the wanted
  // instruction.
  const search = (calloutText: string, searchFillValue = searchKeyword) => ({
    calloutText,
    targetQueries: ['#search-bar', list],
    searchFillValue,
  });
  // An unknown kind passes, so the user isn't told to cancel on a mere guess.
  if (dialogKind !== 'none' && dialogKind !== kind)
    return {
      calloutText: t('You opened {opened}. Click Cancel, then click {addButton} for "{searchKeyword}".', {
        opened: dialogKind === 'condition' ? t('Conditions') : t('Actions'),
        addButton: kind === 'condition' ? t('+ Add condition') : t('+ Add action'),
        searchKeyword,
      }),
      targetQueries: [{ within: '#instruction-editor-dialog', text: t('Cancel'), exact: true }, list],
    };
  // "Spawn" is the name of the timer and not of an instruction. With "Value of a scene timer"
  // wanted, typing it brings the hint that the name belongs on the next screen.
  if (/spawn/i.test(searchQuery))
    return /timer/i.test(searchKeyword)
      ? search(
          t('"Spawn" is the timer name on the next screen — search "{searchKeyword}" here first:', {
            searchKeyword,
          }),
        )
      : search(
          t('Kelvaro calls spawning "Create an object" — click below to search it:'),
          t('Create an object'),
        );
  if (!fuzzyTextMatch(searchQuery, searchKeyword))
    return search(t('Type "{searchKeyword}" in search (or click below to fill it):', { searchKeyword }));
  return {
    calloutText: t('Click "{searchKeyword}" in the results below.', { searchKeyword }),
    targetQueries: [{ within: list, text: searchKeyword }, list, '#search-bar'],
  };
}

/**
 * Turns a spec into the one thing to do now. An open dialog decides before anything else, then
 * whether the events tab is active, then whether a new event is needed, and last the button that
 * adds the instruction.
 */
function guideThrough(
  spec: GuideInstructionSpec,
  dialog: GuideDialogState,
  isEventsTabActive: boolean,
): Highlight {
  // The cases all return, and 'none' has no case, so the code after the switch runs only when no
  // dialog is open.
  switch (dialog.uiPhase) {
    case 'object-editor':
      return {
        calloutText: t('Adjust properties or Behaviors, then click Apply.'),
        targetQueries: ['#apply-button'],
      };
    case 'instruction-params':
      return {
        calloutText: spec.paramsCallout,
        targetQueries: ['#ok-button', '#instruction-parameters-container'],
        copyChips: spec.copyChips,
      };
    // This list belongs to one object and may name the instruction differently, hence the separate
    // keyword.
    case 'object-instruction-select':
      return guideToObjectInstruction(spec.objectSearchKeyword ?? spec.searchKeyword, dialog.searchQuery);
    case 'instruction-select':
      return guideToInstruction(spec, dialog);
  }
  if (!isEventsTabActive) return openEvents(t('Open the Level 1 (Events) tab to add this rule.'));
  const addEvent = '#toolbar-add-event-button';
  // Must come before the button below: without a new event, the last button on the page would
  // belong to the previous rule.
  if (spec.newEventCallout) return { calloutText: spec.newEventCallout, targetQueries: [addEvent] };
  // The rule that is being written is the last one.
  const selector = `#add-${spec.kind}-button-empty, #add-${spec.kind}-button`;
  // The selector covers the button of an empty list and that of a filled one. If neither is on the
  // screen, the toolbar button is highlighted.
  return { calloutText: spec.buttonCallout, targetQueries: [{ selector, preferLast: true }, addEvent] };
}

/**
 * Builds all seven steps on each call. The order matches the stages in readProgress, from which
 * activeStageIndex is counted, so a stage added, removed or moved here must be changed there as
 * well.
 */
export function getWalkthroughSteps(
  progress: WalkthroughProgress,
  dialog: GuideDialogState,
  isEventsTabActive: boolean,
): GuideStep[] {
  // While a dialog is open, the four rules all describe that dialog, each with its own instruction
  // in mind.
  const rule = (id: string, title: string, spec: GuideInstructionSpec) => ({
    id,
    title,
    ...guideThrough(spec, dialog, isEventsTabActive),
  });
  const ending: Highlight =
    dialog.uiPhase === 'object-editor'
      ? { calloutText: t('Click Apply when done customizing your object.'), targetQueries: ['#apply-button'] }
      : {
          calloutText: t('Press Preview to play your space shooter or Share to publish.'),
          targetQueries: ['#toolbar-preview-button', '#toolbar-publish-button'],
          action: previewAction(),
        };
  return [
    { id: 'stage-setup', ...getSetupStage(progress) },
    { id: 'hud-setup', ...getHudStage(progress) },
    rule('start-timer-music', t('Wave Timer & Music'), getStartSpec(progress)),
    rule('shoot-lasers', t('Fire Cyan Lasers'), getShootSpec(progress, dialog.dialogKind === 'action')),
    rule('spawn-waves', t('Spawn Meteors & UFOs'), getSpawnSpec(progress)),
    rule('explosions-score', t('Explosions, Score & Shield'), getHitSpec(progress)),
    { id: 'play-publish', title: t('Playtest & Publish'), ...ending },
  ];
}
