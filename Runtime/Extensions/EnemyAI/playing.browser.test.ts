import { closeBrowser } from '@core/testing/openPage';
import { type PlayedGame, playProject } from '@core/testing/playProject';
import { findProjectDiagnosticErrors } from '@editor/project/events/diagnosticErrors';
import { afterAll, expect, test } from 'vitest';
import { vn } from '../../testing/loadExtensions';
import { makeSmallShooter } from '../../testing/smallShooter';

globalThis.vn = vn;

let game: PlayedGame;
afterAll(async () => {
  await game?.close();
  await closeBrowser();
});

const inScene = <Result>(code: string) =>
  game.page.evaluate<Result>(
    `(() => { const scene = gamePage.game.getSceneStack().getCurrentScene(); ${code} })()`,
  );
const lookAt = (name: string) =>
  inScene(`
    const [object] = scene.getObjects('${name}');
    scene.getObjects('Player')[0].getBehavior('FirstPerson')
      .lookAtPosition(object.getCenterXInScene(), object.getCenterYInScene(), object.getCenterZInScene());`);
const read = async (name: string) => (await game.look([name]))[name];
async function click(frames: number) {
  await inScene('scene.game.input.onMouseButtonPressed(0)');
  await game.run(frames, false);
  await inScene('scene.game.input.onMouseButtonReleased(0)');
}
/** Keeps an enemy in the crosshair until something holds, for at most 20 seconds of the game. */
async function watch(name: string, holds: () => Promise<boolean>, pass = () => game.run(6, false)) {
  for (let tenths = 0; tenths < 200 && !(await holds()); tenths++) {
    await lookAt(name);
    await pass();
  }
  expect(await holds()).toBe(true);
}

test('enemies patrol, hear, come around the wall, attack and die', async () => {
  const project = makeSmallShooter();
  game = await playProject(project);
  // A misspelled instruction would silently do nothing.
  expect(findProjectDiagnosticErrors(project)).toEqual([]);
  await game.run(20);
  expect(await read('States')).toBe('Patrol Idle');

  await click(25);
  await game.run(1);
  expect(await read('States')).toBe('Search Search');
  await watch('Brute', async () => String(await read('States')).endsWith('Chase'));
  await watch('Brute', async () => String(await read('States')).endsWith('Attack'));
  await watch(
    'Brute',
    async () => (await read('Kills')) === 1,
    () => click(6),
  );

  await watch('Soldier', async () => Number(await read('ShotDamage')) > 0);
  await game.page.keyboard.down('m');
  await game.page.keyboard.down('2');
  await game.run(40);
  await watch(
    'Soldier',
    async () => (await read('Kills')) === 2,
    async () => {
      await click(1);
      await game.run(5, false);
    },
  );
  await game.run(8);
  expect(await read('States')).toMatch(/^Dead/);
  expect(game.messages.filter((message) => !/GL Driver Message/.test(message))).toEqual([]);
});
