/*
 * Plays the exported game in a browser and checks aiming, losing, restarting and the stored best
 * score. Before each test, the game is opened and Space leads from the title into "Watch"; after
 * each, its list of messages has to be empty. Time passes in counted frames instead of real
 * waiting. The game is read from dist, so it has to be built before the tests run.
 */
import { closeBrowser } from '@core/testing/openPage';
import { type PlayedGame, playFolder } from '@core/testing/playProject';
import { afterAll, afterEach, beforeEach, expect, test } from 'vitest';

let game: PlayedGame;
beforeEach(async () => {
  game = await playFolder('dist/www/templates/meteor-watch/game/export');
  // Then window coordinates equal scene coordinates.
  await game.resize(1280, 720);
  // With all scenes loaded in advance, the few frames after a press of Space are enough to change
  // the scene.
  await game.page.evaluate(
    'gamePage.game.resources.preloadScenes(gamePage.game.data, gamePage.game.data.layouts)',
  );
  await game.run(60, false);
  await press('Space', 2);
  await game.run(5, false);
});
afterEach(async () => {
  expect(game.messages).toEqual([]);
  await game.close();
});
afterAll(closeBrowser);

/**
 * No frame runs after the key is released. Callers that need the result of the press have to run
 * some more.
 */
async function press(key: string, frames: number): Promise<void> {
  await game.page.keyboard.down(key);
  await game.run(frames, false);
  await game.page.keyboard.up(key);
}
const getScene = () =>
  game.page.evaluate<string>('gamePage.game.getSceneStack().getCurrentScene().getName()');
/**
 * Reads variables of the whole project, such as Score. Those of a scene, such as TripleShots, are
 * not among them.
 */
const count = (name: string) =>
  game.page.evaluate<number>(`gamePage.game.getVariables().get('${name}').toObject()`);

/** Points at the nearest meteor for some seconds, as a player with a mouse does. Returns the seconds until the end. */
const defend = (seconds: number): Promise<number> =>
  game.page.evaluate<number>(`(() => {
    let seed = 4;
    Math.random = () => (seed = (seed * 16807) % 2147483647) / 2147483647;
    const { game } = gamePage;
    const getScene = () => game.getSceneStack().getCurrentScene();
    const getMiddle = (object) => [object.getX() + object.getWidth() / 2, object.getY() + object.getHeight() / 2];
    let frame = 0;
    let target;
    for (; frame < ${seconds} * 60 && getScene().getName() === 'Watch'; frame++) {
      // People need a moment to find the next one.
      if (frame % 20 === 0)
        target = ['BigMeteor', 'MediumMeteor', 'SmallMeteor', 'Ufo']
          .flatMap((name) => getScene().getObjects(name))
          .map((object) => ({ object, distance: Math.hypot(getMiddle(object)[0] - 640, getMiddle(object)[1] - 360) }))
          .sort((one, other) => one.distance - other.distance)[0]?.object;
      if (target) {
        const [x, y] = getMiddle(target);
        game.input.onMouseMove(x, y);
        game.input.onMouseButtonPressed(0);
      }
      gamePage.runFrame(1000 / 60, false);
    }
    return frame / 60;
  })()`);

test('the ship turns with the planet and shoots where it looks', async () => {
  // At 210 degrees a second, 26 frames turn the planet by 91 degrees, from -90 to about 1.
  await press('ArrowRight', 26);
  await press('Space', 30);
  const { 'Laser.x': x, 'Laser.y': y } = (await game.look(['Laser.x', 'Laser.y'])) as Record<
    string,
    number[]
  >;
  // Half a second of fire with 0.18 seconds between shots gives more than one laser. Each starts
  // with its center 118 + 50 = 168 pixels from that of the planet, near x = 808.
  expect(x!.length).toBeGreaterThan(1);
  // After a quarter of a turn, that is to the right.
  expect(Math.min(...x!)).toBeGreaterThan(780);
  expect(Math.max(...y!.map((place) => Math.abs(place - 360)))).toBeLessThan(60);
});

test('doing nothing loses, and the game can be restarted', async () => {
  // One minute of frames, in which the meteors have to take all three hearts.
  await game.run(60 * 60, false);
  expect(await getScene()).toBe('Game over');
  await press('Space', 2);
  await game.run(5, false);
  expect(await getScene()).toBe('Watch');
  expect(await count('Hearts')).toBe(3);
});

test('aiming well lasts some minutes, and the best score is kept', async () => {
  // Ten minutes are only the limit: defend stops as soon as the scene is no longer "Watch". Its
  // random numbers come from a fixed seed, so that the meteors don't depend on chance.
  const seconds = await defend(600);
  expect(seconds).toBeGreaterThan(60);
  expect(await getScene()).toBe('Game over');
  // The game-over scene needs a frame to store the new best score before the page is reloaded.
  await game.run(2, false);
  const score = await count('Score');
  expect(score).toBeGreaterThan(2000);

  await game.page.reload();
  await game.page.waitForFunction('window.gamePage?.game.getSceneStack().getCurrentScene()');
  await game.run(2, false);
  // The reload has cleared the variables, so this number can only come from the storage, read by
  // the title scene.
  expect(await count('Best')).toBe(score);
});
