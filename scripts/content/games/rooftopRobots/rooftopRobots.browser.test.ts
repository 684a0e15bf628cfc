/*
 * Plays the exported Rooftop Robots game in a real browser and checks its rules from outside, with
 * keys, the mouse and the scene's variables. One page serves the whole file, and each test plays
 * the scene anew. Time passes in frames that the tests ask for, about 60 to a second, so a wait is
 * a loop of 60-frame steps with an upper limit.
 */
import { closeBrowser } from '@core/testing/openPage';
import { type PlayedGame, playFolder } from '@core/testing/playProject';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';

let game: PlayedGame;
beforeAll(async () => {
  game = await playFolder('dist/www/templates/rooftop-robots/game/export');
});
beforeEach(async () => {
  await game.playScene('Rooftop', 10, []);
});
afterAll(async () => {
  // Messages pile up over the tests, so they are looked at once, before the page is gone.
  expect(game.messages).toEqual([]);
  await game.close();
  await closeBrowser();
});

/**
 * The key stays down while the frames run, as the game reads held keys frame by frame.
 */
async function hold(key: string, frames: number): Promise<void> {
  await game.page.keyboard.down(key);
  await game.run(frames, false);
  await game.page.keyboard.up(key);
}
const see = async (name: string) => (await game.look([name]))[name];
const getHero = async () => {
  const { 'Hero.x': x, 'Hero.y': y } = (await game.look(['Hero.x', 'Hero.y'])) as Record<string, number[]>;
  return { x: x![0]!, y: y![0]! };
};
const set = (name: string, value: number) =>
  game.page.evaluate<void>(
    `gamePage.game.getSceneStack().getCurrentScene().getVariables().get('${name}').setNumber(${value})`,
  );

test('the hero runs by keys and by mouse, and stays on the roof', async () => {
  const start = await getHero();
  await hold('ArrowRight', 60);
  const { x, y } = await getHero();
  expect(x).toBeGreaterThan(start.x + 250);
  expect(y).toBe(start.y);
  await hold('D', 300);
  // The roof ends 1040 pixels from its middle, where the hero starts. A precision of -1 allows a
  // difference of less than 5 pixels.
  expect((await getHero()).x).toBeCloseTo(start.x + 1040, -1);

  await game.run(30, false);
  await game.page.mouse.move(100, 300);
  await game.page.mouse.down();
  await game.run(60, false);
  await game.page.mouse.up();
  expect((await getHero()).x).toBeLessThan(start.x + 800);
});

test('it beats the first wave, collects sparks, and clears the roof with a shock wave', async () => {
  await hold('ArrowUp', 10);
  for (let seconds = 0; seconds < 60 && (await see('Wave')) !== 2; seconds++) await game.run(60, false);
  expect(await see('Wave')).toBe(2);
  // Wave 1 brings 3 + 3 * 1 = 6 robots, all Crawlers. Sparks may add to the score, hence "at
  // least".
  expect(await see('Score')).toBeGreaterThanOrEqual(6 * 10);

  const countRobots = async () => ((await game.look(['Crawler.x']))['Crawler.x'] as number[]).length;
  for (let seconds = 0; seconds < 20 && (await countRobots()) === 0; seconds++) await game.run(60);
  await set('Energy', 100);
  // With nobody left to come, no robot can appear between the shock wave and the count.
  await set('RobotsToCome', 0);
  const before = (await see('Score')) as number;
  await game.page.evaluate(`(() => {
    const scene = gamePage.game.getSceneStack().getCurrentScene();
    const [hero] = scene.getObjects('Hero');
    for (const robot of [...scene.getObjects('Crawler'), ...scene.getObjects('Drone')])
      robot.setPosition(hero.x + 400, hero.y);
  })()`);
  // Three frames are too few for the new sparks to cover 400 pixels at 650 a second, so Energy is
  // still 0 afterwards.
  await hold('Space', 3);
  expect(await see('Score')).toBeGreaterThan(before);
  expect(await countRobots()).toBe(0);
  expect(await see('Energy')).toBe(0);
});

test('standing still loses in the end, and the game can be restarted', async () => {
  await hold('ArrowUp', 2);
  // A high wave shortens the wait: robots come every 0.3 seconds and walk 1.36 times as fast.
  await set('Wave', 9);
  for (let seconds = 0; seconds < 120 && (await see('Part')) !== 'Again'; seconds++)
    await game.run(60, false);
  expect(await game.look(['Part', 'Hearts'])).toEqual({ Part: 'Again', Hearts: 0 });
  await hold('Space', 3);
  expect(await game.look(['Part', 'Score'])).toEqual({ Part: 'Fight', Score: 0 });
});
