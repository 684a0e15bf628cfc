import type { Platform } from '../metadata/Platform';
import { anchor } from './anchor';
import { asynchronous } from './asynchronous';
import { sounds } from './audio';
import { camera } from './camera';
import { capabilities } from './capabilities';
import { commonInstructions } from './commonInstructions';
import { declareExtension } from './declareExtension';
import { destroyOutside } from './destroyOutside';
import { draggable } from './draggable';
import { functions } from './functions';
import { keyboard } from './keyboard';
import { mathematics } from './mathematics';
import { mouse } from './mouse';
import { builtinObject } from './objects';
import { panelSprite } from './panelSprite';
import { particleEmitter } from './particleEmitter';
import { platformer } from './platformer';
import { scenes } from './scenes';
import { shapePainter } from './shapePainter';
import { sprite } from './sprite';
import { storage } from './storage';
import { textObject } from './text';
import { textEntry } from './textEntry';
import { texts } from './texts';
import { tiledSprite } from './tiledSprite';
import { time } from './time';
import { topDownMovement } from './topDownMovement';
import { variables } from './variables';
import { gameWindow } from './window';

/**
 * The built-in vocabulary: the objects, behaviors, instructions, expressions and events that every project has.
 * One file for each extension, declared through the interface that the modules in `Runtime/Extensions/` use too.
 *
 * Each instruction and expression names what implements it in the game runtime. The code generation and the runtime
 * meet in these rules:
 *
 * - Free instructions name a function by its full path, mostly `vnrt.evtTools.<topic>.<function>`. It gets one
 *   argument for each declared parameter, in their order, code-only ones included.
 * - Instructions of an object name a method of `vnrt.RuntimeObject` (or of the object's own class), those of a
 *   behavior a method of the runtime behavior. They get what follows the object, or the object and the behavior.
 *   So does a function that one of these names by its full path: it is called once for each instance.
 * - Actions with an operator name a setter and a getter; without a getter, it is named like the setter, with `get`
 *   for `set`. The getter gets all parameters but operator and value; the setter gets the new value in place of
 *   the two: `setZoom(scene, getZoom(scene, layer) * 2, layer)`. `True`, `False` and `Toggle` have no value.
 *   Conditions with a relational operator name the getter alone; the generated code compares. Only timers learn what they
 *   are compared with, and return by how much they have passed it.
 * - All other conditions return a boolean. The generated code negates it, unless the condition has the code-only
 *   parameter `conditionInverted`: then it gets that boolean and handles both cases.
 * - What names no function is up to the code generation: conditions that hold others, triggers, and comparisons of
 *   two expressions, which compare their first parameter.
 * - An action with an async function name alone is always waited for: it returns a `vnrt.AsyncTask`. With both
 *   names, the event says which one it wants.
 *
 * How values are passed, by the type of the parameter:
 *
 * - `number`, `expression`...: a number. `string` and all types whose value is text (`layer`, `color` as "R;G;B",
 *   `keyboardKey`, `sceneName`, resources by name...): a string. `yesorno`, `trueorfalse`: a boolean.
 * - `variable`, `scenevar`, `globalvar`, `objectvar`: the `vnrt.Variable` itself. `variableOrProperty` and
 *   `variableOrPropertyOrParameter` can stand for something else: then the generated code reads and writes it, or
 *   passes a new variable with its value.
 * - `objectList`: the picked instances, as `Map<string, vnrt.RuntimeObject[]>` from object name to list: one entry
 *   for an object, several for a group. A condition that picks removes the others from these arrays in place.
 * - `objectListOrEmptyIfJustDeclared`: the same, but empty when the event hasn't mentioned the object yet. Actions
 *   add the instances that they create. `objectListOrEmptyWithoutPicking`: likewise, and nothing is picked by it.
 * - `objectPtr`: the first picked instance, or `null`. `behavior`: the behavior's name on the object.
 * - Code-only: `currentScene` is the `vnrt.RuntimeScene`; `currentContainer` is the scene or the inside of a custom
 *   object, whose layers and coordinates the events use; `objectsContext` is where instances live and are created, the
 *   scene or a custom object; `eventsFunctionContext` is the context of the function being run, or `undefined`.
 */
export function declareVocabulary(platform: Platform): void {
  for (const declaration of vocabulary) platform.addNewExtension(declareExtension(declaration));
}

/** In the order in which editors list them. */
const vocabulary = [
  builtinObject,
  ...capabilities,
  sprite,
  textObject,
  tiledSprite,
  panelSprite,
  particleEmitter,
  shapePainter,
  textEntry,
  platformer,
  topDownMovement,
  anchor,
  draggable,
  destroyOutside,
  commonInstructions,
  variables,
  scenes,
  time,
  camera,
  keyboard,
  mouse,
  sounds,
  storage,
  gameWindow,
  mathematics,
  texts,
  functions,
  asynchronous,
];
