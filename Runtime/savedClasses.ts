import { EffectList } from './effects/EffectList';
import { Forces } from './objects/Forces';
import { SpriteAnimator } from './objects/sprite/SpriteAnimator';
import { TaskGroup, WaitTask } from './scene/AsyncTask';
import { OnceTriggers } from './scene/OnceTriggers';
import { TimeManager } from './scene/TimeManager';
import { Timer, Timers } from './scene/Timer';

/**
 * A saved game holds the fields of scenes, layers, objects, behaviors and the classes registered here. A field is saved
 * when it consists of plain data, maps, sets, variables, objects, behaviors and registered classes. Other fields,
 * `#private` ones and those that a class lists in its static `notSaved` keep the value that a new instance has.
 */
export interface Saved {
  /** For state that isn't in fields, such as that of a library. Returns plain data. */
  getSaveState?(): unknown;
  /** Called once the fields of all objects are back, with what `getSaveState` returned. */
  onRestored?(state: never): void;
  /**
   * Plain data that stays the same while only time goes by. That happens on the computers of all players: in online games,
   * they are told of the fields at once only when this changes.
   */
  getTimelessState?(): unknown;
}

export const savedClasses = new Map<string, { prototype: object }>();

/** The names are stored in saves. */
export function registerSavedClasses(classes: Record<string, { prototype: object }>): void {
  for (const [name, saved] of Object.entries(classes)) savedClasses.set(name, saved);
}

registerSavedClasses({
  EffectList,
  Forces,
  OnceTriggers,
  SpriteAnimator,
  TaskGroup,
  TimeManager,
  Timer,
  Timers,
  WaitTask,
});
