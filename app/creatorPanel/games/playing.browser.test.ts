import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { ProjectHelper } from '@core/project/ProjectHelper';
import { closeBrowser } from '@core/testing/openPage';
import { type PlayedGame, playProject } from '@core/testing/playProject';
import { afterAll, expect, test } from 'vitest';
import { findMistakes } from '../../../scripts/content/findMistakes';
import { draft } from './draft';
import { games } from './index';
import { playRounds } from './testing/playRounds';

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
  expect(findMistakes(project)).toEqual([]);
  return playProject(project);
}

/** As the prompt recommends them. */
const cases = [
  { mode: 'collect', goal: 50, enemies: 4, dangerSpeed: 150, theme: 'grass' },
  { mode: 'dodge', goal: 50, enemies: 3, dangerSpeed: 140, pattern: 'chase', theme: 'sand' },
  { mode: 'catch', goal: 20, enemies: 4, dangerSpeed: 220, pattern: 'wave', theme: 'snow' },
  { mode: 'shooter', goal: 40, enemies: 3, dangerSpeed: 90, theme: 'space' },
  { mode: 'runner', goal: 12, enemies: 2, dangerSpeed: 300, theme: 'stone' },
  { mode: 'platform', goal: 24, enemies: 2, dangerSpeed: 145, theme: 'purple' },
];
const easiest = { speed: 280, dangerSpeed: 70, goal: 3, lives: 9, enemies: 1 };
const hardest = {
  speed: 620,
  dangerSpeed: 320,
  goal: 60,
  lives: 1,
  enemies: 6,
  pattern: 'chase',
  economy: {},
};

test.each(cases)('an ordinary player wins some rounds of "$mode" and loses some', async (design) => {
  const playDesign = async (changes: object, rounds: number) => {
    const plan = await draft(root, { ...design, ...changes }, false, new AbortController().signal);
    const game = await play(await games.createProject(root, workspace, plan));
    const played = await playRounds(game, plan.rules, rounds);
    expect(game.messages).toEqual([]);
    await game.close();
    return played;
  };
  const played = await playDesign({}, 5);
  const wins = played.filter(({ won }) => won);
  expect(wins.length).toBeGreaterThan(1);
  for (const { seconds } of wins) expect(seconds).toBeGreaterThan(20);
  const extremes = [...(await playDesign(easiest, 1)), ...(await playDesign(hardest, 1))];
  expect([...played, ...extremes].filter(({ won }) => !won)).not.toEqual([]);
});
