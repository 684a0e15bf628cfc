/*
 * Plays a small voxel game in a real browser and checks movement, digging, saving, pointer lock
 * and the drawn colours. The tests share one page, opened once: the first uses the scene that the
 * game starts with, the others start a scene of their own. Input goes through the page's keyboard
 * and mouse, and frames advance only when a test runs them, so the results can be compared with
 * numbers.
 */
import { closeBrowser } from '@core/testing/openPage';
import { type PlayedGame, playProject } from '@core/testing/playProject';
import { findProjectDiagnosticErrors } from '@editor/project/events/diagnosticErrors';
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import { getColors } from '../../testing/getColors';
import { vn } from '../../testing/loadExtensions';
import { near } from '../../testing/near';
import { makeSmallVoxelGame } from '../../testing/smallVoxelGame';

globalThis.vn = vn;

let game: PlayedGame;
beforeAll(async () => {
  const project = makeSmallVoxelGame({ viewDistance: 1 });
  expect(findProjectDiagnosticErrors(project)).toEqual([]);
  game = await playProject(project);
});
// Any message of the game fails the test, except the notes of the graphics driver.
afterEach(() => expect(game.messages.filter((message) => !/GL Driver Message/.test(message))).toEqual([]));
afterAll(async () => {
  // `game` is still undefined when the setup failed.
  await game?.close();
  await closeBrowser();
});

/**
 * The code runs as a block, so its last expression is the result, and the constants don't clash
 * with those of an earlier call.
 */
const inScene = (code: string) =>
  game.page.evaluate(`{
    const scene = gamePage.game.getSceneStack().getCurrentScene();
    const [world] = scene.getObjects('World');
    const set = (name, value) => scene.getVariables().get(name).setNumber(value);
    ${code}
  }`);
async function settle() {
  await game.run(2, false);
  // Jobs end in their own time and not after a number of frames, so their count is polled.
  await expect.poll(() => inScene('world.getPendingJobCount()')).toBe(0);
}
async function hold(frames: number, key: string) {
  await game.page.keyboard.down(key);
  await game.run(frames, false);
  await game.page.keyboard.up(key);
}
async function click(button: 'left' | 'right') {
  await game.page.mouse.click(400, 300, { button });
  await game.run(2, false);
}
/** In the sky, and on the ground. */
async function getPicture() {
  await settle();
  // Not awaited here: the request has to be waiting in the page before the frame that answers it
  // runs.
  const colors = getColors(game, [
    [400, 5],
    [410, 560],
  ]);
  await game.page.waitForFunction('gamePage.waitingForPicture.length > 0');
  await game.run(1);
  return colors;
}

test('a player walks, jumps, digs and builds, and finds it again after a reload', async () => {
  await settle();
  await hold(20, 'Space');
  expect(await game.look(['Player._z'])).toEqual({ 'Player._z': [near(215, 8)] });
  await hold(28, 'w');
  expect(await game.look(['Player.x', 'Player._z'])).toEqual({
    'Player.x': [near(143, 1)],
    'Player._z': [128],
  });
  // The inverted condition picks the player while it is in the air.
  expect(await inScene(`scene.getObjects('Player')[0].getVariables().get('AirTime').getAsNumber()`)).toEqual(
    near(0.62, 0.05),
  );

  await inScene(`set('Pitch', -89)`);
  await game.run(1, false);
  // Looking straight down, this must leave no block in the cell of the player. The left click then
  // takes the block under the feet, and the player drops from 128 to 64.
  await click('right');
  await click('left');
  await game.run(30, false);
  expect(await game.look(['Player._z', 'Aimed'])).toEqual({ 'Player._z': [64], Aimed: 'dirt' });
  await inScene(`set('Pitch', -15)`);
  await game.run(1, false);
  await click('right');

  await game.page.reload();
  await game.page.waitForFunction('window.gamePage?.game.getSceneStack().getCurrentScene()');
  await settle();
  // The player stood at x 143, and 143 / 64 is in block 2, where it dug layer 1.
  expect(await inScene('[world.getBlockAt(2, 0, 1), world.getBlockAt(4, 0, 2)]')).toEqual(['air', 'brick']);
  expect(await inScene(`world.deleteSaveFromStorage('world'); world.hasSaveInStorage('world')`)).toBe(false);
});

test('the mouse turns the view while the pointer is locked', async () => {
  await game.playScene('Events', 1, []);
  await game.page.mouse.click(400, 300, { button: 'middle' });
  await hold(1, 'l');
  await game.page.waitForFunction('vnrt.evtTools.voxel.isPointerLocked()');
  // Locking moves the mouse too.
  await inScene(
    `gamePage.game.input.onFrameEnded(); gamePage.game.input.onMouseMove(0, 0, 80, 16); gamePage.runFrame(16, false)`,
  );
  // An eighth of a degree per pixel: 80 / 8 = 10 to the side and 16 / 8 = 2 down.
  expect(await game.look(['Yaw', 'Pitch'])).toEqual({ Yaw: 10, Pitch: -2 });
  await inScene('vnrt.evtTools.voxel.lockPointer(scene, false)');
  await game.page.waitForFunction('!vnrt.evtTools.voxel.isPointerLocked()');
});

test('a first-person character walks on the blocks, and stops at a wall', async () => {
  await game.playScene('Physics', 1, []);
  // The wall starts at 5 * 64 = 320, on a floor at 2 * 64 = 128. The player is stopped about 40
  // before it.
  await inScene(`world.fillBlocks(5, -3, 2, 5, 3, 4, 'planks')`);
  await hold(120, 'w');
  expect(await game.look(['Player.x', 'Player._z'])).toEqual({
    'Player.x': [near(280, 4)],
    'Player._z': [near(128, 3)],
  });
});

test('the picture follows the blocks, the time and the properties', async () => {
  await game.playScene('Events', 1, []);
  // The changes add up, and each picture is compared with the one before it. `changed` is the
  // index of the colour that has to differ: 0 for the sky, 1 for the ground.
  const changes: [code: string, changed: number][] = [
    [`world.fillBlocks(0, -2, 1, 5, 2, 1, 'snow')`, 1],
    ['world.setTimeOfDay(0)', 0],
    ['world.content.drawSky = false', 0],
    ['world.content.fogStart = 0', 1],
    [`world.content.atlasImage = 'red atlas'`, 1],
  ];
  let before = await getPicture();
  for (const [code, changed] of changes) {
    await inScene(code);
    const after = await getPicture();
    expect(after[changed], code).not.toBe(before[changed]);
    before = after;
  }
});
