/*
 * Plays the exported game in a browser and checks driving, drifting, winning and losing. The game
 * has to be in its folder before this runs. All tests share one game, and the scene is started
 * again before each of them; the messages it gave are checked once, after the last test.
 */
import { closeBrowser } from '@core/testing/openPage';
import { type PlayedGame, playFolder } from '@core/testing/playProject';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { collectNuts } from './collectNuts';

let game: PlayedGame;
beforeAll(async () => {
  game = await playFolder('dist/www/templates/airfield-drift/game/export');
});
beforeEach(async () => {
  await game.playScene('Airfield', 10, []);
});
afterAll(async () => {
  expect(game.messages).toEqual([]);
  await game.close();
  await closeBrowser();
});

/**
 * The keys stay down until the frames have run. Without keys, this just lets time pass.
 */
async function hold(keys: readonly string[], frames: number): Promise<void> {
  for (const key of keys) await game.page.keyboard.down(key);
  await game.run(frames, false);
  for (const key of keys) await game.page.keyboard.up(key);
}
const see = async (name: string) => (await game.look([name]))[name];
const getPlace = async (object: string): Promise<number> => ((await see(object)) as number[])[0]!;
/**
 * Only the position changes: the angle of the car and the variables "Speed" and "Course" stay as
 * they were.
 */
const putCar = (x: number, y: number) =>
  game.page.evaluate<void>(
    `gamePage.game.getSceneStack().getCurrentScene().getObjects('Car')[0].setPosition(${x}, ${y})`,
  );

test('the car drives, slides for points, and stops at what stands firmly', async () => {
  await hold(['ArrowUp'], 90);
  expect(await getPlace('Car.x')).toBeGreaterThan(11500);
  expect(await getPlace('Car.y')).toBe(7000);
  await hold(['ArrowUp', 'ArrowRight', 'Space'], 50);
  expect(await see('Slide')).toBeGreaterThan(17);
  expect(await see('DriftPoints')).toBeGreaterThan(20);
  expect(await see('SkidMarks.x')).not.toEqual([]);
  await hold([], 120);
  expect(await see('Score')).toBeGreaterThan(20);

  const tower = await getPlace('Tower.x');
  await putCar(tower, 10000);
  await hold(['ArrowUp'], 240);
  const { 'Car.x': x, 'Car.y': y } = (await game.look(['Car.x', 'Car.y'])) as Record<string, number[]>;
  const distance = Math.hypot(x![0]! - tower, y![0]! - (await getPlace('Tower.y')));
  expect(distance).toBeGreaterThan(200);
});

test('it also drives toward the pointer', async () => {
  await game.page.mouse.move(780, 300);
  await game.page.mouse.down();
  await game.run(60, false);
  expect(await see('Gas')).toBe(1);
  expect(await getPlace('Car.angle')).toBeGreaterThan(10);
  await game.page.mouse.up();
});

test('finding all nuts in time wins, and the game can be restarted', async () => {
  expect(await collectNuts(game)).toBeGreaterThan(5);
  expect(await see('Part')).toBe('Again');
  expect(await see('NutsLeft')).toBe(0);
  // 20 nuts at 500 points make 10000. The score must be higher, because each second left adds
  // another 100.
  expect(await see('Score')).toBeGreaterThan(20 * 500);
  await hold(['Space'], 3);
  expect(await see('Part')).toBe('Drive');
  expect(await see('Nut.x')).toHaveLength(20);
});

test('time runs out', async () => {
  await hold(['ArrowDown'], 10);
  // 92 seconds cover the 90 of "TimeLeft" and the one second that the game waits between "End" and
  // "Again".
  await game.run(60 * 92, false);
  expect(await game.look(['Part', 'TimeLeft'])).toEqual({ Part: 'Again', TimeLeft: 0 });
});
