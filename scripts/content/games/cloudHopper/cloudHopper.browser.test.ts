/*
 * Plays the exported game in a browser and checks its rules and that its levels can be finished.
 * Each test gets a fresh page from beforeEach, acts through held keys or by moving the hero
 * directly, runs a number of frames, and then reads positions and variables back from the game.
 * The helpers share the variable "game", so they work only inside a test.
 */
import { closeBrowser } from '@core/testing/openPage';
import { type PlayedGame, playFolder } from '@core/testing/playProject';
import { afterAll, afterEach, beforeEach, expect, test } from 'vitest';

let game: PlayedGame;
beforeEach(async () => {
  // The game is read from the dist folder, so it has to be exported before these tests can run.
  game = await playFolder('dist/www/templates/cloud-hopper/game/export');
  // Frames are stepped synchronously: nothing could load between them.
  await game.page.evaluate(
    'gamePage.game.resources.preloadScenes(gamePage.game.data, gamePage.game.data.layouts)',
  );
});
afterEach(async () => {
  // This makes a test fail when the page reported messages, even if its own expectations were met.
  expect(game.messages).toEqual([]);
  await game.close();
});
afterAll(closeBrowser);

/**
 * The key goes up after the last frame, so the game notices the release only in the next frames
 * that are run.
 */
async function hold(key: string, frames: number): Promise<void> {
  await game.page.keyboard.down(key);
  await game.run(frames, false);
  await game.page.keyboard.up(key);
}
const getScene = () =>
  game.page.evaluate<string>('gamePage.game.getSceneStack().getCurrentScene().getName()');
/**
 * Sets the position at once, without passing through what lies between. The rules react to the new
 * place when the next frames run.
 */
const putHero = (x: number, y: number) =>
  game.page.evaluate<void>(
    `gamePage.game.getSceneStack().getCurrentScene().getObjects('Hero')[0].setPosition(${x}, ${y})`,
  );
/**
 * Gives one x for each instance that exists, so the tests use it both to find an object and to
 * count how many are left.
 */
const getPlaces = async (object: string): Promise<number[]> =>
  (await game.look([`${object}.x`]))[`${object}.x`] as number[];
const getHero = async () => {
  const { 'Hero.x': x, 'Hero.y': y } = (await game.look(['Hero.x', 'Hero.y'])) as Record<string, number[]>;
  return { x: x![0]!, y: y![0]! };
};
/** What the whole game counts. */
const count = (name: string) =>
  game.page.evaluate<number>(`gamePage.game.getVariables().get('${name}').toObject()`);

test('the hero runs, jumps higher when the key is held, and collects coins', async () => {
  await game.run(10);
  const start = await getHero();
  // Both jumps are measured 23 frames after the key went down: here 3 frames held and 20 released,
  // later 23 held. Only the length of the press differs.
  await hold('Space', 3);
  await game.run(20);
  const low = await getHero();
  // These frames let the hero land, so that the second jump starts from the ground too.
  await game.run(60);
  await hold('Space', 23);
  const high = await getHero();
  // y grows downwards, so the earlier y minus the later one is the height gained.
  expect(start.y - low.y).toBeGreaterThan(60);
  expect(low.y - high.y).toBeGreaterThan(40);
  await game.run(60);

  await hold('ArrowRight', 120);
  expect((await getHero()).x).toBeGreaterThan(start.x + 500);
  expect(await count('Coins')).toBe(1);
});

test('landing on an enemy beats it, and running into it costs a heart', async () => {
  await game.run(10);
  const [slime] = await getPlaces('Slime');
  const enemies = (await getPlaces('Slime')).length;
  // The hero is dropped from above the slime, since a stomp needs a falling hero that is higher
  // than the enemy.
  await putHero(slime! - 10, 400);
  await game.run(90, false);
  expect(await getPlaces('Slime')).toHaveLength(enemies - 1);
  expect(await count('Hearts')).toBe(3);

  const [snail] = await getPlaces('Snail');
  // Now the hero starts beside the snail and runs into it, which costs one of the three hearts.
  await putHero(snail! - 100, 560);
  await hold('ArrowRight', 40);
  expect(await count('Hearts')).toBe(2);
});

