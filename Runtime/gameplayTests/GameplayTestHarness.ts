import { keys } from '@core/tables/keys';
import { type RuntimeObject, type RuntimeScene, Variable } from '../engine';
import { frameMs } from './FramePace';
import { readObjectState } from './readState';
import type { TestRun } from './TestRun';

/**
 * What always counts as true checks nothing: a function without its `()`, a promise without `await`, a variable in place
 * of its value, a list.
 */
function findMistake(value: unknown): string | null {
  if (typeof value === 'function') return 'A function';
  if (value instanceof Promise) return 'A promise';
  if (value instanceof Variable) return 'A variable';
  // The match of a regular expression is null where there is none.
  return Array.isArray(value) && !('index' in value) ? 'A list' : null;
}
/** Others may be missing, like the first of the instances that `getObjects` returns. */
function isTrue(value: unknown): boolean {
  const mistake = findMistake(value);
  if (mistake) throw new Error(`${mistake} always counts as true. Call or await it, or compare its value.`);
  return Boolean(value);
}

/**
 * What the script of a gameplay test plays the game with. Time only advances when the script steps it: 60 frames
 * are a second of the game. Random numbers are seeded.
 *
 *     harness.pressKey('Right');
 *     await harness.playUntil(() => harness.getVariable('Score').getAsNumber() > 0, 10);
 *     harness.assert(harness.getObjects('Coin').length === 2, 'The first coin is collected');
 */
export class GameplayTestHarness {
  constructor(private readonly run: TestRun) {}

  // --- Time

  /** Steps frames. If the game changes scenes, the new scene is loaded afterwards. */
  async playFrames(count = 1): Promise<void> {
    for (let frame = 0; frame < count; frame++) await this.run.playFrame();
  }
  /** Advances the game time. */
  async playSeconds(seconds: number): Promise<void> {
    await this.playFrames(Math.round((seconds * 1000) / frameMs));
  }
  /** Steps frames until the condition is true. Returns false when it isn't after so many seconds of the game. */
  async playUntil(condition: () => boolean, mostSeconds = 10): Promise<boolean> {
    for (let frame = 0; frame < (mostSeconds * 1000) / frameMs; frame++) {
      if (isTrue(condition())) return true;
      await this.run.playFrame();
    }
    return isTrue(condition());
  }

  // --- What the player does. Positions are on the screen of the game, from its top left.

  /** Holds a key down, by the name that it has in events: 'Left', 'Space', 'A'... */
  pressKey(name: string): void {
    const { keyCode, code } = this.findKey(name);
    const { input } = this.run.game;
    if (!input.isKeyPressed(name)) this.run.note(`The key ${name} goes down`);
    input.onKeyPressed(keyCode, code);
  }
  releaseKey(name: string): void {
    const { keyCode, code } = this.findKey(name);
    const { input } = this.run.game;
    if (input.isKeyPressed(name)) this.run.note(`The key ${name} goes up`);
    input.onKeyReleased(keyCode, code);
  }
  /** Holds a key down for a while. */
  async holdKey(name: string, seconds = frameMs / 1000): Promise<void> {
    this.pressKey(name);
    await this.playSeconds(seconds);
    this.releaseKey(name);
    await this.playFrames();
  }
  private findKey(name: string) {
    const key = keys.find((candidate) => candidate.name === name);
    if (!key) throw new Error(`There is no key "${name}".`);
    return key;
  }

  moveMouse(x: number, y: number): void {
    this.run.game.input.onMouseMove(x, y);
  }
  /** 0 is the left button, 1 the middle one, 2 the right one. */
  pressMouse(button = 0): void {
    const { input } = this.run.game;
    const position = `${Math.round(input.getCursorX())}, ${Math.round(input.getCursorY())}`;
    this.run.note(`The mouse button ${button} goes down at ${position}`);
    input.onMouseButtonPressed(button);
  }
  releaseMouse(button = 0): void {
    this.run.note(`The mouse button ${button} goes up`);
    this.run.game.input.onMouseButtonReleased(button);
  }
  async click(x: number, y: number): Promise<void> {
    this.moveMouse(x, y);
    this.pressMouse();
    await this.playFrames();
    this.releaseMouse();
    await this.playFrames();
  }
  /** Clicks the middle of an object, wherever the camera shows it. */
  async clickObject(object: RuntimeObject): Promise<void> {
    const layer = object.getRuntimeLayer();
    const { x, y } = layer.toScreen(object.getCenterXInScene(), object.getCenterYInScene());
    await this.click(x, y);
  }

  // --- What is in the game

  /** The scene that is played. */
  getScene(): RuntimeScene {
    const scene = this.run.game.getSceneStack().getCurrentScene();
    if (!scene) throw new Error('No scene is being played.');
    return scene;
  }
  getSceneName(): string {
    return this.getScene().getName();
  }
  /** Goes to another scene, as if the game had. */
  async goToScene(name: string): Promise<void> {
    this.run.game.getSceneStack().replace(name, true);
    await this.playFrames();
  }
  /** The living instances of an object, in the order of their creation. */
  getObjects(name: string): RuntimeObject[] {
    return this.getScene().getObjects(name);
  }
  /** The only instance of an object, or the first. */
  getObject(name: string): RuntimeObject {
    const [object] = this.getObjects(name);
    if (!object) throw new Error(`There is no instance of "${name}" on the scene.`);
    return object;
  }
  /** A variable of the scene, or of the game when the scene has none of that name. */
  getVariable(name: string): Variable {
    const scene = this.getScene().getVariables();
    return scene.has(name) ? scene.get(name) : this.run.game.getVariables().get(name);
  }
  /** All that conditions and expressions can tell about an object and its behaviors, by their names. */
  inspect(object: RuntimeObject): Record<string, unknown> {
    return readObjectState(object, this.run.request.stateInspectors ?? {});
  }

  // --- Assertions and output

  /** The test passes when all that is asserted is true. */
  assert(condition: boolean, message: string): void {
    this.run.assert(isTrue(condition), message);
  }
  /** Writes into the log of the run. Objects and variables are written with what they hold. */
  log(value: unknown): void {
    this.run.note(this.run.toText(value), 'text');
  }
  /** The result then has the final state of all objects and variables also if the test passes. */
  reportState(): void {
    this.run.isStateWanted = true;
  }
  /** Takes a screenshot of the game. */
  async takeScreenshot(label = ''): Promise<void> {
    await this.run.takeScreenshot(label);
  }
}
