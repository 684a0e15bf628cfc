import { EffectList } from './effects/EffectList';
import { Forces } from './objects/Forces';
import { SpriteAnimator } from './objects/sprite/SpriteAnimator';
import { ManualTask, PreloadTask, TaskGroup, WaitTask } from './scene/AsyncTask';
import { OnceTriggers } from './scene/OnceTriggers';
import { TimeManager } from './scene/TimeManager';
import { Timer, Timers } from './scene/Timer';

/**
 * A saved game holds the fields of scenes, layers, objects, behaviors and the classes registered here. A field is saved
 * when it consists of plain data, maps, sets, variables, objects, behaviors and registered classes. Other fields,
 * `#private` ones and those that a class lists in its static `notSaved` keep the value that a new instance has.
 *
 * Players of online games tell each other the same fields. One that starts empty needs its type in `instanceState.ts`:
 * otherwise the others take no value for it.
 *
 * What is read can come from other players, and name any object or behavior. Where that would break a class, its static
 * `kinds` has a check for the field, which everything that the field refers to must pass.
 *
 * A field can hold settings, most of which stay as the game declares them. The static `changeable` then lists the others
 * by the name of the field: only those are taken from other players.
 */
export interface Saved {
  /** For state that isn't in fields, such as that of a library. Returns plain data. */
  getSaveState?(): unknown;
  /** Called once the fields of all objects are back, with what `getSaveState` returned. */
  onRestored?(state: never): void;
  /**
   * For what a scene knows of its objects. Called before a load replaces some of them and this state. What it returns is
   * called once all is back, and adds what concerns the other objects.
   */
  keepUnsaved?(): () => void;
  /**
   * Plain data that stays the same while only time goes by. That happens on the computers of all players: in online games,
   * they are told of the fields at once only when this changes.
   */
  getTimelessState?(): unknown;
}

export type Kinds = Readonly<Record<string, (value: unknown) => boolean>>;
export type Changeable = Readonly<Record<string, readonly string[]>>;

interface SavedClass {
  prototype: object;
  /**
   * An instance whose lists have one item. In online games, one that isn't there yet is only taken from other players
   * when it is like this. An empty text as the name of a member stands for any.
   */
  makeExample?(): object;
}

export const savedClasses = new Map<string, SavedClass>();

/** The names are stored in saves. */
export function registerSavedClasses(classes: Record<string, SavedClass>): void {
  for (const [name, saved] of Object.entries(classes)) savedClasses.set(name, saved);
}

registerSavedClasses({
  EffectList,
  Forces,
  ManualTask,
  OnceTriggers,
  PreloadTask,
  SpriteAnimator,
  TaskGroup,
  TimeManager,
  Timer,
  Timers,
  WaitTask,
});