test('falling respawns at the lamp, until there is no heart left; then the level restarts', async () => {
  await game.run(10);
  const start = await getHero();
  await hold('ArrowRight', 120);
  const [lamp] = await getPlaces('Lamp');
  // Touching the lamp stores its place as the point of return, which the loop below compares with
  // the x of the hero.
  await putHero(lamp!, 550);
  await game.run(10);
  // The first two falls leave 2 and 1 hearts and lead back to the lamp. The third one, after the
  // loop, leaves none and ends the game.
  for (const hearts of [2, 1]) {
    await putHero(3000, 900);
    await game.run(2);
    expect(await count('Hearts')).toBe(hearts);
    expect((await getHero()).x).toBe(lamp);
  }
  await putHero(3000, 900);
  await game.run(2);
  expect(await getScene()).toBe('Game over');

  await game.run(60);
  await hold('Space', 2);
  await game.run(2);
  expect(await getScene()).toBe('Level 1');
  expect(await count('Hearts')).toBe(3);
  // The new try begins where the level does and not at the lamp, because the start of a level
  // stores the place of the hero anew.
  expect((await getHero()).x).toBeCloseTo(start.x);
});

/**
 * Plays a level as somebody who runs to the right, jumps over what is in the way, sometimes hesitates, and never gives
 * up: hearts don't run out. Returns the scene that comes next.
 */
const finishLevel = (name: string): Promise<string> =>
  game.page.evaluate<string>(`(() => {
    const { game } = gamePage;
    const press = (kind, code) => window.dispatchEvent(
      new KeyboardEvent(kind, { code, key: code, keyCode: { ArrowRight: 39, Space: 32 }[code] }),
    );
    const getScene = () => game.getSceneStack().getCurrentScene();
    const getBoxes = (...names) => names.flatMap((name) => getScene().getObjects(name)).map((object) => ({
      left: object.getX(),
      top: object.getY(),
      right: object.getX() + object.getWidth(),
      bottom: object.getY() + object.getHeight(),
    }));
    let seed = 5;
    const random = () => (seed = (seed * 16807) % 2147483647) / 2147483647;
    let hesitates = 0;
    let jumps = 0;
    for (let frame = 0; frame < 60 * 300 && getScene().getName() === ${JSON.stringify(name)}; frame++) {
      const hero = getScene().getObjects('Hero')[0];
      const right = hero.getX() + 58;
      const feet = hero.getY() + 78;
      const isAhead = ({ left, right: end, top, bottom }, distance) =>
        end > right && left < right + distance && top < feet - 10 && bottom > feet - 70;
      const isWallAhead = getBoxes('Ground').some((box) => isAhead(box, 50) && box.left > right - 5);
      const isGapAhead = !getBoxes('Ground', 'Bridge', 'Cloud').some(({ left, right: end, top }) =>
        left < right + 8 && end > right + 8 && top > feet - 20 && top < feet + 140);
      const isDangerAhead = getBoxes('Slime', 'Snail', 'Frog', 'Mouse', 'Ladybug', 'Worm', 'Bee', 'Spikes',
        'Cactus', 'Saw').some((box) => isAhead(box, 85));

      if (random() < 0.004) hesitates = 10 + random() * 40;
      press(--hesitates > 0 ? 'keyup' : 'keydown', 'ArrowRight');
      const mustJump = isWallAhead || isGapAhead || isDangerAhead || random() < 0.01;
      if (jumps <= 0 && mustJump && hero.getBehavior('Running').isOnFloor()) {
        press('keydown', 'Space');
        jumps = isWallAhead || isGapAhead ? 14 : 4 + random() * 12;
      }
      if (jumps > 0 && --jumps <= 0) press('keyup', 'Space');
      game.getVariables().get('Hearts').setNumber(3);
      gamePage.runFrame(1000 / 60, false);
    }
    return getScene().getName();
  })()`);

test.each([
  ['Level 1', 'Level 2'],
  ['Level 2', 'Level 3'],
  ['Level 3', 'Level 4'],
  ['Level 4', 'The end'],
])('a persistent player gets from %s to %s', async (level, next) => {
  // Each level is opened directly, so one that can't be finished doesn't stop the tests of the
  // others.
  await game.playScene(level, 5, []);
  // The key is above the way that this player takes.
  if (level === 'Level 4')
    await game.page.evaluate(
      `gamePage.game.getSceneStack().getCurrentScene().getVariables().get('Keys').setNumber(1)`,
    );
  // The player draws its random numbers from the fixed seed 5, so its choices follow the same
  // sequence in each run. The first draw is 84035 / 2147483647, which is below 0.004, so it even
  // begins with a hesitation. It gives up after 60 * 300 = 18000 frames; the name returned is then
  // still that of the level, and this fails.
  expect(await finishLevel(level)).toBe(next);
});
