/** The instruction that each rule of the walkthrough lacks next. */
import { t } from '@foundation/i18n';
import type { CopyChip } from './GuideStep';
import type { WalkthroughProgress } from './walkthroughProgress';

/**
 * One instruction to add, with a text for each moment on the way there. guideThrough picks the
 * text by what is open: the event sheet, the search for an instruction, or its parameters.
 */
export interface GuideInstructionSpec {
  kind: 'condition' | 'action';
  /** Given while the instruction needs a new event first. */
  newEventCallout?: string;
  /**
   * Shown on the events tab once an event is there to receive the instruction.
   */
  buttonCallout: string;
  /**
   * Serves three ends: it is compared with what the user typed, looked up as the text of a result
   * row, and offered for filling the search field. It must therefore read like the instruction's
   * name in the editor.
   */
  searchKeyword: string;
  /** Among the instructions of an object, if it differs there. */
  objectSearchKeyword?: string;
  /**
   * Shown while the parameters are open, together with the chips.
   */
  paramsCallout: string;
  copyChips?: readonly CopyChip[];
}

/**
 * The value is copied exactly, so quotes that belong to an expression must be part of it:
 * '"Spawn"' copies the name with its quotes.
 */
const copy = (...values: string[]): CopyChip[] =>
  values.map((value) => ({ label: t('Copy {value}', { value }), value }));

/**
 * Checks what is missing in the order in which it should be added, and returns the first gap. It
 * returns a spec even when the rule is complete, because a step is built for each stage whatever
 * the progress.
 */
export function getStartSpec(progress: WalkthroughProgress): GuideInstructionSpec {
  // If the last event is still blank, there is no need for another one. Leaving newEventCallout
  // undefined makes guideThrough point at the condition button instead of the toolbar.
  if (!progress.startEventFound)
    return {
      kind: 'condition',
      newEventCallout: progress.lastEventEmpty
        ? undefined
        : t('Click Add a new event to initialize your wave timer and space music.'),
      buttonCallout: t('Click Add condition, then search "At the beginning of the scene".'),
      searchKeyword: t('At the beginning of the scene'),
      paramsCallout: t('This condition has no parameters — click OK.'),
    };
  if (!progress.startHasTimer)
    return {
      kind: 'action',
      buttonCallout: t(
        'Click Add action -> search "Start (or reset) a scene timer" -> set Timer\'s name to "Spawn".',
      ),
      searchKeyword: t('Start (or reset) a scene timer'),
      paramsCallout: t('Enter "Spawn" (with quotes) in Timer\'s name, then click OK.'),
      copyChips: copy('"Spawn"'),
    };
  // Reached whenever the timer is there, with or without music. The music may be skipped: the
  // stage also counts as done once another standard event follows.
  return {
    kind: 'action',
    buttonCallout: t('Click Add action -> search "Play a music file" -> pick space_theme.m4a.'),
    searchKeyword: t('Play a music file'),
    paramsCallout: t('Choose assets/music/space_theme.m4a, set Repeat = yes, Volume = 45, then click OK.'),
  };
}

/**
 * isChoosingAction tells that the open dialog is one for actions, which changes the advice below.
 */
export function getShootSpec(progress: WalkthroughProgress, isChoosingAction: boolean): GuideInstructionSpec {
  if (!progress.shootEventFound)
    return {
      kind: 'condition',
      newEventCallout: progress.lastEventEmpty
        ? undefined
        : t('Click Add a new event for firing lasers with Space.'),
      buttonCallout: t('Click Add condition -> search "Key pressed" -> pick Space.'),
      searchKeyword: t('Key pressed'),
      paramsCallout: t('Choose Space in Key to check, then click OK.'),
      copyChips: copy('Space'),
    };
  // "Trigger once" is optional, so the guide moves on to the laser if the trigger or the laser
  // exists, if the last event already has an action, or if the user is just choosing one. Without
  // that last case, someone who skips the trigger and opens the action dialog would be told to
  // cancel it.
  if (progress.shootHasOnce || progress.shootHasLaser || progress.lastEventHasAction || isChoosingAction)
    return {
      kind: 'action',
      buttonCallout: t(
        'Click Add action -> search "Create an object" -> Laser at X: PlayerShip.X(), Y: PlayerShip.Y() - 40.',
      ),
      searchKeyword: t('Create an object'),
      paramsCallout: t('Set Object = Laser, X = PlayerShip.X(), Y = PlayerShip.Y() - 40, then click OK.'),
      copyChips: copy('PlayerShip.X()', 'PlayerShip.Y() - 40'),
    };
  return {
    kind: 'condition',
    buttonCallout: t(
      'Click Add condition -> search "Trigger once while true" (or click Add action -> Create Laser).',
    ),
    searchKeyword: t('Trigger once while true'),
    paramsCallout: t('No parameters needed — click OK.'),
  };
}

