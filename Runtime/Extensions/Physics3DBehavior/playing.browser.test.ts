/*
 * Plays a small car game in a real browser, by pressing keys and then reading variables, objects
 * and messages of the page. Both tests use the one game that beforeAll opens, and each starts or
 * continues scenes in it.
 */
import { closeBrowser } from '@core/testing/openPage';
import { type PlayedGame, playProject } from '@core/testing/playProject';
import { findProjectDiagnosticErrors } from '@editor/project/events/diagnosticErrors';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { vn } from '../../testing/loadExtensions';
import { near } from '../../testing/near';
import { makeSmallCarGame } from '../../testing/smallCarGame';

globalThis.vn = vn;

let game: PlayedGame;
beforeAll(async () => {
  const project = makeSmallCarGame();
  game = await playProject(project);
  // A misspelled instruction would silently do nothing.
  expect(findProjectDiagnosticErrors(project)).toEqual([]);
});
// Also runs when the setup failed, and then there may be no game to close.
afterAll(async () => {
  await game?.close();
  await closeBrowser();
});

/**
 * The time is counted in frames of the game, and the keys are released only after the last.
 */
async function hold(frames: number, ...keys: string[]) {
  for (const key of keys) await game.page.keyboard.down(key);
  await game.run(frames);
  for (const key of keys) await game.page.keyboard.up(key);
}
const getProblems = () => game.messages.filter((message) => !/GL Driver Message/.test(message));

test('a car shifts, jumps, scatters crates and drifts', async () => {
  // The model is only there once it was drawn.
  await game.run(1);
  await hold(30, 'ArrowRight');
  // Elements 8 to 10 of a matrix are the z axis of the wheel in the world. Along y the angle is 0,
  // and equal parts of x and y give 45 degrees.
  const steering = await game.page.evaluate(`(() => {
    const [car] = gamePage.game.getSceneStack().getCurrentScene().getObjects('Car');
    return ['front', 'back'].map((end) => {
      const [x, y] = car.renderer.view.getObjectByName('Wheel_' + end + '_left').matrixWorld.elements.slice(8);
      return Math.atan(Math.abs(x / y)) * 180 / Math.PI;
    });
  })()`);
  expect([steering, await game.look(['Car._z'])]).toEqual([
    [near(46, 3), near(0, 1)],
    { 'Car._z': [near(0, 2)] },
  ]);

  // No key is down for these frames, so the steering is let go before the drive.
  await hold(30);
  await hold(260, 'ArrowUp');
  await hold(100, 'ArrowUp');
  await hold(40, 'ArrowUp', 'ArrowLeft', 'Space');
  const { Jumps, TopGear, Hits, DriftFrames } = await game.look(['Jumps', 'TopGear', 'Hits', 'DriftFrames']);
  // Lower limits, in order: one jump, second gear, one hit and five frames of drifting.
  expect(
    [Jumps, TopGear, Hits, DriftFrames].map((count, index) => Number(count) >= [1, 2, 1, 5][index]!),
  ).toEqual([true, true, true, true]);
  expect(getProblems()).toEqual([]);
});

test('a player locks the pointer, and walks up a mesh', async () => {
  await game.playScene('Walk', 2, []);
  await hold(150, 'w');
  expect(await game.look(['Floor', 'Player._z'])).toEqual({ Floor: 'Wood', 'Player._z': [near(100, 30)] });

  // Browsers lock the pointer only after a gesture of the user, and do so with a delay, hence the
  // wait.
  await game.page.mouse.click(400, 300);
  await game.run(1, false);
  await game.page.waitForFunction('vnrt.evtTools.firstPerson.isPointerLocked()');
  // Changing to a scene without a walking player must free the pointer again.
  await game.playScene('Drive', 2, []);
  await game.page.waitForFunction('!vnrt.evtTools.firstPerson.isPointerLocked()');
  expect(getProblems()).toEqual([]);
});
