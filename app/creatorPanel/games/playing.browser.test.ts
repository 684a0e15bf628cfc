/*
 * Turns designs into saved projects, reads them back from disk and has scripted players play them
 * in a browser. The 2D designs pass through `draft` and `createProject`, the 3D ones through
 * `buildWorld` and `saveWorld`, and both end in `play`. What counts is the outcome: who wins, how
 * long a win takes, and what the game's variables hold at the end. The games share one temporary
 * folder and one browser, which go after the last test.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { ProjectHelper } from '@core/project/ProjectHelper';
import { closeBrowser } from '@core/testing/openPage';
import { type PlayedGame, playProject } from '@core/testing/playProject';
import { afterAll, expect, test } from 'vitest';
import '../../../scripts/content/loadExtensions';
import { findMistakes } from '../../../scripts/content/findMistakes';
import { collectNuts } from '../../../scripts/content/games/airfieldDrift/collectNuts';
import { draft } from './draft';
import { games } from './index';
import { playRounds, type Round } from './testing/playRounds';
import { buildWorld } from './worlds';

const root = resolve('app/www/templates');
const workspace = mkdtempSync(join(tmpdir(), 'kelvaro-games-'));
afterAll(async () => {
  await closeBrowser();
  rmSync(workspace, { recursive: true });
});

/** Opens a project as the editor does, and starts it. */
async function play(file: string): Promise<PlayedGame> {
  const project = ProjectHelper.createNewVNRTProject();
  project.load(JSON.parse(readFileSync(file, 'utf8')));
  project.setProjectFile(file);
  // Checked before the start, so that a broken project fails with its list of mistakes and not as
  // an odd round.
  expect(findMistakes(project)).toEqual([]);
  return playProject(project);
}

/** As the prompt recommends them. */
const recommended = [
  { mode: 'collect', goal: 50, enemies: 4, dangerSpeed: 150, theme: 'grass' },
  { mode: 'dodge', goal: 50, enemies: 3, dangerSpeed: 140, pattern: 'chase', theme: 'sand' },
  { mode: 'catch', goal: 20, enemies: 4, dangerSpeed: 220, pattern: 'wave', theme: 'snow' },
  { mode: 'shooter', goal: 40, enemies: 3, dangerSpeed: 90, theme: 'space' },
  { mode: 'runner', goal: 22, enemies: 2, dangerSpeed: 400, theme: 'stone' },
  { mode: 'platform', goal: 28, enemies: 2, dangerSpeed: 230, theme: 'purple' },
];
/** Slower obstacles of a runner stay under the jump. */
const easiest = { speed: 280, dangerSpeed: 140, goal: 3, lives: 9, enemies: 1 };
/**
 * Spread over a recommended design, this keeps its mode and theme but replaces its pattern.
 */
const hardest = {
  speed: 620,
  dangerSpeed: 450,
  goal: 60,
  lives: 1,
  enemies: 6,
  pattern: 'chase',
  economy: {},
};

async function playDesign(design: Readonly<Record<string, unknown>>, rounds: number): Promise<Round[]> {
  const plan = await draft(root, design, false, new AbortController().signal);
  const game = await play(await games.createProject(root, workspace, plan));
  // The player gets the drafted rules, not the raw design.
  const played = await playRounds(game, plan.rules, rounds);
  expect(game.messages).toEqual([]);
  await game.close();
  return played;
}

test.each(recommended)('an ordinary player wins some rounds of "$mode" and loses some', async (design) => {
  const rounds = await playDesign(design, 8);
  const wins = rounds.filter(({ won }) => won);
  // Of eight rounds, 3 to 7 wins pass; 2 or 8 fail, and the message then shows the rounds.
  expect(wins.length, JSON.stringify(rounds)).toBeGreaterThanOrEqual(3);
  expect(wins.length, JSON.stringify(rounds)).toBeLessThan(rounds.length);
  for (const { seconds } of wins) expect(seconds).toBeGreaterThan(20);
});

test.each(recommended)('"$mode" can be made too easy and too hard', async (design) => {
  // An array in `toMatchObject` must also have the same length, so exactly two rounds are
  // expected, while fields such as `seconds` are free.
  expect(await playDesign({ ...design, ...easiest }, 2)).toMatchObject([{ won: true }, { won: true }]);
  expect(await playDesign({ ...design, ...hardest }, 2)).toMatchObject([{ won: false }, { won: false }]);
});

async function playWorld(design: Readonly<Record<string, unknown>>): Promise<PlayedGame> {
  return play(await games.saveWorld(workspace, buildWorld(root, design)));
}

test('a driving world is won by who drives from nut to nut, and lost by who waits', async () => {
  // The most gates at the closest spacing that the prompt offers.
  const design = { mode: 'driving3d', title: 'Night drive', look: 'Night', gates: 14, spacing: 550 };
  const game = await playWorld(design);
  await game.run(10);
  expect(await collectNuts(game)).toBeGreaterThan(0);
  expect(await game.look(['NutsLeft'])).toEqual({ NutsLeft: 0 });
  // The scene starts afresh for the driver who waits: one tap, then no more input.
  await game.playScene('Airfield', 10, []);
  await game.page.keyboard.press('ArrowDown', { delay: 10 });
  // At 60 frames a second this is 5700 frames, enough for `TimeLeft` to reach 0.
  await game.run(60 * 95);
  expect(await game.look(['Part', 'TimeLeft'])).toEqual({ Part: 'Again', TimeLeft: 0 });
  expect(game.messages).toEqual([]);
  await game.close();
});

test('the first wave of an arena can be beaten, and not all of them by who stands still', async () => {
  const game = await playWorld({ mode: 'arena3d', title: 'Robot roof', look: 'Foggy forest' });
  await game.run(10);
  await game.page.keyboard.down('ArrowUp');
  await game.run(10);
  await game.page.keyboard.up('ArrowUp');
  const waves = new Set<unknown>();
  let part: unknown = '';
  // Looks once per second of the game, for at most 400 seconds, and stops as soon as the round is
  // over.
  for (let seconds = 0; seconds < 400 && part !== 'Again'; seconds++) {
    await game.run(60, false);
    const seen = await game.look(['Wave', 'Part']);
    part = seen['Part'];
    waves.add(seen['Wave']);
  }
  // Two different values of `Wave` show that the first wave was passed, and "Again" that the hero
  // lost later.
  expect([part, waves.size > 1]).toEqual(['Again', true]);
  expect(game.messages).toEqual([]);
  await game.close();
});