/**
 * Goes from the timer condition to the reset, then to the creation. A timer that isn't reset stays
 * above 0.8, and the condition would go on being true.
 */
export function getSpawnSpec(progress: WalkthroughProgress): GuideInstructionSpec {
  if (!progress.spawnEventFound)
    return {
      kind: 'condition',
      newEventCallout: progress.lastEventEmpty
        ? undefined
        : t('Click Add a new event to spawn asteroids and UFO waves.'),
      buttonCallout: t('Click Add condition -> search "Value of a scene timer" -> "Spawn" > 0.8.'),
      searchKeyword: t('Value of a scene timer'),
      paramsCallout: t(
        'Set Timer\'s name = "Spawn" (with quotes), Sign = > (greater than), Time = 0.8, then click OK.',
      ),
      copyChips: copy('"Spawn"', '0.8'),
    };
  if (!progress.spawnHasReset)
    return {
      kind: 'action',
      buttonCallout: t('Click Add action -> search "Start (or reset) a scene timer" -> "Spawn".'),
      searchKeyword: t('Start (or reset) a scene timer'),
      paramsCallout: t(
        'Enter "Spawn" (with quotes) in Timer\'s name so the spawn loop repeats, then click OK.',
      ),
      copyChips: copy('"Spawn"'),
    };
  // X from 60 to 1220 keeps 60 pixels from either side of the 1280 wide frame, and Y = -60 starts
  // above its top edge.
  return {
    kind: 'action',
    buttonCallout: t(
      'Click Add action -> search "Create an object" -> Meteor at X: RandomInRange(60, 1220), Y: -60.',
    ),
    searchKeyword: t('Create an object'),
    paramsCallout: t(
      'Set Object = Meteor (or EnemyUFO), X = RandomInRange(60, 1220), Y = -60, then click OK.',
    ),
    copyChips: copy('RandomInRange(60, 1220)', '-60'),
  };
}

/**
 * The explosion is asked for before the deletion, as it takes its position from Meteor.
 */
export function getHitSpec(progress: WalkthroughProgress): GuideInstructionSpec {
  // A collision counts only if its event also names Laser, so a rule for other objects leaves the
  // guide at this point.
  if (!progress.hitEventFound)
    return {
      kind: 'condition',
      newEventCallout: progress.lastEventEmpty
        ? undefined
        : t('Click Add a new event for laser hits, explosions and score.'),
      buttonCallout: t('Click Add condition -> search "Collision" -> Laser & Meteor.'),
      searchKeyword: t('Collision'),
      paramsCallout: t('Set Object 1 = Laser and Object 2 = Meteor, then click OK.'),
    };
  if (!progress.hitHasExplosion)
    return {
      kind: 'action',
      buttonCallout: t(
        'Click Add action -> search "Create an object" -> Explosion at Meteor.X(), Meteor.Y().',
      ),
      searchKeyword: t('Create an object'),
      paramsCallout: t('Set Object = Explosion, X = Meteor.X(), Y = Meteor.Y(), then click OK.'),
      copyChips: copy('Meteor.X()', 'Meteor.Y()'),
    };
  // One Delete action in the rule is enough to move on; which object it deletes isn't looked at.
  if (!progress.hitHasDelete)
    return {
      kind: 'action',
      buttonCallout: t('Click Add action -> search "Delete the object" -> pick Meteor.'),
      searchKeyword: t('Delete the object'),
      paramsCallout: t('Choose Meteor (and repeat for Laser if desired), then click OK.'),
    };
  if (!progress.hitHasScoreVar)
    return {
      kind: 'action',
      buttonCallout: t('Click Add action -> search "Change variable value" -> Score + 10.'),
      searchKeyword: t('Change variable value'),
      paramsCallout: t('Set Variable = Score, Sign = + (add), Value = 10, then click OK.'),
      copyChips: copy('10'),
    };
  // Among an object's own instructions the row is called by the shorter objectSearchKeyword, so
  // the two lists are searched with different words. The chip has a label of its own because the
  // formula is too long to repeat in one.
  return {
    kind: 'action',
    buttonCallout: t(
      'Click Add action -> search "Change the text" (or ScoreText -> Text) = "SCORE: " + ToString(Score).',
    ),
    searchKeyword: t('Change the text'),
    objectSearchKeyword: t('Text'),
    paramsCallout: t(
      'Set Object = ScoreText, Sign = = (set to), Text = "SCORE: " + ToString(Score), then click OK.',
    ),
    copyChips: [{ label: t('Copy score formula'), value: '"SCORE: " + ToString(Score)' }],
  };
}
